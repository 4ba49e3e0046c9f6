using Oxnyl.Protocol;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Sign-in, rewards, lucky dips and bindings.</summary>
public partial class Avatar
{
    /// <summary>Binds an account of another platform to the player.</summary>
    /// <param name="type">1 for the code of the device's own login, 2 for that of its app store.</param>
    public void BindOpenAccount(int type, string code, string param) =>
        BaseCall<CB_BindOpenAccountReq>(MsgId.CbBindOpenAccount, m => (m.Type, m.Code, m.Param) = (type, code, param));

    /// <summary>The player has shared the game.</summary>
    public void OnShareComplete() => BaseCall(MsgId.CbWelfareSocialShare, Gate.BuildMsg<CB_WelfareSocialShareReq>());

    void RegisterWelfareMsg() { }
}
