using Front.Gate;
using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// Has a server do what the protocol allows, but it does not do by itself. Of what a request brings its sender, the reply comes first and the rest later, or
/// the other way round, in turns. Each kind of request is refused the second time, with other values in the reply than those in force. And what is in a room
/// is told already while its scene loads.
/// </summary>
public sealed class Contrariness
{
    static readonly TimeSpan _pause = TimeSpan.FromMilliseconds(100);

    readonly GameWorld _world;
    readonly Dictionary<MsgId, Kind> _kinds = [];
    readonly HashSet<Player> _waiting = [];

    Contrariness(GameWorld world) => _world = world;

    public static void Begin(GameWorld world)
    {
        var contrariness = new Contrariness(world);
        foreach (var service in (GameService[])[world.Base, world.Cell])
        {
            var receive = service.Receive;
            service.Receive = (call, body) => contrariness.Serve(call, () => receive(call, body));
        }
    }

    void Serve(Call call, Action answer)
    {
        if (call.Player.Role == null || call.Id == MsgId.CcClientLoadComplete)
        {
            answer();
            return;
        }
        if (!_kinds.TryGetValue(call.Id, out var kind))
            _kinds[call.Id] = kind = new Kind();
        if (++kind.Count == 2 && kind.Refusal != null)
        {
            call.Reply(kind.Refusal);
            return;
        }
        var player = call.Player;
        var (send, sent) = (player.Send, new List<(int Id, IMessage Message)>());
        player.Send = (id, message) => sent.Add((id, message));
        answer();
        if (player.Destination != null)
            _world.Rooms.Enter(player);
        player.Send = send;
        kind.Refusal ??= RefusalLike(call.Answer);

        var isFirst = sent.ToLookup(one => IsReply(one.Message, call) == (kind.Count % 2 == 1));
        foreach (var (id, message) in isFirst[true])
            player.Send(id, message);
        if (isFirst.Contains(false))
            Pause(player);
        foreach (var (id, message) in isFirst[false])
            player.Send(id, message);
    }

    /// <summary>All that follows waits for a moment.</summary>
    async void Pause(Player player)
    {
        if (!_waiting.Add(player))
            return;
        var (send, late) = (player.Send, new List<(int Id, IMessage Message)>());
        player.Send = (id, message) => late.Add((id, message));
        await Task.Delay(_pause);
        lock (_world.Sync)
        {
            _waiting.Remove(player);
            player.Send = send;
            late.ForEach(one => send(one.Id, one.Message));
        }
    }

    static bool IsReply(IMessage message, Call call) => message switch
    {
        ClientPush push => push.PshId == (int)call.Id,
        ClientEntityRpcPsh push => push.RpcId == (int)call.Id && push.EntityId == call.EntityId,
        _ => false,
    };

    /// <summary>None for a reply that cannot tell of a refusal.</summary>
    static IMessage? RefusalLike(IMessage? reply)
    {
        if (reply?.Descriptor.FindFieldByName("ret") is not { } ret)
            return null;
        var refusal = reply.Descriptor.Parser.ParseFrom(reply.ToByteString());
        foreach (var field in reply.Descriptor.Fields.InDeclarationOrder().Where(field => !field.IsRepeated))
        {
            if (field.Accessor.GetValue(refusal) is int number)
                field.Accessor.SetValue(refusal, number + 1);
            else if (field.Accessor.GetValue(refusal) is bool flag)
                field.Accessor.SetValue(refusal, !flag);
        }
        ret.Accessor.SetValue(refusal, (int)GameError.NotAllowed);
        return refusal;
    }

    sealed class Kind
    {
        public int Count;
        public IMessage? Refusal;
    }
}
