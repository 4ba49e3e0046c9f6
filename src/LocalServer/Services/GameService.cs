using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One of the two servers behind the gate: its answers by message number. Features register theirs.</summary>
public abstract class GameService(GameWorld world)
{
    readonly Dictionary<int, Action<Call, ByteString>> _answers = [];

    protected GameWorld World { get; } = world;

    public void On<T>(MsgId id, Action<Call, T> answer) where T : class, IMessage<T>, new()
    {
        var parser = new MessageParser<T>(() => new T());
        _answers.Add((int)id, (call, body) => answer(call, parser.ParseFrom(body)));
    }

    internal void Receive(Call call, ByteString body)
    {
        if (_answers.TryGetValue((int)call.Id, out var answer))
            answer(call, body);
        else
            World.Options.Log($"no answer to {call.Id}");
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
