/*
 * Joins a client to a server in one process and sets up a room where tests push server messages
 * and read what the client sends back. Marks keep the two sides in step: a mark is a message that
 * follows the earlier traffic and is counted on arrival, so a wait ends once that traffic has been
 * handled. Say pushes a mark itself, while Sent asks the server for one. The constructor puts rows
 * and listeners in place before it travels to the scene; after that, tests act through Say and
 * Run, and Clear empties the room between them.
 */
using System.Numerics;
using System.Reflection;
using Google.Protobuf;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Q7GameMessage;
using ZqNetWork;
using NetVector = Q7GameMessage.Vector3;
using Vector3 = System.Numerics.Vector3;

namespace Oxnyl.Tests.GameWorld;

/// <summary>
/// The game in a room in which nothing happens but what a test has the server say. What is said arrives between two frames, so the game's clock moves
/// only when the test lets it.
/// </summary>
public sealed class Stage : IDisposable
{
    public const int Lobby = 1001, Scene = 380001;

    /// <summary>A common fish, a rich one with a long death, and one whose model is missing.</summary>
    public const int Small = 380027, Rich = 381027, Bodiless = 382027;

    public const float Frame = 1 / 50f;

    static readonly int[] _battleViews = [4031, 2031];

    readonly List<IMessage> _heard = [];
    int _marks;
    int _marksHeard;

    public Stage()
    {
        Client.EnterLobby();
        Client.RunUntil(() => IsIn(Lobby));
        // The scene is a clone of row 2001 under another id, so that row keeps its own values.
        var scene = Config_Scene.ClonedData(2001)!;
        (scene.UID, scene.SceneType) = (Scene, ZqSceneType.None);
        Put(scene);
        // Units need no view.
        foreach (int view in _battleViews)
            Config_UI.Datas.Remove(view);
        AddFish(Small, row => row.Depth = 2);
        AddFish(Rich, row => (row.MinMultiple, row.MaxMultiple, row.DeadTime, row.DissolveTime, row.DissolveSpeed) = (100, 300, 2000, 100, 2));
        AddFish(Bodiless, row => row.MonsterModle = "Fish/Nothing");
        EntityDeal.Instance.AddMoreCall(EntityEventType.TakeSelectHero, OnMark);
        Client.OnServer((world, _) =>
        {
            // The server is given the very row that the client has, so both sides know the scene
            // before Travel asks for it.
            world.Tables.Set(scene);
            Listen<CastSkillReq>(world, MsgId.CcCharacterCastSkill);
            Listen<CC_AddBuffReq>(world, MsgId.CcAddBuff);
            Listen<CC_RemoveBuffReq>(world, MsgId.CcRemoveBuffReq);
            Listen<CharacterRunReq>(world, MsgId.CcCharacterRun);
            Listen<CC_UpdatePostionSync>(world, MsgId.CcUpdateVolatileData);
            Listen<MakeDamageReq>(world, MsgId.CcMakeDamage);
            Listen<CellTriggerOffReq>(world, MsgId.CcTriggerOff);
            Listen<CC_ClientEntityReadyReq>(world, MsgId.CcClientEntityReady);
            // Answers the request that Sent makes with a mark. It does so only in a room of Scene,
            // so Sent depends on the player being there.
            world.Cell.OnIn<NoneReq>(room => room.SceneId == Scene, MsgId.CcBattleWaveSync, (call, _) => Mark(call.Player));
        });
        Travel(Scene);
    }

    public static NylGameCore Game => NylGameCore.Instance!;

    public static NylUnit Master => Game.SceneMgr.currentScene!.Master!;

    /// <summary>
    /// The server's clock stands still and its seed is fixed, so neither differs from run to run.
    /// The initializer runs before the constructor's body, which already uses the client.
    /// </summary>
    public ClientFixture Client { get; } = new(server: new ServerOptions { StoppedAt = DateTimeOffset.UnixEpoch.AddYears(56), Seed = 1 });

    /// <summary>
    /// Leaves out the complaints about the views whose rows the constructor removed: a line ending
    /// in "：4031" is dropped, one ending in another number is kept.
    /// </summary>
    public List<string> Errors => Client.Errors.FindAll(line => !_battleViews.Any(view => line.EndsWith($"：{view}")));

