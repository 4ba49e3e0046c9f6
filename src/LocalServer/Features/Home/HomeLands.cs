/*
 * Brings roles onto the land of a home and keeps those there informed of its furniture and seats.
 * Enter plans a journey, which Guard, hooked to Rooms.Planning, ties to the owner's one room or
 * refuses; NoteVisit then records the arrival with the host. Use seats a role, and StandUp, called
 * when he stirs, frees the seat. Who sits where is kept in each piece's Users, and changes go out
 * through Show, which the furniture and gardening code uses as well.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The land of a home: the way there, what stands on it, and who sits where. Everybody may come.</summary>
public sealed class HomeLands : HomeFeature
{
    const int VisitorsKept = 20;

    public HomeLands(GameWorld world)
        : base(world)
    {
        Base.On<CB_EnterHomeLandReq>(MsgId.CbEnterHomeLand, Enter);
        Base.On<CB_GetHomeLandInfoReq>(MsgId.CbGetHomeLandInfo, Describe);
        Base.OnUnanswered<CB_UseHomeFurnitureReq>(MsgId.CbUseFurniture, Use);
        Rooms.Planning += Guard;
        Rooms.Arriving += NoteVisit;
        World.Feature<Walking>().Stirred += StandUp;
    }

    /// <summary>Tells the owner, wherever he is, and all who are on his land.</summary>
    public void Show(Role owner, IEnumerable<Furniture?> pieces, bool areGone = false)
    {
        // Callers may pass null for a missing table or name the same piece twice; both are dropped
        // here.
        var push = new BC_HomeLandFurnitureSync
        {
            OwnGuid = owner.Guid,
            HomeLandType = Home.Garden,
            Delete = areGone,
            Furnitures = { pieces.OfType<Furniture>().Distinct().Select(piece => piece.Record(owner.Of<Home>(), Clock.Now)) },
        };
        owner.Push(MsgId.CbHomeLandFurnitureSync, push);
        // The owner has had the push already, so he is left out if he is in the room.
        RoomOf(owner.Guid)?.Push(MsgId.CbHomeLandFurnitureSync, push, except: owner.Player);
    }

    Room? RoomOf(long owner) => Rooms.All.FirstOrDefault(room => IsLand(room) && room.Owner == owner);

    /// <summary>On whose land a role is.</summary>
    Role? HostOf(Role role) => role.Room is { } room && IsLand(room) ? Roles.Find(room.Owner) : null;

    /// <summary>By whichever way one comes: a land has an owner with a home, and one room.</summary>
    void Guard(Journey journey)
    {
        if (journey.Scene?.SceneType != ZqSceneType.LandScene)
            return;
        (journey.Owner, journey.CopyId) = (journey.Room?.Owner ?? journey.Owner, 0);
        // Only the first refusal is kept, so one set earlier is not overwritten.
        if (Homes.Of(Roles.Find(journey.Owner)) == null)
            journey.Refusal ??= HomeError.NoHome;
        // Null while this land has no room open. With a single place free, a visitor is refused
        // unless the owner is there or on his way; the owner himself may take it.
        var room = journey.Room = RoomOf(journey.Owner);
        // Visitors leave the owner his place.
        if (room?.FreePlaces == 1 && journey.Role.Guid != room.Owner && !IsThere(journey.Player) && !IsThere(Roles.Find(room.Owner)?.Player))
            journey.Refusal ??= GameError.AllSeatsTaken;

        // Ask only when room is not null, as the check on FreePlaces ensures: otherwise a player
        // without a room would count as there.
        bool IsThere(Player? player) => player?.Room == room || player?.Destination == room;
    }

    void Enter(Call call, CB_EnterHomeLandReq request)
    {
        int scene = Tables.Rows<Config_Scene>().First(row => row.SceneType == ZqSceneType.LandScene).UID;
        var journey = new Journey(call.Player, scene) { Owner = request.HomeOwner };
        var refusal = request.LandType != Home.Garden ? GameError.NoSuchScene : Rooms.Plan(journey);
        call.Reply(new CB_EnterHomeLandResp { Ret = refusal.Ret(), HomeOwner = request.HomeOwner, LandType = request.LandType });
        if (refusal != null)
            return;
        Rooms.Go(journey);
        // Following works only if the other is in the room to which this player is bound;
        // otherwise no position is given. The upper bounds of Next are excluded, so X runs from -6
        // to 6 and Z from -3 to 3.
        Walking.ArriveAt(call.Role, request.ExtenType switch
        {
            ZqChangeSceneExtenType.AssignPos => request.AssionPos,
            ZqChangeSceneExtenType.FllowPlayer when Roles.Find(request.FllowGuid) is { } other && other.Room == call.Player.Destination => other.Position,
            ZqChangeSceneExtenType.RandomPos => new Vector3 { X = World.Chance.Next(-6, 7), Z = World.Chance.Next(-3, 4) },
            _ => null,
        });
    }

    void NoteVisit(Player player)
    {
        var visitor = player.Role!;
        if (HostOf(visitor) is not { } host || host == visitor)
            return;
        var visitors = host.Of<Home>().Visitors;
        // Removing first moves a returning visitor to the front instead of listing him twice. The
        // list thus grows by one at most, and dropping the entry at index 20 is enough to keep 20.
        visitors.Remove(visitor);
        visitors.Insert(0, visitor);
        if (visitors.Count > VisitorsKept)
            visitors.RemoveAt(VisitorsKept);
        host.Push(MsgId.CbHomeSendVisitedList, new CB_HomeVisitedListSync { Visitedlist = { visitors.Select(Homes.Summary) } });
    }

    void Describe(Call call, CB_GetHomeLandInfoReq request)
    {
        var reply = new BC_GetHomeLandInfoResp { OwnGuid = request.OwnGuid, HomeLandType = request.HomeLandType };
        if (request.HomeLandType == Home.Garden && Homes.Of(Roles.Find(request.OwnGuid)) is { } home)
            reply.Furnitures.Add(home.Pieces.Select(piece => piece.Record(home, Clock.Now)));
        else
            reply.Ret = HomeError.NoHome.Ret();
        call.Reply(reply);
    }

    Enum? Use(Role role, CB_UseHomeFurnitureReq request)
    {
        if (HostOf(role) is not { } host || host.Of<Home>().Find(request.FurnitureGuid) is not { } piece)
            return HomeError.NoSuchPiece;
        // He already sits or stands as asked, so there is nothing to change or show.
        if (request.Use == piece.Users.Contains(role))
            return null;
        if (request.Use && piece.Users.Count >= piece.Row.Seats)
            return HomeError.NoSeat;
        if (request.Use && !Placed.Reaches(role, piece.At, piece.Radius))
            return HomeError.TooFar;
        // Has to come before Users.Add: stirring leads to StandUp, which frees a seat he had
        // elsewhere and would take him off the new one too. For a request to stand up, this is the
        // whole work.
        World.Feature<Walking>().Stir(role);
        if (request.Use)
        {
            piece.Users.Add(role);
            Show(host, [piece]);
        }
        return null;
    }

    void StandUp(Role role)
    {
        // The search itself removes him and stops at the first piece where he sat. One is enough,
        // because Use frees the old seat before giving a new one.
        if (HostOf(role) is { } host && host.Of<Home>().Pieces.Find(piece => piece.Users.Remove(role)) is { } seat)
            Show(host, [seat]);
    }
}
