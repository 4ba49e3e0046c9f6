using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One of the two servers behind the gate: its answers by message number. Features register theirs.</summary>
public abstract class GameService
{
    readonly Dictionary<int, Action<Call, ByteString>> _answers = [];
    readonly Dictionary<string, Action<Player, int[]>> _orders = [];

    /// <param name="orderId">The number under which this server takes the orders of game masters.</param>
    protected GameService(GameWorld world, MsgId orderId)
    {
        World = world;
        On<CBC_PbGMCmd>(orderId, Obey);
    }

    protected GameWorld World { get; }

    public void On<T>(MsgId id, Action<Call, T> answer) where T : class, IMessage<T>, new()
    {
        var parser = new MessageParser<T>(() => new T());
        _answers.Add((int)id, (call, body) => answer(call, parser.ParseFrom(body)));
    }

    /// <summary>Registers an order that game masters give by chat: its word, and what it does with the numbers after it.</summary>
    public void OnOrder(string word, Action<Player, int[]> answer) => _orders.Add(word, answer);

    internal void Receive(Call call, ByteString body)
    {
        if (_answers.TryGetValue((int)call.Id, out var answer))
            answer(call, body);
        else
            World.Options.Log($"no answer to {call.Id}");
    }

    void Obey(Call call, CBC_PbGMCmd order)
    {
        if (!call.Player.Account.IsGameMaster)
            call.Player.Push(MsgId.CcbCommonError, new NoneResp { Ret = (int)GameError.NotAllowed });
        else if (call.Player.Role != null && _orders.TryGetValue(order.ParamList.FirstOrDefault(""), out var answer))
            answer(call.Player, [.. order.ParamList.Skip(1).Select(word => int.TryParse(word, out int number) ? number : 0)]);
    }
}

/// <summary>A request, and the way back: to the client itself, or to the entity that was called.</summary>
public sealed record Call(Player Player, MsgId Id, long? EntityId = null)
{
    public void Reply(IMessage message)
    {
        if (EntityId is { } entity)
            Player.PushTo(entity, Id, message);
        else
            Player.Push(Id, message);
    }
}
