using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Home lands: visits, furniture, plants and presents.</summary>
public partial class Gate
{
    void RegisterHomeMsg() => On<NoneResp>(MsgId.CbHomeFastBuyFurniture, HandleFastBuyFurniture);

    static void HandleFastBuyFurniture(NoneResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            EntityDeal.Instance.Implementation(EntityEventType.HomeFastBuyFurniture, null);
    }
}
