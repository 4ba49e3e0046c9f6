/*
 * Carries the player's welfare actions to the servers and the answers back to the scripts. Every
 * request goes out through BaseCall under its own id, and RegisterWelfareMsg ties the reply with
 * that id to a handler that raises an event. Several handlers pass the result code on for the
 * scripts to judge, while those for the lucky dip and the koi records check it first and raise
 * nothing on a refusal. RegisterWelfareMsg must have run before the first reply comes in.
 */
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>Sign-in, rewards, lucky dips and bindings. Nothing is kept here, and what is personal is never logged.</summary>
public partial class Avatar
{
    public void GetWelfareData() => BaseCall(MsgId.CbGetWelfareData, Gate.BuildMsg<CB_GetWelfareDataReq>());

    /// <summary>
    /// The event for the reply names the type and the items but not the index, so a caller that
    /// needs to know which reward was taken must remember it.
    /// </summary>
    public void GetWelfareReward(ZqWelfareType type, int index) =>
        BaseCall<CB_GetWelfareRewardReq>(MsgId.CbGetWelfareReward, m => (m.Type, m.Index) = (type, index));

    /// <summary>Signs in for a day that was missed.</summary>
    public void AdditionalSignIn() => BaseCall(MsgId.CbAdditionalSignIn, Gate.BuildMsg<CB_AdditionalSignInReq>());

    public void WelfareSignIn() => BaseCall(MsgId.CbWelfareSignIn, Gate.BuildMsg<CB_WelfareSignInReq>());

    /// <summary>Redeems a gift code.</summary>
    public void GetCdkeyReward(string key) => BaseCall<CB_WelfareCdKeyReq>(MsgId.CbWelfareCdKey, m => m.CdKey = key);

    /// <summary>
    /// The outcome comes back as a bare result code in WelfareBindingMobile, without the number, so
    /// a script that wants to show it must keep it.
    /// </summary>
    public void OnBindingMobile(string mobile, string code) =>
        BaseCall<CB_WelfareBindMobilePhoneReq>(MsgId.CbWelfareBindMobilePhone, m => (m.MobilePhone, m.SmsCode) = (mobile, code));

    /// <summary>The player has shared the game.</summary>
    public void OnShareComplete() => BaseCall(MsgId.CbWelfareSocialShare, Gate.BuildMsg<CB_WelfareSocialShareReq>());

    public void OnFetchDailyLuckyDipInfo() => BaseCall(MsgId.CbWelfareFetchDailyLuckyDipInfo, Gate.BuildMsg<CB_WelfareFetchDailyLuckyDipInfoReq>());

    /// <summary>
    /// The request carries no choice; the prize is the Index of the reply, which
    /// HandleDailyLuckyDip raises.
    /// </summary>
    public void OnDailyLuckyDip() => BaseCall(MsgId.CbWelfareDailyLuckyDip, Gate.BuildMsg<CB_WelfareDailyLuckyDipReq>());

    /// <summary>Asks who has been lucky.</summary>
    public void OnFetchKoiRecords(int start, int count) => BaseCall<CB_FetchKoiRecordsReq>(MsgId.CbFetchKoiRecords, m => (m.Start, m.Count) = (start, count));

    /// <summary>
    /// All five arguments are strings matched by position, so a swap would compile and send, for
    /// example, the identity number as the name. Keep both tuples in step when a field is added.
    /// </summary>
    public void OnRealIdentityAuth(string name, string identity, string phone, string code, string nick) =>
        BaseCall<CB_RealIdentityAuthenticateReq>(MsgId.CbRealIdentityAuthenticate,
            m => (m.Name, m.IdentityCard, m.Phone, m.SmsCode, m.NickName) = (name, identity, phone, code, nick));

    /// <summary>Binds an account of another platform to the player.</summary>
    /// <param name="type">1 for the code of the device's own login, 2 for that of its app store.</param>
    public void BindOpenAccount(int type, string code, string param) =>
        BaseCall<CB_BindOpenAccountReq>(MsgId.CbBindOpenAccount, m => (m.Type, m.Code, m.Param) = (type, code, param));

    /// <summary>Names the player who has brought this one to the game.</summary>
    public void OnBindIntroducer(long uid) => BaseCall<CB_BindIntroducerReq>(MsgId.CbBindIntroducer, m => m.IntroducerUid = uid);

