/*
 * Guards and moves the gold that roles keep in their safes. Open checks the password through Check
 * and hands out a token; the requests for information, deposits, withdrawals, transfers and
 * records must then pass Admit with it. Handlers join Admit and the work with ??, so the work runs
 * only when Admit has returned null, which means no refusal. The state lies in each role's Safe:
 * its gold, password, token, time limit and the counts of tries.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// The gold safes. The password earns a token, which all else needs; it holds until the safe lies idle, its owner leaves, or he asks for another.
/// Transfers go from safe to safe. Replies name the amount that was moved.
/// </summary>
public sealed class Safes : Feature
{
    const int MostMistakes = 5, MostChecksAMinute = 12, Outgoing = 0, Incoming = 1;

    static readonly TimeSpan _idle = TimeSpan.FromMinutes(10), _barred = TimeSpan.FromMinutes(5);

    public Safes(GameWorld world)
        : base(world)
    {
        Base.On<CB_WarehouseAuthReq>(MsgId.CbWarehouseAuth, Open);
        Base.On<CB_WarehouseModifyPasswordReq>(MsgId.CbWarehouseModifyPassword,
            (call, m) => call.Reply(new CB_WarehouseModifyPasswordResp { Ret = ChangePassword(call.Role.Of<Safe>(), m).Ret() }));
        Base.On<CB_WarehouseFetchInfoReq>(MsgId.CbWarehouseFetchInfo, (call, m) => call.Reply(Admit(call.Role.Of<Safe>(), m.Token) is { } refusal
            ? new CB_WarehouseFetchInfoResp { Ret = refusal.Ret() }
            : new CB_WarehouseFetchInfoResp { Gold = call.Role.Gold, GoldBank = call.Role.Of<Safe>().Gold }));
        Base.On<CB_WarehouseOperationReq>(MsgId.CbWarehouseOperation, (call, m) => call.Reply((Admit(call.Role.Of<Safe>(), m.Token) ?? Move(call.Role, m)) is { } refusal
            ? new CB_WarehouseOperationResp { Ret = refusal.Ret() }
            : new CB_WarehouseOperationResp { Amount = m.Amount, AmountBank = call.Role.Of<Safe>().Gold }));
        Base.On<CB_WarehouseTransferReq>(MsgId.CbWarehouseTransfer, (call, m) => call.Reply((Admit(call.Role.Of<Safe>(), m.Token) ?? Transfer(call.Role, m)) is { } refusal
            ? new CB_WarehouseTransferResp { Ret = refusal.Ret() }
            : new CB_WarehouseTransferResp { Amount = m.Amount }));
        Base.On<CB_WarehouseTransferRecordReq>(MsgId.CbWarehouseTransferRecord, (call, m) => call.Reply(Admit(call.Role.Of<Safe>(), m.Token) is { } refusal
            ? new CB_WarehouseTransferRecordResp { Ret = refusal.Ret() }
            : new CB_WarehouseTransferRecordResp { Start = m.Start, Records = { call.Role.Of<Safe>().Transfers.Page(m.Start, m.Count) } }));
        Roles.LoggedOut += role => role.Find<Safe>()?.Token.Revoke();
    }

    /// <summary>
    /// Demands a positive amount that still fits under Belongings.Most. Subtracting on the right
    /// keeps a huge amount from overflowing, as adding it to the gold could. With room for 10 left,
    /// 10 passes and 11 does not.
    /// </summary>
    static bool Holds(Safe safe, long more) => more > 0 && more <= Belongings.Most - safe.Gold;

    void Open(Call call, CB_WarehouseAuthReq request)
    {
        var safe = call.Role.Of<Safe>();
        // The old token ends before the password is looked at, so a failed try also closes a safe
        // that was open.
        safe.Token.Revoke();
        safe.OpenUntil = Clock.Now + _idle;
        var refusal = safe.Password == null ? SafeError.NoPassword : request.Passwd == "" ? SafeError.Locked : Check(safe, request.Passwd);
        call.Reply(new CB_WarehouseAuthResp { Ret = refusal.Ret(), Token = refusal == null ? safe.Token.Renew() : "" });
    }

    Enum? Check(Safe safe, string password)
    {
        // Tries during the bar end here: they are neither counted nor do they make it longer.
        if (Clock.Now < safe.BarredUntil)
            return SafeError.TooManyTries;
        // A hash is slow on purpose, and all other players wait for it.
        long minute = Clock.Seconds / 60;
        // The count starts at 1 with the first check in a new minute of the clock. The twelfth is
        // still hashed; the thirteenth is turned away before the slow work, and does not count as
        // a mistake.
        safe.Checks = (minute, safe.Checks.Minute == minute ? safe.Checks.Count + 1 : 1);
        if (safe.Checks.Count > MostChecksAMinute)
            return GameError.TooSoon;
        // Callers must have made sure that a password is set.
        if (safe.Password!.Fits(password))
        {
            safe.Mistakes = 0;
            return null;
        }
        // Mistakes one to four answer WrongPassword. The fifth bars the safe for five minutes and
        // sets the count back to 0, so five more tries are open afterwards. Only a right password
        // clears the count earlier, not the passing of time.
        if (++safe.Mistakes < MostMistakes)
            return SafeError.WrongPassword;
        (safe.Mistakes, safe.BarredUntil) = (0, Clock.Now + _barred);
        return SafeError.TooManyTries;
    }

    Enum? Admit(Safe safe, string token)
    {
        if (safe.Password == null)
            return SafeError.NoPassword;
        if (!safe.Token.Fits(token) || Clock.Now >= safe.OpenUntil)
            return SafeError.Locked;
        // Each admitted request starts the idle time anew: a safe opened at 12:00 and used at
        // 12:08 stays open until 12:18.
        safe.OpenUntil = Clock.Now + _idle;
        return null;
    }

    /// <summary>The first password needs no other. Nobody has a phone here, so no code is asked for.</summary>
    Enum? ChangePassword(Safe safe, CB_WarehouseModifyPasswordReq request)
    {
        // A change needs both an open safe and the old password. Admit goes first, so a bad token
        // costs no check; wrong old passwords count towards the same bar as in Open.
        if (safe.Password != null && (Admit(safe, request.Token) ?? Check(safe, request.OldPasswd)) is { } refusal)
            return refusal;
        // Counts whole characters of Unicode, so one that takes two chars in the string counts
        // once. Both limits are themselves allowed.
        if (request.NewPasswd.EnumerateRunes().Count() is var length && (length < Tables.Value(TradeConstant.ShortestPassword) || length > Password.Longest))
            return SafeError.UnfitPassword;
        safe.Password = new Password(request.NewPasswd);
        return null;
    }

    Enum? Move(Role role, CB_WarehouseOperationReq request)
    {
        var (safe, gold) = (role.Of<Safe>(), Gold(request.Amount));
        // Take and Give change the role's own gold, so the safe's side is tested before them.
        var refusal = request.Op switch
        {
            BankOp.Deposit => Holds(safe, gold.Count) ? Belongings.Take(role, gold) : GameError.WrongAmount,
            BankOp.Withdraw => gold.Count > safe.Gold ? SafeError.NotEnough : Belongings.Give(role, gold),
            _ => GameError.WrongAmount,
        };
        // Runs only once the role's side has succeeded; a refusal leaves the safe as it was.
        if (refusal == null)
            safe.Gold += request.Op == BankOp.Deposit ? gold.Count : -gold.Count;
        return refusal;
    }

    /// <summary>
    /// All tests stand before the first Book, since Book cannot refuse and nothing here would undo
    /// one half of a transfer.
    /// </summary>
    Enum? Transfer(Role sender, CB_WarehouseTransferReq request)
    {
        if (Roles.Find(request.TargetId) is not { } receiver)
            return GameError.NoSuchRole;
        if (receiver == sender)
            return SafeError.NotToSelf;
        if (Contacts.Shuns(receiver, sender))
            return SocialError.NotHeard;
        // This also turns away 0 and negative amounts, which the next test alone would let
        // through.
        if (!Holds(receiver.Of<Safe>(), request.Amount))
            return GameError.WrongAmount;
        if (request.Amount > sender.Of<Safe>().Gold)
            return SafeError.NotEnough;
        // The two calls change the safes by opposite amounts, so a transfer of 1,000 leaves their
        // sum the same.
        Book(sender, receiver, Outgoing);
        Book(receiver, sender, Incoming);
        // The mail only brings the news. It has no goods attached, because the gold is already in
        // the receiver's safe.
        World.Feature<MailFeature>().Send(receiver, "Gold for your safe",
            FormattableString.Invariant($"{sender.Name} has sent you {request.Amount:N0} gold. It lies in your safe."));
        return null;

        void Book(Role role, Role other, int way)
        {
            role.Of<Safe>().Gold += way == Incoming ? request.Amount : -request.Amount;
            // The record holds the amount without a sign; InOrOut tells the direction.
            role.Of<Safe>().Transfers.Add(new() { TargetId = other.Guid, NickName = other.Name, Amount = request.Amount, Timestamp = Clock.Seconds, InOrOut = way });
        }
    }
}
