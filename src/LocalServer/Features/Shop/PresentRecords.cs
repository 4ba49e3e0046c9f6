/*
 * Keeps a history of presents for both sides. Each Given event of PresentFeature is noted twice,
 * once for the giver and once for the receiver, and the query pages through the asking role's own
 * records.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The items that a role has given and been given.</summary>
public sealed class PresentRecords : Feature
{
    public PresentRecords(GameWorld world)
        : base(world)
    {
        Base.On<CB_QueryItemPresentRecordReq>(MsgId.CbQueryItemPresentRecord, (call, m) => call.Reply(
            new CB_QueryItemPresentRecordRep { StartIndex = m.Start, Records = { call.Role.Of<Records<PbItemPresentRecordItem>>().Page(m.Start, m.Count) } }));
        world.Feature<PresentFeature>().Given += (giver, receiver, goods) =>
        {
            Note(giver, receiver, goods, isIncoming: false);
            Note(receiver, giver, goods, isIncoming: true);
        };
    }

    /// <summary>
    /// The role owns the record and the other is the one it names. The name is stored as it is at
    /// that moment, beside the user id.
    /// </summary>
    void Note(Role role, Role other, Goods goods, bool isIncoming) => role.Of<Records<PbItemPresentRecordItem>>().Add(new()
    {
        RelativeUid = other.Account.UserId,
        RelativeNick = other.Name,
        ItemId = goods.ItemId,
        ItemCount = (int)goods.Count,
        InOrOut = isIncoming,
        Timestamp = Clock.Seconds,
    });
}
