/*
 * Tests the safe, in which a player keeps gold behind a password. Open chooses the first password
 * and returns a token; Move, Transfer, Change and Info build or send requests that carry it. A
 * token works for a limited time and gives way to that of a later opening, so the tests open the
 * safe again where they need to. Open and Auth also serve the other trade tests.
 */
using Google.Protobuf;
using Oxnyl.Server;
using Oxnyl.Tests.Bags;
using Q7GameMessage;
using Xunit;
using static Q7GameMessage.MsgId;

namespace Oxnyl.Tests.Trade;

public sealed class SafeTests : TradeRules
{
    const string Password = "kelp and coral";

    [Fact]
    public void Gold_goes_in_out_and_to_another_safe_and_no_impossible_amount_does()
    {
        string token = Open(Ann), his = Open(Bob);
        Done(Ann, CbWarehouseOperation, Move(token, BankOp.Deposit, 5000));
        Done(Ann, CbWarehouseOperation, Move(token, BankOp.Withdraw, 1000));
        Done(Ann, CbWarehouseTransfer, Transfer(token, Bob.Guid, 1500));
        // A negative amount would turn a deposit into a withdrawal, and the ends of the range
        // could overflow a sum. The highest long is refused as NotEnough only for a withdrawal,
        // where the balance is the limit.
        foreach (long amount in (ReadOnlySpan<long>)[0, -1, long.MinValue, long.MaxValue])
        {
            Refused(GameError.WrongAmount, Ann, CbWarehouseOperation, Move(token, BankOp.Deposit, amount));
            Refused(amount > 0 ? SafeError.NotEnough : GameError.WrongAmount, Ann, CbWarehouseOperation, Move(token, BankOp.Withdraw, amount));
            Refused(GameError.WrongAmount, Ann, CbWarehouseTransfer, Transfer(token, Bob.Guid, amount));
        }
        Refused(GameError.WrongAmount, Ann, CbWarehouseOperation, Move(token, BankOp.None, 1));
        // Ann has 20,000 - 5000 + 1000 = 16,000 left in her purse, so this is one too many.
        Refused(GameError.NotEnoughGold, Ann, CbWarehouseOperation, Move(token, BankOp.Deposit, 16_001));
        // Her safe holds 5000 - 1000 - 1500 = 2500, again one less than asked for.
        Refused(SafeError.NotEnough, Ann, CbWarehouseTransfer, Transfer(token, Bob.Guid, 2501));
        Refused(SafeError.NotToSelf, Ann, CbWarehouseTransfer, Transfer(token, Ann.Guid, 1));
        Refused(GameError.NoSuchRole, Ann, CbWarehouseTransfer, Transfer(token, 7, 1));

        Assert.Equal(((-4000, 0), 2500, 1500), (Gains(), Info(Ann, token).GoldBank, Info(Bob, his).GoldBank));
        var records = Get<CB_WarehouseTransferRecordResp>(Bob, CbWarehouseTransferRecord, new CB_WarehouseTransferRecordReq { Token = his, Count = 9 }).Records;
        // Bob did nothing himself, yet his records show the gift with Ann as the other side and 1
        // for gold that came in.
        Assert.Equal([(Ann.Guid, 1500, 1)], records.Select(record => (record.TargetId, record.Amount, record.InOrOut)));
    }

    [Fact]
    public void Nothing_is_done_or_told_without_the_token_of_the_last_opening()
    {
        // The second opening of Ann's safe makes the first token worthless.
        string first = Open(Ann), his = Open(Bob), token = Auth(Ann, Password).Token;
        // With gold in the safe, the small withdrawal and transfer in AssertLocked could succeed,
        // so their refusal must come from the token.
        Done(Ann, CbWarehouseOperation, Move(token, BankOp.Deposit, 5000));
        Assert.All(["", first, his], wrong => AssertLocked(Ann, wrong));

        Pass(TimeSpan.FromMinutes(10));
        AssertLocked(Ann, token);
        token = Auth(Ann, Password).Token;
        // The refused attempt also closes the safe, and the token given one line above no longer
        // works.
        Assert.Equal(SafeError.Locked.Ret(), Auth(Ann, "").Ret);
        AssertLocked(Ann, token);
        token = Auth(Ann, Password).Token;
        // A new login of the same player must not go on with a token from the old one.
        using var again = new Owner(Server, "ann");
        AssertLocked(again, token);
        Assert.DoesNotContain(Logged, line => line.Contains(Password) || line.Contains(token));
    }

