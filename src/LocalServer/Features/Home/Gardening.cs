/*
 * Runs planting, picking and feeding, which all go through Tend: it finds the planter in the
 * role's own home, lets the given work change it, and shows it only if the work was not refused.
 * The state lies in the planter's Plant and RipeAt, where a null Plant means that it is free.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Plants in the planters of one's own home.</summary>
public sealed class Gardening : HomeFeature
{
    public Gardening(GameWorld world)
        : base(world)
    {
        OnAnswered<CB_HomeLandPlantReq>(MsgId.CbHomeLandPlant, (role, request) =>
            Tend(role, request.HomelandType, request.Furnitureguid, planter => Plant(role, planter, request.Plantuid)));
        OnAnswered<CB_HomeLandPickPlantReq>(MsgId.CbHomeLandPickPlant, (role, request) =>
            Tend(role, request.HomelandType, request.Furnitureguid, planter => Pick(role, planter)));
        Base.OnUnanswered<CB_HomePlantShortenReq>(MsgId.CbHomePlantShorten, (role, request) =>
            Tend(role, request.HomelandType, request.FurnitureGuid, planter => Feed(role, planter, request.ItemId)));
    }

    /// <summary>
    /// Work returns null for success. Find searches the role's own pieces, so a Guid from another
    /// home ends as NoSuchPiece.
    /// </summary>
    Enum? Tend(Role role, int landType, long guid, Func<Furniture, Enum?> work)
    {
        if (landType != Home.Garden || role.Of<Home>().Find(guid) is not { Row.Kind: FurnitureKind.Planter } planter)
            return HomeError.NoSuchPiece;
        if (work(planter) is { } refusal)
            return refusal;
        World.Feature<HomeLands>().Show(role, [planter]);
        return null;
    }

    Enum? Plant(Role role, Furniture planter, int id)
    {
        if (Tables.Row<Config_Plant>(id) is not { } plant)
            return GameError.NoSuchItem;
        // Payment is the last check, so a refusal costs nothing.
        if ((planter.Plant != null ? HomeError.PieceInUse : Belongings.Take(role, Gold(plant.Price))) is { } refusal)
            return refusal;
        planter.Plant = plant;
        // The skill counts at the moment of planting: 400 seconds become 300, and equipping
        // another halidom later does not change RipeAt.
        planter.RipeAt = Clock.Now + TimeSpan.FromSeconds(plant.Seconds * (role.Of<Home>().Has(HalidomSkill.GreenThumb) ? 0.75 : 1));
        return null;
    }

    Enum? Pick(Role role, Furniture planter)
    {
        if (planter.Plant is not { } plant)
            return HomeError.NothingGrows;
        var crop = new Goods(plant.Crop, plant.CropCount + (role.Of<Home>().Has(HalidomSkill.RichHarvest) ? 1 : 0));
        // Give is reached only when the plant is ripe. If it refuses, the plant stays and can be
        // picked later.
        if ((planter.RipeAt > Clock.Now ? HomeError.NotRipe : Belongings.Give(role, crop)) is { } refusal)
            return refusal;
        planter.Plant = null;
        BagFeature.ShowGains(role, crop);
        return null;
    }

    Enum? Feed(Role role, Furniture planter, int item)
    {
        if (planter.Plant == null || planter.RipeAt <= Clock.Now)
            return HomeError.NothingGrows;
        if ((item != Value(HomeConstant.Fertiliser) ? GameError.NoSuchItem : Belongings.Take(role, new Goods(item, 1))) is { } refusal)
            return refusal;
        // This may put RipeAt in the past: with 100 seconds left and 300 taken off, the plant is
        // simply ripe, and its record shows 0.
        planter.RipeAt -= TimeSpan.FromSeconds(Value(HomeConstant.FertiliserTime));
        return null;
    }
}