    /// <summary>
    /// Each request above has its reply registered here under the request's own id. Reply types
    /// begin with BC_ or CB_, so the ending Resp, not the prefix, marks the type to register.
    /// </summary>
    void RegisterWelfareMsg()
    {
        On<BC_WelfareSignInResp>(MsgId.CbWelfareSignIn, HandleWelfareSignIn);
        On<BC_GetWelfareDataResp>(MsgId.CbGetWelfareData, HandleGetWelfareData);
        On<BC_GetWelfareRewardResp>(MsgId.CbGetWelfareReward, HandleGetWelfareReward);
        On<BC_AdditionalSignInResp>(MsgId.CbAdditionalSignIn, HandleAdditionalSignIn);
        On<BC_WelfareCdKeyResp>(MsgId.CbWelfareCdKey, HandleWelfareCdKey);
        On<CB_BindOpenAccountResp>(MsgId.CbBindOpenAccount, HandleBindOpenAccount);
        On<CB_WelfareBindMobilePhoneResp>(MsgId.CbWelfareBindMobilePhone, HandleBindMobilePhone);
        On<CB_RealIdentityAuthenticateResp>(MsgId.CbRealIdentityAuthenticate, HandleRealIdentityAuthenticate);
        On<CB_WelfareSocialShareResp>(MsgId.CbWelfareSocialShare, HandleWelfareSocialShare);
        On<CB_FetchKoiRecordsResp>(MsgId.CbFetchKoiRecords, HandleFetchKoiRecords);
        On<CB_WelfareDailyLuckyDipResp>(MsgId.CbWelfareDailyLuckyDip, HandleDailyLuckyDip);
        On<CB_WelfareFetchDailyLuckyDipInfoResp>(MsgId.CbWelfareFetchDailyLuckyDipInfo, HandleFetchDailyLuckyDipInfo);
        On<CB_BindIntroducerResp>(MsgId.CbBindIntroducer, HandleBindIntroducer);
    }

    /// <summary>
    /// The brackets hand the data over as a collection with this one element, where other handlers
    /// list their arguments bare.
    /// </summary>
    void HandleGetWelfareData(BC_GetWelfareDataResp m) => Raise(EntityEventType.GetWelfareData, [m.WelfareData]);

    void HandleGetWelfareReward(BC_GetWelfareRewardResp m) => Raise(EntityEventType.GetWelfareReward, m.Type, m.Items);

    /// <summary>
    /// A late sign-in and an ordinary one both bring SignInData but raise different events, so a
    /// listener that shows the calendar data needs both.
    /// </summary>
    void HandleAdditionalSignIn(BC_AdditionalSignInResp m) => Raise(EntityEventType.AdditionalSignIn, [m.SignInData]);

    void HandleWelfareSignIn(BC_WelfareSignInResp m) => Raise(EntityEventType.WelfareSignIn, [m.SignInData]);

    /// <summary>
    /// The code is raised unjudged, so listeners are called after a refusal as well as a success
    /// and have to look at it themselves.
    /// </summary>
    void HandleWelfareCdKey(BC_WelfareCdKeyResp m) => Raise(EntityEventType.WelfareCdKeyReward, m.Ret);

    void HandleBindMobilePhone(CB_WelfareBindMobilePhoneResp m) => Raise(EntityEventType.WelfareBindingMobile, m.Ret);

    /// <summary>
    /// The event has no arguments; listeners learn only that the reply has come.
    /// </summary>
    void HandleWelfareSocialShare(CB_WelfareSocialShareResp m) => Raise(EntityEventType.WelfareSocialShare);

    void HandleFetchDailyLuckyDipInfo(CB_WelfareFetchDailyLuckyDipInfoResp m) => Raise(EntityEventType.FetchDailyLuckyDipInfo, m.Items);

    /// <summary>The event has no place for a refusal, which would read as the first prize.</summary>
    void HandleDailyLuckyDip(CB_WelfareDailyLuckyDipResp m)
    {
        // A refused dip ends here, so anything that waits for DailyLuckyDip hears nothing in that
        // case.
        if (Dbg.Succeeded(m.Ret))
            Raise(EntityEventType.DailyLuckyDip, m.Index);
    }

    /// <summary>A refusal would read as an empty page.</summary>
    void HandleFetchKoiRecords(CB_FetchKoiRecordsResp m)
    {
        // Start goes along with the records so that a listener can tell where in the whole list
        // the page belongs.
        if (Dbg.Succeeded(m.Ret))
            Raise(EntityEventType.FetchKoiRecords, m.Start, m.Records);
    }

    /// <summary>
    /// Raised after a refusal too; Ret comes first, and the two flags have to be read in the light
    /// of it.
    /// </summary>
    void HandleRealIdentityAuthenticate(CB_RealIdentityAuthenticateResp m) => Raise(EntityEventType.RealIdentityAuth, m.Ret, m.Authenticated, m.PhoneBinded);

    void HandleBindOpenAccount(CB_BindOpenAccountResp m) => Raise(EntityEventType.BindOpenAccount, m.Ret);

    void HandleBindIntroducer(CB_BindIntroducerResp m) => Raise(EntityEventType.BindIntroducer, m.Ret);
}
