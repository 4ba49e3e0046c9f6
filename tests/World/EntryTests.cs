using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.GameWorld;

public sealed class EntryTests : IDisposable
{
    readonly ClientFixture _client = new();

    static NylGameCore Core => NylGameCore.Instance!;

    static Group LoadingScreen => Core.mTransform.Find("Canvas/Loading/EnterLoadingPanel")!.Object.GetComponent<Group>()!;

    public void Dispose() => _client.Dispose();

    [Fact]
    public void A_visitor_comes_from_the_login_into_the_lobby()
    {
        _client.RunToLogin();
        LogIn();
        _client.RunUntil(() => LoadingScreen.Alpha == 1);
        _client.RunUntil(() => NylCamController.Instance is { mCam.Enabled: false });
        _client.RunUntil(() => Core.SceneMgr.IsLoadOver && LoadingScreen.Alpha == 0);
        Assert.IsType<NylMainScene>(Core.SceneMgr.currentScene);
        Assert.True(NylCamController.Instance!.mCam.Enabled);
        Assert.False(LoadingScreen.IsTouchable);
        Assert.DoesNotContain(_client.Lines, line => line.StartsWith("E"));
        _client.RunUntil(() => Core.NetMgr.Ping >= 0);
    }

    void LogIn()
    {
        Login.Instance.ReqLogin(1, 2, "device");
        Login.Instance.Connect("127.0.0.1", _client.Server.LoginPort);
        _client.RunUntil(() => Core.NetMgr.AccountRoleInfo != null);
        Core.NetMgr.OnAutoSelectRole();
    }
}