    /// <summary>
    /// Being in the scene is not enough: loading must be over, the network must be letting its
    /// triggers through and the loading panel must have faded to 0.
    /// </summary>
    public static bool IsIn(int scene) => Game.SceneMgr is { IsLoadOver: true, currentScene.Scene: var id } && id == scene && Game.NetMgr.IsOnEnableTrigger
        && Game.mTransform.Find("Canvas/Loading/EnterLoadingPanel")!.Object.GetComponent<Group>()!.Alpha == 0;

    public static NylUnit? Unit(long guid) => NylFactoryMgr.GetUnitByGuid(guid);

    public static NetVector At(float x, float z) => new() { X = x, Z = z };

    /// <summary>
    /// The position is taken to depth 0 before Z is read, so fish with different Depth values can
    /// be compared on one plane.
    /// </summary>
    public static Vector2 Ground(NylUnit unit) => new(unit.NetPosition.X, NylEngineCommon.AtDepth(unit.NetPosition, 0).Z);

    public static PbAttrInfo Attributes(int hp) => new() { MaxHp = 1000, Hp = hp, WalkSpd = 2000, RunSpd = 4000 };

    public static PbNpcInfo Record(int kind, float x = 0, float z = 10) =>
        new() { MonsterUid = kind, CampId = (int)ZqCamp.Enemy, Positon = At(x, z), Rotaion = new NetVector { Y = 90 }, AttrInfo = Attributes(1000) };

    public static void AssertNone(List<string> errors) => Xunit.Assert.True(errors.Count == 0, string.Join('\n', errors));

    /// <summary>Gives the client a row. The table is read first: one that has a row never loads its own.</summary>
    public static void Put<T>(T row) where T : ConfigRow<T>, new() => ConfigRow<T>.Datas[row.UID] = row;

    /// <summary>
    /// Given a Type, it reads a static field; given an object, an instance field. The name must be
    /// declared on that very class, since reflection does not return the private fields of a base
    /// class.
    /// </summary>
    public static T Private<T>(object owner, string name) => (T)(owner as Type ?? owner.GetType())
        .GetField(name, BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static)!.GetValue(owner is Type ? null : owner)!;

    /// <summary>The texts of the plates that show.</summary>
    public static List<string> Plates() => NylUiMgr.Instance.GetViewRoot(ZqUILayer.Follow)!.Object.GetComponentsBelow<NylFollowTarget>()
        .FindAll(plate => plate.Object.GetComponent<Group>()!.Alpha > 0)
        .ConvertAll(plate => plate.Object.GetComponentsBelow<Text>().Single(text => text is { Name: "name", Transform.Parent.Object.IsActive: true }).Content);

    public void Travel(int scene, int copy = 0)
    {
        Client.OnServer((world, role) => world.Rooms.Travel(role.Player!, scene, copy));
        // Reset by hand, or IsIn could still be true from the last load, for instance when only
        // the copy changes, and the wait would end at once.
        Game.SceneMgr.IsLoadOver = false;
        Client.RunUntil(() => IsIn(scene));
    }

    /// <summary>Has the server speak in the room, and waits until the client has heard it.</summary>
    public void Say(Action<Room> say)
    {
        Client.OnServer((_, role) =>
        {
            say(role.Room!);
            Mark(role.Player!);
        });
        AwaitMark();
    }

    public void Tell(long guid, MsgId id, IMessage message) => Say(room => room.PushTo(guid, id, message));

    /// <summary>The arguments with which a message raises an event; none when it does not.</summary>
    /// <param name="to">The entity that it concerns; 0 for none.</param>
    public string? Hear(EntityEventType type, long to, MsgId id, IMessage message)
    {
        string? heard = null;
        // Writes the arguments as one text: an entity as its ID, a list joined by commas, so an
        // entity 7, a list of 1 and 2 and a 3 give "7 1,2 3". If the event is raised twice, the
        // later text stays.
        EntityDeal.EntityCallBack hear = (_, args) =>
            heard = string.Join(' ', args.Select(arg => arg is Entity entity ? entity.ID : arg is List<int> list ? string.Join(',', list) : arg));
        EntityDeal.Instance.AddMoreCall(type, hear);
        if (to == 0)
            Say(room => room.Push(id, message));
        else
            Tell(to, id, message);
        EntityDeal.Instance.RemoveMoreCall(type, hear);
        return heard;
    }

    /// <summary>What the client has sent of one kind since this was last asked.</summary>
    public List<T> Sent<T>()
    {
        // This request follows whatever the client sent before, so once its mark is back, the
        // server has already kept those messages.
        Gate.Instance.GetBattleWaveIndex();
        AwaitMark();
        lock (_heard)
        {
            var found = _heard.OfType<T>().ToList();
            // Only messages of the asked type leave the list; the others wait for a call that asks
            // for theirs.
            _heard.RemoveAll(message => message is T);
            return found;
        }
    }

