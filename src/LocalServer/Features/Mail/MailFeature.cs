using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The mailboxes. Other features send through them what must wait for its receiver: he is away, or his bag is full.</summary>
public sealed class MailFeature : Feature
{
    const int MostOnPage = 100;

    /// <summary>The places of a bag that one mail fills at most; as many as a letter shows.</summary>
    const int MostStacks = 7;

    /// <summary>The last of so many stacks of one thing is all that is left of it.</summary>
    const int MostStacksOfOne = 1000;

    static readonly TimeSpan _keptFor = TimeSpan.FromDays(30);

    public MailFeature(GameWorld world)
        : base(world)
    {
        Base.On<CB_GetMailListReq>(MsgId.CbGetMailList, (call, _) => List(call, 0, int.MaxValue));
        Base.On<CB_GetMailListReq>(MsgId.CbGetMailListPaged, (call, request) => List(call, request.Start, Math.Min(request.Count, MostOnPage)));
        Base.On<CB_MailReadContentReq>(MsgId.CbMailReadContent, Read);
        Base.On<CB_MailAcquireOrDeleteReq>(MsgId.CbMailAcquireOrDelete, AcquireOrDelete);
        Roles.Created += Welcome;
    }

    /// <summary>A mail is taken whole, so what would fill a bag comes in several.</summary>
    public void Send(Role receiver, string title, string text, params IEnumerable<Goods> attached)
    {
        foreach (var parcel in attached.SelectMany(Stacks).Chunk(MostStacks).DefaultIfEmpty([]))
            receiver.Of<Mailbox>().Insert(0, new Mail(World.NewGuid(), title, text, Clock.Now, parcel));
        receiver.Push(MsgId.BcNewMailRecieved, new BC_NewMailRecieved());
    }

    /// <summary>Gives the goods at once, or by mail when they do not fit.</summary>
    public void GiveOrSend(Role receiver, string title, params IReadOnlyList<Goods> goods)
    {
        if (Belongings.Give(receiver, goods) != null)
            Send(receiver, title, "Your bag had no room for this. Take it when it has.", goods);
    }

    /// <summary>What waits for a role in his mail.</summary>
    public IEnumerable<Goods> Waiting(Role role) => MailOf(role).Where(mail => mail.State == ZqMailItemState.CanAcquire).SelectMany(mail => mail.Attached);

    IEnumerable<Goods> Stacks(Goods goods)
    {
        var row = Belongings.CurrencyOf(goods.ItemId) == ZqCurrencyType.None ? Tables.Row<Config_Props>(goods.ItemId) : null;
        long rest = goods.Count, limit = row == null ? long.MaxValue : Item.StackLimitOf(row);
        for (int stacks = 1; rest > limit && stacks < MostStacksOfOne; stacks++, rest -= limit)
            yield return goods with { Count = limit };
        yield return goods with { Count = rest };
    }

    /// <summary>The newest first.</summary>
    Mailbox MailOf(Role role)
    {
        var mails = role.Of<Mailbox>();
        mails.RemoveAll(mail => mail.Arrived + _keptFor <= Clock.Now);
        return mails;
    }

    void List(Call call, int start, int count)
    {
        var mails = MailOf(call.Role);
        start = Math.Clamp(start, 0, mails.Count);
        call.Reply(new BC_GetMailListResp { Start = start, Total = mails.Count, MailList = { mails.Skip(start).Take(count).Select(Summary) } });
    }

    void Read(Call call, CB_MailReadContentReq request)
    {
        if (Find(call, request.MailGuid) is not { } mail)
            return;
        mail.IsRead = true;
        call.Reply(new BC_MailReadContentResp { MailGuid = mail.Guid, Content = mail.Text, ItemList = { mail.Attached.SelectMany(Lines) } });
    }

    /// <summary>The reply has no place for a refusal: it stays away, and the common error tells why.</summary>
    void AcquireOrDelete(Call call, CB_MailAcquireOrDeleteReq request)
    {
        if (Find(call, request.MailGuid) is not { } mail)
            return;
        if ((request.IsAcquireOp ? Acquire(call.Role, mail) : Delete(call.Role, mail)) is { } refusal)
            call.Player.ShowError(refusal);
        else
            call.Reply(new BC_MailAcquireOrDeleteResp { MailGuid = mail.Guid, IsAcquireOp = request.IsAcquireOp });
    }

    Enum? Acquire(Role role, Mail mail)
    {
        if (mail.State != ZqMailItemState.CanAcquire)
            return GameError.AlreadyCollected;
        if (Belongings.Give(role, mail.Attached) is { } refusal)
            return refusal;
        (mail.State, mail.IsRead) = (ZqMailItemState.Acquired, true);
        return null;
    }

    Enum? Delete(Role role, Mail mail)
    {
        if (mail.State == ZqMailItemState.CanAcquire)
            return MailError.StillAttached;
        MailOf(role).Remove(mail);
        return null;
    }

    Mail? Find(Call call, long guid)
    {
        var mail = MailOf(call.Role).Find(mail => mail.Guid == guid);
        if (mail == null)
            call.Player.ShowError(MailError.Gone);
        return mail;
    }

    void Welcome(Role role)
    {
        Send(role, "How to catch a fish", "Point at a fish and hold the button: every shot costs your bet, and a caught fish pays many times as much.\n\n"
            + "Small fish are caught often. Large ones take longer, and are worth the wait.");
        Send(role, "Welcome aboard!", "Good to have you here, captain.\n\nThe reef is full of fish today. Here is a little something for your first shots.",
            Gold(5000), Gems(10));
    }

    static PbMailSimpleInfo Summary(Mail mail) => new()
    {
        MailGuid = mail.Guid,
        MailTitle = mail.Title,
        RecieveTime = mail.Arrived.ToUnixTimeSeconds(),
        ExpireTime = (mail.Arrived + _keptFor).ToUnixTimeSeconds(),
        ItemState = (int)mail.State,
        HaveRead = mail.IsRead,
    };

    /// <summary>A line counts with 32 bits, so a fortune takes several.</summary>
    static IEnumerable<PbSimlpeItemInfo> Lines(Goods goods)
    {
        for (long rest = goods.Count, lines = 0; rest > 0 && lines < MostOnPage; rest -= int.MaxValue, lines++)
            yield return new PbSimlpeItemInfo { ItemId = goods.ItemId, ItemCount = (int)Math.Min(rest, int.MaxValue) };
    }

    sealed class Mailbox : List<Mail>;

    sealed record Mail(long Guid, string Title, string Text, DateTimeOffset Arrived, Goods[] Attached)
    {
        public ZqMailItemState State { get; set; } = Attached.Length > 0 ? ZqMailItemState.CanAcquire : ZqMailItemState.NoneItem;

        public bool IsRead { get; set; }
    }
}
