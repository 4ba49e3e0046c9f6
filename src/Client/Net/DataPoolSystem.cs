namespace ZqNetWork;

/// <summary>How many free objects the pools of the network's models keep. A pool with kinds learns them here too, and keeps that many of each.</summary>
public static class DataPoolSystem
{
    public static void InitDataPoolSysTem()
    {
        AvatarPool.Instance.Init(64);
        EquipAttributePool.Instance.Init(200);
        DiamondInfoPool.Instance.Init(64);
        ItemInfoPool.Instance.Init(100);
        ChatLinkInfoPool.Instance.Init(100);
        ChatMsgInfoPool.Instance.Init(500);
        TalkChatMsgInfoPool.Instance.Init(400);
        ContactPersonPool.Instance.Init(100);
        ContactTalkPool.Instance.Init(100);
        CBuffInfoPool.Instance.Init(200);
        CBuffMagicInfoPool.Instance.Init(500);
    }
}
