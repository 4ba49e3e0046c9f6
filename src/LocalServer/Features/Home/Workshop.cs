/*
 * Serves two requests for new furniture, one paid in gold and one in materials. Both handlers pass
 * Make a function that names the cost of a row. Make checks home, row and level, takes the cost,
 * then stocks the piece and shows the new figures. The reply to composing reads the home's figures
 * only after Make has run.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>New furniture: bought, or composed of materials.</summary>
public sealed class Workshop : HomeFeature
{
    public Workshop(GameWorld world)
        : base(world)
    {
        OnAnswered<CB_HomeFastBuyFurnitureReq>(MsgId.CbHomeFastBuyFurniture, (role, request) => Make(role, request.FurnitureId, row => [Gold(row.Price)]));
        Base.On<CB_HomeFurnitureComposeReq>(MsgId.CbHomeFurnitureCompose, (call, request) =>
        {
            var refusal = Make(call.Role, request.Composeid, row => Materials(call.Role, row, request.IsQuick));
            var home = call.Role.Of<Home>();
            call.Reply(new CB_HomeFurnitureComposeResp { Ret = refusal.Ret(), Prosperity = home.Prosperity, Homeworth = home.Worth });
        });
    }

    Enum? Make(Role role, int id, Func<Config_Furniture, IEnumerable<Goods>> costOf)
    {
        if (Homes.Of(role) is not { } home)
            return HomeError.NoOwnHome;
        if (Tables.Row<Config_Furniture>(id) is not { Kind: not FurnitureKind.Halidom } row)
            return HomeError.NoSuchPiece;
        // The level is judged first, so a home that is too low is charged nothing, and no piece is
        // stocked before its cost is taken.
        if ((row.HomeLevel > home.Level ? HomeError.LevelTooLow : Belongings.Take(role, costOf(row))) is { } refusal)
            return refusal;
        Homes.Stock(role, row, 1);
        Homes.ShowFigures(role);
        return null;
    }

    /// <param name="isQuick">What is missing is paid in gold, at the market's usual price.</param>
    IEnumerable<Goods> Materials(Role role, Config_Furniture row, bool isQuick)
    {
        foreach (var material in row.Materials)
        {
            // A quick order takes what the bag has: of 10 needed with 4 held, it yields 4 of the
            // material and then the gold for 6. A plain order yields all 10 and leaves it to
            // Belongings.Take to refuse.
            int taken = isQuick ? (int)Math.Min(material.Count, World.Feature<BagFeature>().CountOf(role, material.Item)) : material.Count;
            if (taken > 0)
                yield return new Goods(material.Item, taken);
            if (taken < material.Count)
                yield return Gold((material.Count - taken) * Tables.Row<Config_Props>(material.Item)!.BourseConfig.DefaultPrice);
        }
    }
}
