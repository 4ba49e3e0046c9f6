using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>One of the two servers behind the gate: its answers by message number. Features register theirs.</summary>
public abstract class GameService(GameWorld world)
{
    readonly Dictionary<MsgId, (bool NeedsRole, Action<Call, ByteString> Answer)> _answers = [];
    readonly List<(MsgId Id, Func<Room, bool> IsMine, Action<Call, ByteString> Answer)> _roomAnswers = [];
    readonly List<(MsgId Id, Type Kind, Action<Call, Monster, ByteString> Answer)> _monsterAnswers = [];
    readonly List<(MsgId Id, Type Message, bool IsOfMonster)> _requests = [];

    /// <summary>All that it answers, and whether that is said in a monster's name.</summary>
    public IReadOnlyList<(MsgId Id, Type Message, bool IsOfMonster)> Requests => _requests;

    /// <summary>Takes what comes from the gate. <see cref="Contrariness"/> puts itself in between.</summary>
    internal Action<Call, ByteString> Receive { get => field ?? Answer; set; }

    protected GameWorld World { get; } = world;

    /// <summary>Registers the answer to what a player asks, of the server or of his own avatar there.</summary>
    public void On<T>(MsgId id, Action<Call, T> answer, bool needsRole = true) where T : class, IMessage<T>, new()
    {
        _answers.Add(id, (needsRole, (call, body) => answer(call, Incoming.Parse<T>(body.Span))));
        _requests.Add((id, typeof(T), false));
    }

    /// <summary>The same for a request that has no reply: the common error tells of a refusal.</summary>
    public void OnUnanswered<T>(MsgId id, Func<Role, T, Enum?> answer) where T : class, IMessage<T>, new() =>
        On<T>(id, (call, request) => call.ShowIfRefused(answer(call.Role, request)));

    /// <summary>The same for the rooms of one kind, where features differ in what a request means: a shot at a table is not a blow in an adventure.</summary>
    public void OnIn<T>(Func<Room, bool> isMine, MsgId id, Action<Call, T> answer) where T : class, IMessage<T>, new()
    {
        _roomAnswers.Add((id, isMine, (call, body) => answer(call, Incoming.Parse<T>(body.Span))));
        _requests.Add((id, typeof(T), false));
    }

    /// <summary>The same for what he says in the name of a monster of one kind in his room. Whether he may, the answer decides.</summary>
    public void OnMonster<TMonster, T>(MsgId id, Action<Call, TMonster, T> answer) where TMonster : Monster where T : class, IMessage<T>, new()
    {
        _monsterAnswers.Add((id, typeof(TMonster), (call, monster, body) => answer(call, (TMonster)monster, Incoming.Parse<T>(body.Span))));
        _requests.Add((id, typeof(T), true));
    }

    public bool Knows(MsgId id) => _requests.Exists(known => known.Id == id);

    void Answer(Call call, ByteString body)
    {
        var room = call.Player.Room;
        if (call.EntityId is { } entity && !call.Player.Owns(entity))
        {
            if (room?.Monsters.GetValueOrDefault(entity) is { } monster)
                _monsterAnswers.Find(known => known.Id == call.Id && known.Kind.IsInstanceOfType(monster)).Answer?.Invoke(call, monster, body);
        }
        else if (room != null && _roomAnswers.Find(known => known.Id == call.Id && known.IsMine(room)).Answer is { } answer)
            answer(call, body);
        else if (_answers.TryGetValue(call.Id, out var known) && (!known.NeedsRole || call.Player.Role != null))
            known.Answer(call, body);
        else if (!Knows(call.Id))
            World.Options.Log($"no answer to {call.Id}");
    }
}