    public long Add(PbNpcInfo record)
    {
        Say(room => room.Add(new Puppet(record)));
        // Read after Say, because Record sets no Guid and the room has taken the monster by then.
        return record.Guid;
    }

    /// <summary>A fish that has its model and its full size.</summary>
    public NylUnit AddGrown(int kind = Small, float x = 0, float z = 10)
    {
        var unit = Unit(Add(Record(kind, x, z)))!;
        // Say lets no frame pass, so the unit exists by now but still needs frames to get its
        // model and grow to scale 1.
        Client.RunUntil(() => unit.isRest && unit.Transform.LocalScale == Vector3.One);
        return unit;
    }

    public void Swim(long guid, float x, float z, float towardX, float towardZ, bool run = true) =>
        Tell(guid, MsgId.CcCharacterRun, new CharacterRunResp { Run = run, Postion = At(x, z), Direction = At(towardX, towardZ) });

    /// <summary>
    /// Life falls to 0 before the death is announced, and the room then drops the monster without a
    /// message of its own. Needs the room, so call it inside Say.
    /// </summary>
    public static void Kill(Room room, long guid, NetVector at)
    {
        room.PushTo(guid, MsgId.CcCharacterAttrSync, new CC_CharacterAttrSync { AttrInfo = Attributes(0), AttrBaseInfo = Attributes(0) });
        room.Push(MsgId.CcMonsterDeadSync, new MonsterDeadSync { Guid = guid, Postion = at, Dir = 90 });
        if (room.Monsters.TryGetValue(guid, out var monster))
            room.Remove(monster, tell: false);
    }

    public void Run(float seconds) => Client.World.Run(seconds, Frame);

    /// <summary>Empties the room for the next test.</summary>
    public void Clear()
    {
        // Copied to a list first, since removing a monster changes the collection being walked.
        Say(room => room.Monsters.Values.ToList().ForEach(monster => room.Remove(monster)));
        Run(4);
        // Each kept message is an IMessage, so this empties the whole list.
        Sent<IMessage>();
        Client.Lines.Clear();
    }

    public void Dispose()
    {
        EntityDeal.Instance.RemoveMoreCall(EntityEventType.TakeSelectHero, OnMark);
        Client.Dispose();
    }

    /// <summary>
    /// Sets plain values first and then lets the caller change them, so Small ends with multiples
    /// of 2 and 2 and a depth of 2 instead of 0.
    /// </summary>
    static void AddFish(int id, Action<Config_MonsterBasis> change)
    {
        var row = Config_MonsterBasis.ClonedData(1027)!;
        (row.UID, row.MinMultiple, row.MaxMultiple, row.Depth, row.DeadTime, row.InvisibleTime) = (id, 2, 2, 0, 1000, 100);
        change(row);
        Put(row);
    }

    static void Mark(Player player) => player.Push(MsgId.CbRoleSelectAvatar, new CB_RoleSelectAvatarResp());

    void OnMark(Entity? entity, object[] args) => _marksHeard++;

    /// <summary>
    /// Each mark needs exactly one call here. A spare mark already counted as 1 would meet _marks
    /// as it rises to 1, and the wait would end before its own mark came. Only the network is
    /// updated meanwhile, so no frame passes.
    /// </summary>
    void AwaitMark()
    {
        _marks++;
        Wait.Until(() => _marksHeard == _marks, Game.NetMgr.OnUpdate);
    }

    /// <summary>
    /// Registers twice, because a message may concern the room or one of its monsters; both ways
    /// end in the same list.
    /// </summary>
    void Listen<T>(Oxnyl.Server.GameWorld world, MsgId id) where T : class, IMessage<T>, new()
    {
        world.Cell.OnIn<T>(room => room.SceneId == Scene, id, (_, message) => Keep(message));
        world.Cell.OnMonster<Puppet, T>(id, (_, _, message) => Keep(message));
    }

    void Keep(IMessage message)
    {
        lock (_heard)
            _heard.Add(message);
    }

    /// <summary>
    /// A class of its own, so that the handlers in Listen can be bound to the monsters that Add
    /// creates.
    /// </summary>
    public sealed class Puppet(PbNpcInfo record) : Monster(record);
}
