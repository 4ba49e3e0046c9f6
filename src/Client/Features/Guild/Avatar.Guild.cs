namespace ZqNetWork;

/// <summary>Guilds.</summary>
public partial class Avatar
{
    void RegisterGuildMsg() { }
}
