namespace ZqNetWork;

/// <summary>The fishing table: guns, multiples, pools and payments.</summary>
public partial class Avatar
{
    void RegisterGambleMsg() { }
}
