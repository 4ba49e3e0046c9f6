/*
 * Pins how the client's event buses and its message dispatcher treat order, repeated registration
 * and callbacks that fail. Callbacks and log lines write into the same list, so a swallowed
 * exception shows up there as text. The two buses and the log are shared by the whole process, so
 * each test has to take its registrations back at the end.
 */
using Google.Protobuf;
using Q7GameMessage;
using Xunit;
using ZqNetWork;

namespace Oxnyl.Tests.Net;

public sealed class BusTests : IDisposable
{
    const EntityEventType Some = EntityEventType.MyMoneyChange;

    readonly List<string> _seen = [];

    public BusTests() => Dbg.Out += OnLog;

    public void Dispose()
    {
        Dbg.Out -= OnLog;
        // Without this, callbacks left behind would run in later tests and write into the list of
        // a finished one.
        EntityDeal.Instance.RemoveCall(Some);
        EntityDeal.Instance.RemoveMoreCall(Some, Further);
        EntityEventDispatcher.Instance.RemoveListener(Some);
    }

    [Fact]
    public void The_last_primary_callback_comes_before_the_further_ones_and_each_once()
    {
        EntityDeal.Instance.AddCall(Some, (_, _) => _seen.Add("replaced"));
        EntityDeal.Instance.AddCall(Some, (_, args) => _seen.Add($"primary {args[0]}"));
        EntityDeal.Instance.AddMoreCall(Some, Further);
        EntityDeal.Instance.AddMoreCall(Some, Further);
        EntityDeal.Instance.Implementation(Some, null, 7);
        Assert.Equal(["primary 7", "further"], _seen);
    }

    [Fact]
    public void A_callback_that_throws_ends_its_event_only()
    {
        EntityDeal.Instance.AddCall(Some, (_, _) => throw new InvalidOperationException("broken"));
        EntityDeal.Instance.AddMoreCall(Some, Further);
        EntityDeal.Instance.Implementation(Some, null);
        // A single entry also shows that the further callback was not reached after the throw.
        Assert.Contains("EntityDeal \tSystem.InvalidOperationException: broken", Assert.Single(_seen));
        // With the broken callback gone the further one runs, so the failure has not removed it.
        EntityDeal.Instance.RemoveCall(Some);
        EntityDeal.Instance.Implementation(Some, null);
        Assert.Equal("further", _seen[^1]);
    }

    [Fact]
    public void A_listener_for_other_arguments_is_not_called_but_reported()
    {
        // 7 is boxed as an int and cannot be unboxed as a long, so the call fails before the
        // listener's body runs; 7L matches.
        EntityEventDispatcher.Instance.AddListener(Some, (long _) => _seen.Add("called"));
        EntityEventDispatcher.Instance.Dispatch(Some, 7);
        Assert.Contains("InvalidCast", Assert.Single(_seen));
        EntityEventDispatcher.Instance.Dispatch(Some, 7L);
        Assert.Equal("called", _seen[^1]);
    }

    [Fact]
    public void The_first_handler_of_a_message_stays_and_its_failure_is_only_logged()
    {
        var dispatcher = new MsgDispatcher();
        Assert.True(dispatcher.RegMsgHandler(MsgId.CcTestRtt, _ => throw new InvalidOperationException("broken")));
        Assert.False(dispatcher.RegMsgHandler(MsgId.CcTestRtt, _ => _seen.Add("second")));
        // A message without a handler passes silently; a log line for it would break the single
        // entry expected below.
        dispatcher.OnServerMsg(MsgId.CcTriggerOff, ByteString.Empty);
        dispatcher.OnServerMsg(MsgId.CcTestRtt, ByteString.Empty);
        Assert.Contains("Handle message [30002([CcTestRtt)] Failed:broken\n", Assert.Single(_seen));
    }

    /// <summary>
    /// A method rather than a lambda, because delegates of the same method and target are equal, so
    /// that adding it twice can be recognised and Dispose can remove it.
    /// </summary>
    void Further(Entity? entity, object[] args) => _seen.Add("further");

    void OnLog(Dbg.LogLevel level, object? text) => _seen.Add($"{text}");
}
