using System.Globalization;
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Orders of what is sold for money. There is no payment page here: an order stays open until <see cref="Complete"/> is called.</summary>
public sealed class Payments : Feature
{
    /// <summary>The module whose banned functions are the products that cannot be ordered.</summary>
    const int ShopModule = 1;

    int _lastOrder = 1000;

    public Payments(GameWorld world)
        : base(world)
    {
        Base.On<CB_RolePayReq>(MsgId.CbRolePay, Order);
        Base.On<CB_FetchBannedFunctionItemReq>(MsgId.CbFetchBannedFunctionItem, (call, m) => call.Reply(new CB_FetchBannedFunctionItemResp
        {
            IdsBanned = { Tables.Rows<Config_Recharge>().Where(product => m.FuncModule == ShopModule && !product.Enable).Select(product => product.UID) },
        }));
    }

    public event Action<Role, Config_Recharge>? Paid;

    /// <summary>Delivers an open order, once.</summary>
    public Enum? Complete(Role role, int number)
    {
        var orders = role.Of<Orders>();
        if (orders.Open.FirstOrDefault(order => order.Value == number).Key is not { } product)
            return ShopError.NoSuchOrder;
        orders.Open.Remove(product);
        int count = product.ItemNum + product.SendNum + (orders.Bought.Add(product) ? product.FirstCharge : 0);
        Goods[] goods = [new(product.UIDProp, count), Belongings.Money(ZqCurrencyType.VipExp, product.VipValue)];
        World.Feature<MailFeature>().GiveOrSend(role, product.ItemName, Array.FindAll(goods, part => part.Count > 0));
        World.Feature<Privileges>().Grant(role, product.RechargePrivilege);
        role.Tell(MsgId.CcSyncPayComplete, new CC_PayCompleteSync { PayUid = product.UID, PayAmount = product.SecondPrice });
        Paid?.Invoke(role, product);
        return null;
    }

    void Order(Call call, CB_RolePayReq request)
    {
        var reply = new CB_RolePayResp { PayUid = request.PayUid };
        if (Tables.Row<Config_Recharge>(request.PayUid) is { Enable: true } product)
            reply.OrderNo = (call.Role.Of<Orders>().Open[product] = ++_lastOrder).ToString(CultureInfo.InvariantCulture);
        else
            reply.Ret = ShopError.NotOnOffer.Ret();
        call.Reply(reply);
    }

    sealed class Orders
    {
        /// <summary>The number of the last order of each product.</summary>
        public Dictionary<Config_Recharge, int> Open { get; } = [];

        public HashSet<Config_Recharge> Bought { get; } = [];
    }
}
