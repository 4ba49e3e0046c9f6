namespace ZqNetWork;

/// <summary>Elements and guardians.</summary>
public partial class Avatar
{
    void RegisterGuardianMsg() { }
}
