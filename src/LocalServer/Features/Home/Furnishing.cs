/*
 * Handles the furniture edit request from a player at his own land. Edit checks where he is, finds
 * the piece and the table named, and passes to Place, Shift, Swap or Store, each of which returns
 * null on success or the reason for refusal. They keep two things in step: the pieces standing in
 * the home, and the warehouse counts, which change through Homes.Stock. Checks come before
 * changes, so a refused edit leaves both as they were, and what changed is shown through
 * HomeLands.Show.
 */
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>Placing, moving, replacing and storing furniture. Only its owner may, and only on his own land.</summary>
public sealed class Furnishing : HomeFeature
{
    public Furnishing(GameWorld world)
        : base(world) => Base.On<CB_HomeLandEditFurnitureReq>(MsgId.CbHomeLandFurnitureEdit, Edit);

    HomeLands Lands => World.Feature<HomeLands>();

    /// <summary>Why a piece of this kind cannot stand there, on the ground or on a table; or none.</summary>
    static Enum? Refusal(Home home, Furniture? self, Config_Furniture row, Vector2 at, Furniture? father) => father == null
        ? Placed.Refusal(at, row.Radius, home.Pieces.Where(other => other != self && other.Father == null))
        : row.Kind != FurnitureKind.Small || father.Row.Kind != FurnitureKind.Table || home.StandingOn(father).Exists(other => other != self)
            ? HomeError.NoRoomThere
            : null;

    void Edit(Call call, CB_HomeLandEditFurnitureReq request)
    {
        var (role, home) = (call.Role, call.Role.Of<Home>());
        var piece = home.Find(request.FurnitureGuid);
        var father = home.Find(request.FatherGuid);
        // On a table the position sent is ignored: the piece takes the table's own, and that
        // shared point is what lets both move together.
        var at = father?.At ?? Ground.Flat(request.Postion);
        // The order of the arms matters. The first two hold for each kind of edit: a FatherGuid
        // that is not 0 but finds nothing is refused here, or else the piece would land on the
        // ground at the position sent.
        var refusal = request.Anslysis switch
        {
            _ when role.Room is not { } room || !IsLand(room) || room.Owner != role.Guid || request.HomeLandType != Home.Garden => HomeError.NotAtHome,
            _ when father == null && request.FatherGuid != 0 => HomeError.NoSuchPiece,
            Add => Place(role, request, at, father),
            Move when piece != null => Shift(role, piece, at, request.Angle, father),
            Replace when piece != null => Swap(role, piece, request.FurnitureId),
            Delete when piece != null => Store(role, piece),
            _ => HomeError.NoSuchPiece,
        };
        call.Reply(new BC_HomeLandEditFurnitureResp
        {
            Ret = refusal.Ret(),
            Anslysis = request.Anslysis,
            HomeLandType = request.HomeLandType,
            FurnitureGuid = request.FurnitureGuid,
            FurnitureId = request.FurnitureId,
            ClientIndex = request.ClientIndex,
        });
    }

    /// <summary>
    /// Looks at the keys alone, not at the counts, so a kind is in store for as long as its key is
    /// there.
    /// </summary>
    Config_Furniture? InStore(Role role, int id) => role.Of<Home>().Store.Keys.FirstOrDefault(row => row.UID == id);

    Enum? Place(Role role, CB_HomeLandEditFurnitureReq request, Vector2 at, Furniture? father)
    {
        var home = role.Of<Home>();
        if (InStore(role, request.FurnitureId) is not { } row)
            return HomeError.NotInStore;
        // The limit grows with the level and counts what stands, not what is stored. If the
        // constant were 10, a home of level 3 would hold 30 pieces and refuse the next; at level 0
        // the limit is 0, so nothing can be placed.
        if ((home.Pieces.Count >= home.Level * Value(HomeConstant.PiecesALevel) ? HomeError.TooManyPieces
            : Refusal(home, null, row, at, father)) is { } refusal)
            return refusal;
        home.Pieces.Add(new() { Guid = World.NewGuid(), Row = row, At = at, Angle = request.Angle, Father = father, ClientIndex = request.ClientIndex });
        Homes.Stock(role, row, -1);
        Homes.ShowFigures(role);
        Lands.Show(role, [home.Pieces[^1], father]);
        return null;
    }

    /// <summary>What stands on it and who sits on it go along.</summary>
    Enum? Shift(Role role, Furniture piece, Vector2 at, float angle, Furniture? father)
    {
        var home = role.Of<Home>();
        // The piece itself is passed along, so that a short move is not refused for overlapping
        // its own old place. It cannot become its own table either, for it would have to be both
        // Small and Table.
        if (Refusal(home, piece, piece.Row, at, father) is { } refusal)
            return refusal;
        // Taken before the change: the former table has to be shown too, since its record lists
        // what stands on it.
        var (former, children) = (piece.Father, home.StandingOn(piece));
        (piece.At, piece.Angle, piece.Father) = (at, angle, father);
        children.ForEach(child => child.At = at);
        Lands.Show(role, [piece, .. children, former, father]);
        return null;
    }

    /// <summary>Who sits on it stands again: no visitor keeps the owner from his furniture.</summary>
    Enum? Swap(Role role, Furniture piece, int id)
    {
        var home = role.Of<Home>();
        if (InStore(role, id) is not { } row)
            return HomeError.NotInStore;
        // A replaced piece might no longer be a planter or a table, so it must be empty first.
        if (piece.Plant != null || home.StandingOn(piece).Count > 0)
            return HomeError.PieceInUse;
        if (Refusal(home, piece, row, piece.At, piece.Father) is { } refusal)
            return refusal;
        // The piece keeps its Guid, place and table and only changes its row, so the old row is
        // held here to go back into the warehouse.
        var former = piece.Row;
        piece.Row = row;
        piece.Users.Clear();
        Homes.Stock(role, row, -1);
        Homes.Stock(role, former, 1);
        Homes.ShowFigures(role);
        Lands.Show(role, [piece]);
        return null;
    }

    /// <summary>What stands on it goes into the warehouse too. A plant would be lost, so it has to be picked first.</summary>
    Enum? Store(Role role, Furniture piece)
    {
        if (piece.Plant != null)
            return HomeError.PieceInUse;
        var home = role.Of<Home>();
        // Collected while everything still stands, because the same list then serves to remove, to
        // stock and to show.
        List<Furniture> gone = [.. home.StandingOn(piece), piece];
        piece.Users.Clear();
        home.Pieces.RemoveAll(gone.Contains);
        gone.ForEach(one => Homes.Stock(role, one.Row, 1));
        Homes.ShowFigures(role);
        Lands.Show(role, gone, areGone: true);
        // Sent after the removal, so that the table's record no longer names this piece as a
        // child.
        if (piece.Father != null)
            Lands.Show(role, [piece.Father]);
        return null;
    }
}
