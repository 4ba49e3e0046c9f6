/*
 * Keeps the dances and the bathing of a home's room, as lists of Pairs and Bathers held by the
 * room. Ask adds an unanswered pair and sets a timer; Begin turns it into a dance, called by
 * Answer or, for an inhabitant, by the timer; End takes it out and tells the players. Beginning
 * anything new stirs the role through Walking, and the Stirred event comes back to Stop, which
 * ends his dance or bath. So each method must stir first and record the new state afterwards.
 */
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>What people do together at a home: they float in its spring, and they dance in pairs, when one asks and the other answers.</summary>
public sealed class Company : HomeFeature
{
    /// <summary>The room's one target, and the one interaction.</summary>
    const int Spring = 1, Dance = 1;

    const float SpringRadius = 1.2f, DanceReach = 1;

    static readonly Vector2 _spring = new(5, 5.2f);
    /// <summary>
    /// An inhabitant answers after _moment; a question to anybody else lapses after _patience.
    /// </summary>
    static readonly TimeSpan _moment = TimeSpan.FromSeconds(1), _patience = TimeSpan.FromSeconds(20);

    readonly Walking _walking;

    public Company(GameWorld world)
        : base(world)
    {
        _walking = World.Feature<Walking>();
        Cell.On<CC_PlayerAskInteractReq>(MsgId.CcPlayerAskInteract, (call, request) => call.ReplyResult(Ask(call.Role, request)));
        Cell.On<CC_PlayerAnswerInteractReq>(MsgId.CcPlayerAnswerInteract, (call, _) => Answer(call.Role));
        Cell.On<CC_PlayerEndInteractReq>(MsgId.CcPlayerEndInteract, (call, _) => Part(call.Role));
        Cell.OnIn<CC_PlayerActNormalInteractReq>(IsLand, MsgId.CcPlayerActNormalInteract, (call, request) => call.ShowIfRefused(UseSpring(call.Role, request)));
        Rooms.Entered += Introduce;
        _walking.Stirred += Stop;
    }

    /// <summary>
    /// A role counts as taken on either side of a pair, asked or asking. No room gives no pair.
    /// </summary>
    static Pair? PairOf(Room? room, Role role) => room?.Of<Pairs>().Find(pair => pair.Asker == role || pair.Asked == role);

    /// <summary>
    /// The message carries the whole list of bathers, not a change, so an empty list is how clients
    /// learn that the last one has left.
    /// </summary>
    static CC_PlayerActNormalInteractSync SpringOf(Room room) =>
        new() { InteractData = { new PbNormalInteractInfo { TargetId = Spring, RoleList = { room.Of<Bathers>().Select(role => role.Guid) } } } };

    /// <summary>Each client keeps the room's targets with its own avatar.</summary>
    static void ShowSpring(Room room)
    {
        foreach (var player in room.Players)
            player.Role!.Tell(MsgId.CcPlayerActNormalInteract, SpringOf(room));
    }

    /// <summary>The state of each of the two goes to his avatar; the extra parameter is 1 once the question has been answered.</summary>
    static void Show(Pair pair, PlayerInteractState state, IEnumerable<Player> players)
    {
        // An open question sends one message to each player, for the asker; an answered one sends
        // two, each dancer's naming the other as target.
        foreach (var player in players)
        {
            Tell(player, pair.Asker, pair.Asked);
            if (pair.IsAnswered)
                Tell(player, pair.Asked, pair.Asker);
        }

        void Tell(Player player, Role one, Role other) => player.PushTo(one.Guid, MsgId.CcPlayerInteractStateSync, new CC_PlayerInteractStateSync
        {
            State = state,
            Info = new PbInteractInfo { Targetguid = other.Guid, Interactid = Dance, Extraparam1 = pair.IsAnswered ? 1 : 0 },
        });
    }

    static void End(Room room, Pair pair)
    {
        // Only the call that really takes the pair out tells the players, so a late timer or a
        // second ending passes unnoticed.
        if (room.Of<Pairs>().Remove(pair))
            Show(pair, PlayerInteractState.InteractStateEnd, room.Players);
    }

    static void Part(Role role)
    {
        if (PairOf(role.Room, role) is { } pair)
            End(role.Room!, pair);
    }

