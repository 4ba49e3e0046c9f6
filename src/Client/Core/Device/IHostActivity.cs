namespace Oxnyl.Client;

/// <summary>What the device's own system does for the game, called by name. It answers through the methods of <see cref="NetMobileHandler"/>.</summary>
public interface IHostActivity
{
    void Call(string method, params object[] args);

    string CallText(string method);
}
