/*
 * Gathers numbers out of the messages that a client receives, so that Lie can fill made-up
 * messages with ids that mean something to the server. Hear finds the message type by its id,
 * parses the body and hands it to Learn, which walks through it and files the positive whole
 * numbers under the name of their field. NameFor later chooses a name, and Any draws a number
 * heard under it. The two are kept apart because a Lie stores the name and asks for the number
 * each time it is told.
 */
using System.Collections;
using System.Reflection;
using Google.Protobuf;
using Google.Protobuf.Reflection;
using Oxnyl.Client;
using Oxnyl.Server;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Tests.Server;

/// <summary>The numbers that somebody could name: the ids of the tables, and those that he has last heard, by the name of their field.</summary>
sealed class Hearsay(IReadOnlyList<int[]> tables)
{
    const long FirstGuid = 10_000_000_000;
    const int MostKept = 30;

    readonly OrderedDictionary<string, List<long>> _guids = [], _numbers = [];

    /// <summary>What the game's gate and its own avatar take each message for.</summary>
    public static Dictionary<MsgId, Type> ToGate { get; } = Handled(Gate.Instance);

    public static Dictionary<MsgId, Type> ToAvatar { get; } = Handled(new Avatar(ZqAvatarType.Self));

    public IReadOnlyList<int[]> Tables { get; } = tables;

    /// <summary>The ids of each table that has rows.</summary>
    public static List<int[]> IdsOf(Tables tables) => [.. typeof(Config_Props).Assembly.GetTypes()
        .Where(type => type.IsDefined(typeof(TableAttribute), inherit: false)).OrderBy(type => type.Name, StringComparer.Ordinal)
        .Select(type => (IEnumerable<NetBaseDataReader>)typeof(Tables).GetMethod(nameof(tables.Rows))!.MakeGenericMethod(type).Invoke(tables, null)!)
        .Select(rows => rows.Select(row => row.UID).ToArray()).Where(ids => ids.Length > 0)];

    /// <summary>
    /// Lower case, so that names that differ only in their capitals share what has been heard.
    /// </summary>
    public static string NameOf(FieldDescriptor field) => field.PropertyName.ToLowerInvariant();

    /// <param name="entity">0 for a push to the client itself.</param>
    public void Hear(MsgId id, long entity, ByteString body)
    {
        // Messages without a known type are passed over.
        if (!(entity == 0 ? ToGate : ToAvatar).TryGetValue(id, out var type))
            return;
        var message = (IMessage)Activator.CreateInstance(type)!;
        message.MergeFrom(body);
        Learn("", message);
    }

    public void Learn(string name, object? value)
    {
        if (value is IMessage message)
        {
            foreach (var field in message.Descriptor.Fields.InDeclarationOrder())
                Learn(NameOf(field), field.Accessor.GetValue(message));
        }
        else if (value is ICollection all)
        {
            // The elements of a list are filed under the name of the list itself.
            foreach (object one in all)
                Learn(name, one);
        }
        else if (value is int or long && Convert.ToInt64(value) is > 0 and var number)
        {
            // A value of 10,000,000,000 or more is filed as a guid, anything smaller as a plain
            // number.
            var names = number >= FirstGuid ? _guids : _numbers;
            names.TryAdd(name, []);
            // The newest goes first and a repeated number moves to the front, which Any relies on.
            // With up to 30 others kept, a list holds at most 31.
            names[name] = [number, .. names[name].Where(other => other != number).Take(MostKept)];
        }
    }

    /// <summary>Mostly the field's own name, if that has been heard.</summary>
    public string NameFor(FieldDescriptor field, bool isGuid, Random chance)
    {
        // A guid field takes its name from the guids seven times in eight, other fields from the
        // plain numbers only. The name returned may be one that was never heard, for which Any
        // gives 0.
        var names = isGuid && chance.Next(8) > 0 ? _guids : _numbers;
        return names.Count == 0 || (Find(NameOf(field)) != null && chance.Next(4) > 0) ? NameOf(field) : names.GetAt(chance.Next(names.Count)).Key;
    }

    /// <summary>The newer, the likelier.</summary>
    public long Any(string name, Random chance) => Find(name) is { } numbers ? numbers[chance.Next(1 + chance.Next(numbers.Count))] : 0;

    static Dictionary<MsgId, Type> Handled(object receiver) =>
        ((Dictionary<int, ClientMsgHandler>)Field(Field(receiver, "m_Dispatcher"), "server_msg_handlers_"))
        .Where(handler => handler.Value.Target?.GetType().IsGenericType == true)
        .ToDictionary(handler => (MsgId)handler.Key, handler => handler.Value.Target!.GetType().GenericTypeArguments[0]);

    /// <summary>
    /// A private field is found only if the object's own class declares it, not a base class. A
    /// wrong name gives null and fails at once.
    /// </summary>
    static object Field(object owner, string name) =>
        owner.GetType().GetField(name, BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic)!.GetValue(owner)!;

    List<long>? Find(string name) => _guids.GetValueOrDefault(name) ?? _numbers.GetValueOrDefault(name);
}
