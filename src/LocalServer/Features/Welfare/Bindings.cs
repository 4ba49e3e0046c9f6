/*
 * Answers four requests to bind something to a role: a phone, an identity, an outside account and
 * an introducer. The methods behind them return null when the binding is made and an error when it
 * is refused, and that result becomes the reply's code. What is bound is kept in the role's Bound,
 * which Describe and the introducer shown in the role's own data also read. The phone is paid for
 * through Welfare.Pay, while identity and introducer set their mark first and then go through
 * Reward.
 */
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// Phone, identity, other accounts and the introducer. This server sends no messages and knows no registers: it checks the form of what it is told,
/// and keeps only that it was.
/// </summary>
public sealed class Bindings : WelfareKind
{
    public Bindings(GameWorld world)
        : base(world)
    {
        Base.On<CB_WelfareBindMobilePhoneReq>(MsgId.CbWelfareBindMobilePhone, (call, request) =>
            call.Reply(new CB_WelfareBindMobilePhoneResp { Ret = BindPhone(call.Role, request.MobilePhone, request.SmsCode).Ret() }));
        // Initializers run from top to bottom, so Authenticate has already done its work when the
        // two flags are read. They show the state after this request, including a phone that was
        // bound along the way.
        Base.On<CB_RealIdentityAuthenticateReq>(MsgId.CbRealIdentityAuthenticate, (call, request) => call.Reply(new CB_RealIdentityAuthenticateResp
        {
            Ret = Authenticate(call.Role, request).Ret(),
            Authenticated = call.Role.Of<Bound>().HasIdentity,
            PhoneBinded = call.Role.Of<Bound>().HasPhone,
        }));
        Base.On<CB_BindOpenAccountReq>(MsgId.CbBindOpenAccount,
            (call, request) => call.Reply(new CB_BindOpenAccountResp { Ret = BindAccount(call.Role, request).Ret() }));
        Base.On<CB_BindIntroducerReq>(MsgId.CbBindIntroducer,
            (call, request) => call.Reply(new CB_BindIntroducerResp { Ret = BindIntroducer(call.Role, request.IntroducerUid).Ret() }));
        Rooms.DescribingSelf += (role, info) => info.UidIntro = role.Of<Bound>().Introducer?.Account.UserId ?? 0;
    }

    protected override void Describe(Role role, PbWelfareData data)
    {
        data.BindMobilePhoneData = new() { Binded = role.Of<Bound>().HasPhone };
        data.RealIdentityAuthData = new() { Authenticated = role.Of<Bound>().HasIdentity };
    }

    /// <summary>
    /// Both bounds are inclusive, and digits of other scripts do not count.
    /// </summary>
    static bool IsDigits(string text, int least, int most) => text.Length >= least && text.Length <= most && text.All(char.IsAsciiDigit);

    /// <summary>
    /// Spaces and leading plus signs are dropped before the digits are counted: "+12 345 678"
    /// becomes "12345678", whose 8 digits lie within 6 to 15. The code is looked at only once the
    /// phone has passed.
    /// </summary>
    static GoalError? CheckPhone(string phone, string code) =>
        !IsDigits(phone.Replace(" ", "").TrimStart('+'), 6, 15) ? GoalError.WrongPhone : !IsDigits(code, 4, 8) ? GoalError.WrongCode : null;

    /// <summary>
    /// Add returns false for a type that is already in the set, so one call both tests and records.
    /// A role can bind type 1 and type 2 once each; the code itself must only not be blank and is
    /// not kept.
    /// </summary>
    static GoalError? BindAccount(Role role, CB_BindOpenAccountReq request) =>
        request.Type is not (1 or 2) || string.IsNullOrWhiteSpace(request.Code) ? GoalError.WrongCode
        : role.Of<Bound>().Accounts.Add(request.Type) ? null
        : GoalError.AlreadyBound;

    Enum? BindPhone(Role role, string phone, string code)
    {
        var bound = role.Of<Bound>();
        // Pay is reached only when the check before it gives null. The mark is handed over as a
        // callback instead of being set here, and a refusal by Pay becomes the result.
        return (bound.HasPhone ? GoalError.AlreadyBound : CheckPhone(phone, code))
            ?? Welfare.Pay(role, ZqWelfareType.BindMobilePhone, Tables.Reward(Tables.Value(GoalConstant.PhoneReward)), () => bound.HasPhone = true);
    }

    /// <summary>A phone number that comes along is bound too.</summary>
    Enum? Authenticate(Role role, CB_RealIdentityAuthenticateReq request)
    {
        var bound = role.Of<Bound>();
        if (bound.HasIdentity)
            return GoalError.AlreadyBound;
        // The name is measured without its outer spaces, but the card is taken as typed, so a
        // space within or around it is refused.
        if (request.Name.Trim().Length < 2 || request.IdentityCard.Length is < 6 or > 24 || !request.IdentityCard.All(char.IsAsciiLetterOrDigit))
            return GoalError.WrongIdentity;
        // This stands before the identity is marked, so a refused phone leaves the identity open
        // for another try. A role whose phone is bound already skips the step and does not get
        // AlreadyBound for it.
        if (request.Phone != "" && !bound.HasPhone && BindPhone(role, request.Phone, request.SmsCode) is { } refusal)
            return refusal;
        bound.HasIdentity = true;
        Reward(role, "Your identity is confirmed", GoalConstant.IdentityReward);
        return null;
    }

    Enum? BindIntroducer(Role role, long userId)
    {
        var bound = role.Of<Bound>();
        if (bound.Introducer != null)
            return GoalError.AlreadyBound;
        if (Roles.FindUser(userId) is not { } introducer)
            return GameError.NoSuchRole;
        // Walks up from the introducer through those who introduced him, and refuses when the
        // role's own account turns up. If B introduced A, then B naming A meets A, then B, and
        // stops. Naming oneself fails at the first step. As this keeps circles from forming, the
        // walk comes to an end.
        for (var earlier = introducer; earlier != null; earlier = earlier.Of<Bound>().Introducer)
        {
            if (earlier.Account == role.Account)
                return GoalError.WrongIntroducer;
        }
        bound.Introducer = introducer;
        Reward(role, "Welcome, friend of a friend", GoalConstant.IntroducerReward);
        return null;
    }

    /// <summary>
    /// Returns nothing that a caller could refuse with, so callers set their mark before they come
    /// here.
    /// </summary>
    void Reward(Role role, string title, GoalConstant reward)
    {
        var goods = Tables.Reward(Tables.Value(reward));
        World.Feature<MailFeature>().GiveOrSend(role, title, goods);
        BagFeature.ShowGains(role, goods);
    }

    /// <summary>
    /// Kept per role. Accounts holds the types that were bound, not their codes.
    /// </summary>
    sealed class Bound
    {
        public bool HasPhone, HasIdentity;
        public Role? Introducer;

        public HashSet<int> Accounts { get; } = [];
    }
}