    [Fact]
    public void A_password_is_changed_with_the_old_one_and_guessing_bars_the_safe()
    {
        Assert.Equal(SafeError.NoPassword.Ret(), Auth(Ann, Password).Ret);
        Refused(SafeError.UnfitPassword, Ann, CbWarehouseModifyPassword, Change("", "", "short"));
        string token = Open(Ann);
        Refused(SafeError.WrongPassword, Ann, CbWarehouseModifyPassword, Change(token, "guess", "another"));
        Done(Ann, CbWarehouseModifyPassword, Change(token, Password, "another"));
        // Whole answers are compared, not just Ret, so a token sent along with a refusal would
        // fail the test.
        for (int i = 0; i < 4; i++)
            Assert.Equal(new() { Ret = SafeError.WrongPassword.Ret() }, Auth(Ann, Password));
        // Once the safe is barred, even the right password is refused until five minutes have
        // passed.
        Assert.All([Password, "another"], password => Assert.Equal(new() { Ret = SafeError.TooManyTries.Ret() }, Auth(Ann, password)));
        Pass(TimeSpan.FromMinutes(5));
        Assert.Equal(0, Auth(Ann, "another").Ret);
    }

    [Fact]
    public void Opening_again_and_again_does_not_keep_the_server_hashing()
    {
        Open(Ann);
        // Open has already opened the safe once, so twelve openings succeed in all before the rest
        // are refused. A minute later it works again.
        Assert.Equal(11, Enumerable.Range(0, 30).Count(_ => Auth(Ann).Ret == 0));
        Pass(TimeSpan.FromMinutes(1));
        Assert.Equal(0, Auth(Ann).Ret);
    }

    /// <summary>Chooses the first password, and answers with the token.</summary>
    internal static string Open(Owner owner)
    {
        Done(owner, CbWarehouseModifyPassword, Change("", "", Password));
        return Auth(owner, Password).Token;
    }

    internal static CB_WarehouseAuthResp Auth(Owner owner, string password = Password) =>
        Get<CB_WarehouseAuthResp>(owner, CbWarehouseAuth, new CB_WarehouseAuthReq { Passwd = password });

    static CB_WarehouseFetchInfoResp Info(Owner owner, string token) =>
        Get<CB_WarehouseFetchInfoResp>(owner, CbWarehouseFetchInfo, new CB_WarehouseFetchInfoReq { Token = token });

    static CB_WarehouseModifyPasswordReq Change(string token, string old, string chosen) => new() { Token = token, OldPasswd = old, NewPasswd = chosen };

    static CB_WarehouseOperationReq Move(string token, BankOp op, long amount) => new() { Token = token, Op = op, Amount = amount };

    static CB_WarehouseTransferReq Transfer(string token, long to, long amount) => new() { Token = token, TargetId = to, Amount = amount };

    /// <summary>
    /// Tries every kind of request that takes a token. The old password sent here is the right one,
    /// so that the token is the only thing that can be wrong.
    /// </summary>
    void AssertLocked(Owner owner, string token)
    {
        Assert.Equal(new() { Ret = SafeError.Locked.Ret() }, Info(owner, token));
        foreach (var (id, request) in (ReadOnlySpan<(MsgId, IMessage)>)[
            (CbWarehouseOperation, Move(token, BankOp.Withdraw, 1)), (CbWarehouseTransfer, Transfer(token, Bob.Guid, 1)),
            (CbWarehouseModifyPassword, Change(token, Password, "another")), (CbWarehouseTransferRecord, new CB_WarehouseTransferRecordReq { Token = token, Count = 1 })])
            Refused(SafeError.Locked, owner, id, request);
    }
}
