namespace ZqNetWork;

/// <summary>Home lands: visits, furniture, plants and presents.</summary>
public partial class Gate
{
    void RegisterHomeMsg() { }
}
