namespace ZqNetWork;

/// <summary>Skills and life skills.</summary>
public partial class Avatar
{
    void RegisterSkillMsg() { }
}