    static void Stop(Role role)
    {
        Part(role);
        // The others hear of it only if he was in the spring, as this runs at every stir.
        if (role.Room is { } room && room.Of<Bathers>().Remove(role))
            ShowSpring(room);
    }

    static void Introduce(Player player)
    {
        // Other rooms raise the event too, but dances and the spring belong to the land.
        if (!IsLand(player.Room!))
            return;
        player.Role!.Tell(MsgId.CcPlayerNormalInteractSendAll, SpringOf(player.Room!));
        // A newcomer is told of dances under way and of open questions alike.
        foreach (var pair in player.Room!.Of<Pairs>())
            Show(pair, PlayerInteractState.InteractStateStart, [player]);
    }

    Enum? Ask(Role role, CC_PlayerAskInteractReq request)
    {
        if (role.Room is not { } room || !IsLand(room) || request.Interactid != Dance)
            return GameError.NotThere;
        if (Roles.Find(request.Targetguid) is not { } other || (other.Room != room && !room.Guests.Contains(other)))
            return GameError.NotThere;
        if (other == role)
            return HomeError.NotOneself;
        if (Contacts.Shuns(other, role))
            return SocialError.NotHeard;
        // Only the other one is tested. If the asker is in a pair himself, the stir below ends it.
        if (PairOf(room, other) != null)
            return HomeError.Busy;
        // An inhabitant is measured from HostsPlace, anybody else from where he stands.
        if (!Placed.Reaches(role, other.IsInhabitant ? HomeInhabitants.HostsPlace : other.Place, DanceReach))
            return HomeError.TooFar;
        // Must come before the pair is added, or Stop would end the new question at once.
        _walking.Stir(role);
        var pair = new Pair(role, other);
        room.Of<Pairs>().Add(pair);
        Show(pair, PlayerInteractState.InteractStateStart, room.Players);
        // The pair may have ended before the timer runs. An inhabitant therefore begins only if it
        // is still in the room's list, and otherwise End finds nothing to take out.
        Clock.After(other.IsInhabitant ? _moment : _patience, () =>
        {
            if (other.IsInhabitant && room.Of<Pairs>().Contains(pair))
                Begin(room, pair);
            else if (!pair.IsAnswered)
                End(room, pair);
        });
        return null;
    }

    void Answer(Role role)
    {
        // Only the one who was asked can answer, and only once, as an answered pair no longer
        // matches.
        if (PairOf(role.Room, role) is { IsAnswered: false } pair && pair.Asked == role)
            Begin(role.Room!, pair);
    }

    void Begin(Room room, Pair pair)
    {
        // He gets up from wherever he sits, which must not end this very dance.
        room.Of<Pairs>().Remove(pair);
        _walking.Stir(pair.Asked);
        room.Of<Pairs>().Add(pair);
        // Set before Show, which only then sends the state of both dancers.
        pair.IsAnswered = true;
        Show(pair, PlayerInteractState.InteractStateStart, room.Players);
    }

    Enum? UseSpring(Role role, CC_PlayerActNormalInteractReq request)
    {
        if (request.TargetId != Spring)
            return HomeError.NoSuchPiece;
        var bathers = role.Room!.Of<Bathers>();
        // Asking for the state he is already in succeeds without a change, so nobody is listed
        // twice.
        if (request.IsUse == bathers.Contains(role))
            return null;
        if (request.IsUse && !Placed.Reaches(role, _spring, SpringRadius))
            return HomeError.TooFar;
        // For one who gets out this is the whole work: the stir runs Stop, which takes him off the
        // list and shows it. One who gets in is added afterwards, so the same stir cannot throw
        // him out.
        _walking.Stir(role);
        if (request.IsUse)
        {
            bathers.Add(role);
            ShowSpring(role.Room);
        }
        return null;
    }

    /// <summary>
    /// A type of its own, as the room's lists are asked for by type; the same goes for Pairs.
    /// </summary>
    sealed class Bathers : List<Role>;

    sealed class Pairs : List<Pair>;

    sealed class Pair(Role asker, Role asked)
    {
        public Role Asker { get; } = asker;

        public Role Asked { get; } = asked;

        public bool IsAnswered { get; set; }
    }
}
