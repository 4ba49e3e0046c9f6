namespace ZqNetWork;

/// <summary>Bags, equipment and the use of items.</summary>
public partial class Avatar
{
    void RegisterBagMsg() => RegisterCurrencyMsg();
}
