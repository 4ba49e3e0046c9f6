namespace ZqNetWork;

/// <summary>Achievements and titles.</summary>
public partial class Avatar
{
    void RegisterAchievementMsg() { }
}
