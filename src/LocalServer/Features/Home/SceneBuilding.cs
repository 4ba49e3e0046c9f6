/*
 * Lets an owner add, move, replace and delete the units of the scene that he is building. The link
 * is the room's Site, which SceneOf reads. Edit finds the scene and the unit, Change checks and
 * applies the request, and Show sends the result to the owner. Limits on space, guardians and
 * position are checked in Refusal before the scene is touched.
 */
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>Placing the units of a custom scene, by its owner in the room where it is built.</summary>
public sealed class SceneBuilding : HomeFeature
{
    public SceneBuilding(GameWorld world)
        : base(world)
    {
        Base.On<CB_GetCustomUnitsReq>(MsgId.CbGetCustomUnits, (call, _) => call.Reply(SceneOf(call.Role) is not { } scene ? new BC_GetCustomUnitsResp() : new()
        {
            SceneId = scene.Id,
            CustomUnits = { scene.Units.Select(unit => unit.Record()) },
            TotalScore = scene.Score,
            TotalSpace = scene.Space,
            PartSpace = { scene.SpaceByType },
        }));
        Base.On<CB_CustomSceneEditUnitReq>(MsgId.CbCustomSceneEditUnit, Edit);
    }

    /// <summary>
    /// Give it a list of its own and not scene.Units: Show reads the list after the removal to tell
    /// the client what has gone.
    /// </summary>
    public static void Remove(CustomScene scene, List<CustomUnit> units)
    {
        scene.Units.RemoveAll(units.Contains);
        Show(scene, units, areGone: true);
    }

    /// <summary>
    /// Null when he is in no room, or in one where nothing is being built; callers take that as not
    /// building.
    /// </summary>
    static CustomScene? SceneOf(Role role) => role.Room?.Find<Site>()?.Scene;

    static void Show(CustomScene scene, List<CustomUnit> units, bool areGone = false)
    {
        var owner = scene.Owner!;
        // The owner may be elsewhere or building another scene, and then these two pushes would
        // not fit what he sees. ShowScene below is called either way.
        if (SceneOf(owner) == scene)
        {
            owner.Push(MsgId.BcCustomUnitsChangedSync,
                new BC_CustomUnitsChangedSync { IsDel = areGone, CustomUnits = { units.Select(unit => unit.Record()) } });
            // Totals for the whole scene and not differences, so Show must come after the change.
            owner.Push(MsgId.BcCustomScenePartSpaceSync,
                new BC_CustomSceneUnitPartSpaceSync { TotalScore = scene.Score, TotalSpace = scene.Space, PartSpace = { scene.SpaceByType } });
        }
        CustomScenes.ShowScene(scene);
    }

    void Edit(Call call, CB_CustomSceneEditUnitReq request)
    {
        var scene = SceneOf(call.Role);
        var unit = scene?.Units.Find(known => known.Guid == request.UnitGuid);
        // Change runs as the last case, so its pushes go out before the reply below. A published
        // scene is refused for every kind of edit, deletion included.
        var refusal = scene == null ? HomeError.NotBuilding : scene.IsPublished(Clock) ? HomeError.StillPublished : Change(scene, unit, request);
        call.Reply(new BC_CustomSceneEditUnitResp
        {
            Ret = refusal.Ret(),
            Anslysis = request.Anslysis,
            SceneId = scene?.Id ?? 0,
            UnitGuid = request.UnitGuid,
            UnitId = request.UnitId,
            ClientIndex = request.ClientIndex,
        });
    }

    Enum? Change(CustomScene scene, CustomUnit? unit, CB_CustomSceneEditUnitReq request)
    {
        // Adding needs a guid that is not in the scene, and the other kinds need one that is. Add
        // with a known guid or Move with an unknown one makes the two sides differ and is refused.
        // After this line unit is null just for Add.
        if (request.Anslysis is < Delete or > Replace || (request.Anslysis == Add) != (unit == null))
            return HomeError.NoSuchPiece;
        if (request.Anslysis == Delete)
        {
            Remove(scene, [unit!]);
            return null;
        }
        bool moves = request.Anslysis == Move;
        // A move looks up the unit's own kind and ignores the requested UnitId; adding and
        // replacing take the requested kind. Whichever it is, the scene's owner must have it among
        // his items.
        if (!World.Feature<CustomScenes>().Of(scene.Owner!).Items.TryGetValue(moves ? unit!.Row.UID : request.UnitId, out var item))
            return HomeError.UnitNotOwned;
        var row = Tables.Row<Config_CustomUnit>(item.Id)!;
        // A replacement keeps the place and angle of the old unit, whatever the request says.
        var (at, angle) = request.Anslysis == Replace ? (unit!.At, unit.Angle) : (Ground.Flat(request.Pos), request.Angle);
        // The unit itself is left out of the others, or it would clash with its own old place and
        // have its space counted twice.
        if (Refusal(scene.Units.FindAll(other => other != unit), row, at) is { } refusal)
            return refusal;
        // The server gives the new guid, which the client learns from the push in Show. The
        // assignment below then serves old and new units alike: a moved one keeps its quality, an
        // added or replaced one takes the item's present quality.
        if (unit == null)
            scene.Units.Add(unit = new CustomUnit { Guid = World.NewGuid(), Row = row, Quality = item.Qlty, ClientIndex = request.ClientIndex });
        (unit.Row, unit.Quality, unit.At, unit.Angle) = (row, moves ? unit.Quality : item.Qlty, at, angle);
        Show(scene, [unit]);
        return null;
    }

    /// <summary>
    /// The first rule broken is the one reported. Filling the space exactly is allowed: with a
    /// limit of 100, 90 in use and a unit of 10 pass.
    /// </summary>
    Enum? Refusal(List<CustomUnit> others, Config_CustomUnit row, Vector2 at) =>
        others.Sum(other => other.Row.Space) + row.Space > Value(HomeConstant.SceneSpace) ? HomeError.NoSpace
        : row.Type == CustomUnitType.Guardian && others.Exists(other => other.Row.Type == row.Type) ? HomeError.OneGuardian
        : Placed.Refusal(at, row.Radius, others);

    /// <summary>What is built in a room.</summary>
    internal sealed class Site
    {
        public CustomScene? Scene { get; set; }
    }
}
