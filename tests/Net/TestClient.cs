/*
 * Turns the callbacks and entity events of Login and Gate into short texts in Seen, in the order
 * of their arrival. LogIn starts the way in, and Await pumps both connections until a text is
 * there. Two listeners also answer: AccountInfo selects a role and EnterRoomResultPsh reports the
 * scene as loaded, and without these replies the login would not get to "ready". It hooks into
 * shared singletons, so one client must be disposed before the next is made.
 */
using Google.Protobuf.Collections;
using Oxnyl.Server;
using Q7GameMessage;
using ZqNetWork;
using Account = ZqNetWork.Account;

namespace Oxnyl.Tests.Net;

/// <summary>The network library as the game drives it: logs in, selects the last role, reports each scene as loaded, and notes what happens.</summary>
sealed class TestClient : IDisposable
{
    public TestClient()
    {
        // Named methods are used here because Dispose must pass the same method to -= to
        // unsubscribe.
        Login.Instance.CloseSocket += OnLoginClosed;
        Gate.Instance.CloseSocket += OnGateClosed;
        Gate.Instance.OnAuthComplete += OnAuthenticated;
        Login.Instance.OnLoginComplete += OnLoggedIn;
        Listen(EntityEventType.AccountInfo, (Account account, RepeatedField<PbAccountRoleInfo> roles, long last) =>
        {
            Seen.Add($"{roles.Count} role");
            account.SelectAvatar(last);
        });
        Listen(EntityEventType.SelectAccount, (int roleType, string name) => Seen.Add($"selected {roleType}"));
        Listen(EntityEventType.EnterRoomResultPsh, (int scene, long owner, long time, int copy) =>
        {
            Seen.Add($"scene {scene}");
            Gate.Instance.ClientLoadComplete(scene, Gate.Instance.PlayerEntityID);
        });
        Listen(EntityEventType.AvatarData, (Avatar self) => Seen.Add("self"));
        Listen(EntityEventType.CreateEntity, (Avatar other) => Seen.Add($"sees {other.Nickname}"));
        Listen(EntityEventType.DestroyEntity, (Entity entity, long id) => Seen.Add($"lost {id}"));
        Listen(EntityEventType.EnableTriggers, (bool enable, long controller) => Seen.Add("ready"));
        Listen(EntityEventType.TestRtt, (long time) => Seen.Add($"time {time}"));
    }

    public List<string> Seen { get; } = [];

    public void Dispose()
    {
        Login.Instance.Close();
        Gate.Instance.Close();
        Login.Instance.CloseSocket -= OnLoginClosed;
        Gate.Instance.CloseSocket -= OnGateClosed;
        Gate.Instance.OnAuthComplete -= OnAuthenticated;
        Login.Instance.OnLoginComplete -= OnLoggedIn;
        // Removal goes by event type and not by listener, so this also clears types that the
        // constructor never listened to.
        foreach (var type in Enum.GetValues<EntityEventType>())
            EntityEventDispatcher.Instance.RemoveListener(type);
        // Comes after the listeners are gone, so whatever Reset raises adds nothing to Seen.
        Gate.Instance.Reset();
    }

    public void LogIn(LocalServer server, string device)
    {
        Login.Instance.ReqLogin(1, 2, device);
        Login.Instance.Connect("127.0.0.1", server.LoginPort);
    }

    /// <summary>
    /// Looks through the whole list, so an old note fulfils it at once. A test that waits for a
    /// second "ready" has to clear Seen first.
    /// </summary>
    public void Await(string what) => Wait.Until(() => Seen.Contains(what), Pump, what, () => string.Join(", ", Seen));

    public void Pump()
    {
        Login.Instance.UpMessager();
        Gate.Instance.UpMessager();
    }

    /// <summary>
    /// Taking a plain Delegate lets the lambdas above have different parameters. Their types must
    /// be written out, since the compiler has nothing else to infer them from.
    /// </summary>
    static void Listen(EntityEventType type, Delegate listener) => EntityEventDispatcher.Instance.AddListener(type, listener);

    void OnLoginClosed() => Seen.Add("login lost");

    void OnGateClosed() => Seen.Add("gate lost");

    void OnLoggedIn(int error, int method) => Seen.Add($"login {error}, method {method}");

    void OnAuthenticated(int ret) => Seen.Add($"gate {ret}");
}
