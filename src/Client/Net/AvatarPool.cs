namespace ZqNetWork;

/// <summary>The free avatars, by kind. They keep their handlers.</summary>
public sealed class AvatarPool : BaseDataPool<Avatar>
{
    AvatarPool() { }

    public static AvatarPool Instance { get; } = new();

    public override void Init(int maxCount)
    {
        base.Init(maxCount);
        foreach (var kind in Enum.GetValues<ZqAvatarType>())
            RegisterSubDataPool((int)kind, maxCount, () => new Avatar(kind));
    }
}
