using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Server;
using Q7GameMessage;
using Xunit;
using ZqNetWork;
using Role = Oxnyl.Server.Role;
using ServerWorld = Oxnyl.Server.GameWorld;

namespace Oxnyl.Tests.Bags;

/// <summary>A raw client whose messages fill an avatar of the game's own kind: one of several players with the real models.</summary>
sealed class Owner : IDisposable
{
    readonly ServerWorld _world;

    public Owner(LocalServer server, string device)
    {
        _world = server.World;
        Client = RawClient.Enter(server, device, call =>
        {
            if (Client == null || call.EntityId == Client.RoleGuid)
                Avatar.ClientEntityRPC(call.RpcId, call.RpcBody);
        });
        Client.Settle();
    }

    public RawClient Client { get; }

    public Avatar Avatar { get; } = new(ZqAvatarType.Self);

    public BagManager Bag => Avatar.SelfbagInfo!;

    public long Guid => Client.RoleGuid;

    /// <summary>What his client knows of, worn or in any bag.</summary>
    public IEnumerable<ItemInfo> Items =>
        Enum.GetValues<RoleBagType>().SelectMany(type => Bag.GetItemList(type) ?? []).Concat(Bag.GetEquipList()).Where(item => !item.IsNullItem());

    public long this[int itemId] => Items.First(item => item.ItemId == itemId).ItemGuid;

    public int Count(int itemId) => Bag.GetItemCountByItemID(itemId, RoleBagType.BagNormal);

    public T OnServer<T>(Func<ServerWorld, Role, T> look)
    {
        lock (_world.Sync)
            return look(_world, _world.Roles.Find(Guid)!);
    }

    public void Give(int itemId, long count = 1)
    {
        Assert.Null(OnServer((world, role) => world.Belongings.Give(role, new Goods(itemId, count))));
        Client.Settle();
    }

    /// <summary>Leaves no place of the normal bag free.</summary>
    public void FillBag() => Give(Things.Waders, Bag.ItemList.Count(item => item.IsNullItem()));

    /// <summary>Asks, and answers with the error code that comes back in whichever way; 0 for none.</summary>
    public int Ask(MsgId id, IMessage request)
    {
        var heard = Client.Do(id, request);
        // Every reply that can refuse has the code as its first field.
        var replies = id is MsgId.CcBagEnlargeGrid ? [] : heard.All<NoneResp>(id).Concat(heard.All<NoneResp>(MsgId.CcSkillLevelUpResult));
        return heard.Errors.Concat(replies.Select(reply => reply.Ret)).FirstOrDefault(code => code != 0);
    }

    /// <summary>All that his client knows of what he owns, as text.</summary>
    public string Known() => string.Join('\n', [
        $"{Avatar.GambleGold} {Avatar.GambleGem} {Bag.EquipBag.TotalEquipScore}",
        .. Enum.GetValues<RoleBagType>().Where(type => type != RoleBagType.BagMax).SelectMany(type =>
            Bag.GetItemList(type)!.Where(item => !item.IsNullItem()).Select(Describe).Prepend($"{type} {Bag.GetMaxSize(type)}")),
        .. Bag.GetEquipDic().OrderBy(worn => worn.Key).Select(worn => $"{worn.Key}: {Describe(worn.Value)}")]);

    /// <summary>The same as the server has it.</summary>
    public string True() => OnServer((world, role) =>
    {
        var own = world.Feature<BagFeature>().Of(role);
        return string.Join('\n', [
            $"{role.Gold} {role.Gems} {own.Score}",
            .. own.Bags.SelectMany(bag => bag.Items.Select(Describe).Prepend($"{bag.Type} {bag.Size}")),
            .. own.Worn.Select(worn => $"{(int)worn.Key}: {Describe(worn.Value)}")]);
    });

    public void Dispose() => Client.Dispose();

    static string Describe(ItemInfo item) => Describe(item.ItemGuid, item.ItemId, item.ItemCount, item.IsBind, item.EquipScore,
        item.pb_AttrMap.SelectMany(group => group.Value).Select(entry => (entry.AttrSrc, entry.AttrIndex, entry.AttrId, entry.AttrValue)),
        item.pb_DiamondList.Select(stone => (stone.InsetPos, stone.DiamondId)));

    static string Describe(Item item) => Describe(item.Guid, item.Id, item.Count, item.IsBound, item.Gear?.Score ?? 0,
        item.Record().Attribute.Select(entry => (entry.Attrsrct, entry.Attrindex, entry.Attrid, entry.Attrvalue)),
        item.Gear?.Stones.Select(stone => (stone.Key, stone.Value.UID)) ?? []);

    static string Describe(long guid, int id, int count, bool isBound, int score, IEnumerable<(int, int, int, int)> entries, IEnumerable<(int, int)> stones) =>
        $"{guid} {count} × {id} {isBound} {score} {string.Concat(entries.Order())} {string.Concat(stones)}";
}
