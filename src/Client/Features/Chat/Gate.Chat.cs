namespace ZqNetWork;

/// <summary>Chat channels and tips.</summary>
public partial class Gate
{
    void RegisterChatMsg() { }
}
