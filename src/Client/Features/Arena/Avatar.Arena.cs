/*
 * Sends the player's arena requests and turns the server's messages into stored records and
 * events. The request methods return nothing and change nothing locally: results come later as
 * messages, which RegisterArenaMsg has bound to the handlers below. It must therefore run before
 * the first message arrives. Handlers that both store and announce store first, so that listeners
 * to the event already read the new values.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>The player in the arena: his matches, the skills that he wins in one, his runes and his tasks.</summary>
public partial class Avatar
{
    /// <summary>
    /// While this is null, the handlers for runes, tasks, totals and sales drop their message
    /// without an event.
    /// </summary>
    PersonalArenaInfo? m_ArenaData;
    ArenaShowInfo? m_ArenaShowData;

    /// <summary>Only the player's own avatar has one.</summary>
    public PersonalArenaInfo? ArenaData { get => m_ArenaData; set => m_ArenaData = value; }

    /// <summary>Another player has one once he has entered the world; a monster never.</summary>
    public ArenaShowInfo? ArenaShowData { get => m_ArenaShowData; set => m_ArenaShowData = value; }

    /// <summary>Of the match that he is in. The event of a new state tells only its seconds.</summary>
    public ZqChaosArenaState ArenaState { get; private set; }

    /// <summary>
    /// The answer comes under the same message id and ends in HandleChaosArenaMatchResult;
    /// cancelling works likewise with its own id.
    /// </summary>
    public void OnArenaMatch() => BaseCall(MsgId.CbChaosArenaMatch, Gate.BuildMsg<CB_MatchChaosArenaReq>());

    public void OnCancelArenaMatch() => BaseCall(MsgId.CbChaosArenaCancelMatch, Gate.BuildMsg<CB_CancelMatchChaosArenaReq>());

    public void OnEnterArenaPrepareRoom(bool enter) => BaseCall<CB_EnterChaosArenaPrepareRoomReq>(MsgId.CbChaosArenaEnterPrepareRoom, m => m.Enter = enter);

    public void OnArenaSwapSkill(int skillId, int btnType) =>
        CellCall<CC_ArenaSwapSkillReq>(MsgId.CcArenaSwapSkillReq, m => (m.SkillId, m.BtnType) = (skillId, btnType));

    public void OnArenaGiveUpSkillChoice() => CellCall(MsgId.CcGiveUpArenaSkill, Gate.BuildMsg<CC_GiveUpArenaSkillReq>());

    /// <summary>
    /// The record comes in two parts: runes, bag and tasks through the cell call, points and fight
    /// totals through the base call. Each answer fills its own part of m_ArenaData, so neither
    /// overwrites the other, whichever comes first.
    /// </summary>
    public void OnGetPersonalArenaData()
    {
        CellCall(MsgId.CcGetCpersonalArenaInfo, Gate.BuildMsg<CC_GetCPersonalArenaInfoReq>());
        BaseCall(MsgId.CbGetBpersonalArenaInfo, Gate.BuildMsg<CB_GetBPersonalArenaInfoReq>());
    }

    /// <summary>
    /// The equipped runes change here only when the server sends them, through
    /// HandleActiveRunesSync or the full record.
    /// </summary>
    public void OnEquipArenaRune(int slotId, int runeId) =>
        CellCall<CC_EquipArenaRuneReq>(MsgId.CcEquipArenaRuneReq, m => (m.RuneSlotId, m.RuneId) = (slotId, runeId));

    public void OnSellArenaRune(int runeId, bool sellAll) =>
        CellCall<CC_SellArenaRuneReq>(MsgId.CcSellArenaRune, m => (m.RuneId, m.SellAll) = (runeId, sellAll));

    public void OnGetArenaDailyTaskAward(int taskSlotId) => CellCall<CC_GetArenaTaskAwardReq>(MsgId.CcGetArenaTaskAward, m => m.TaskSlotId = taskSlotId);

    /// <summary>
    /// AvatarType must be set before this runs, since it decides here whether the records are made.
    /// Run it once per avatar: the two += below would otherwise add their handlers again.
    /// </summary>
    void RegisterArenaMsg()
    {
        if (AvatarType == ZqAvatarType.Self)
            (m_ArenaData, m_ArenaShowData) = (new(), new());
        // An existing record is kept and only its level replaced, so its title survives. An avatar
        // without one gets it here, with the first player info.
        FillingPlayerInfo += info => (m_ArenaShowData ??= new()).ArenaLevel = info.ArenaLv;
        // Empties the records in place instead of replacing them, so references held elsewhere
        // stay valid. The shown level goes back to 1.
        Resetting += () =>
        {
            m_ArenaData?.Reset();
            m_ArenaShowData?.Reset();
        };
        On<CC_SyncArenaSkillChoice>(MsgId.CcArenaSkillChoiceSync, HandleArenaSkillChoiceSync);
        On<BC_MatchChaosArenaResp>(MsgId.CbChaosArenaMatch, HandleChaosArenaMatchResult);
        On<BC_CancelMatchChaosArenaResp>(MsgId.CbChaosArenaCancelMatch, HandleChaosArenaCancelMatchResult);
        On<BC_StartChaosArenaNotice>(MsgId.CbChaosArenaStartNotice, HandleChaosArenaStartNotice);
        On<BC_ChaosArenaStateSync>(MsgId.CbChaosArenaStateSync, HandleChaosArenaStateSync);
        On<CC_ArenaFinishSync>(MsgId.CcArenaFinishSync, HandleArenaFinishSync);
        On<CC_GetCPersonalArenaInfoResp>(MsgId.CcGetCpersonalArenaInfo, HandleCPersonalArenaData);
        On<BC_GetBPersonalArenaInfoResp>(MsgId.CbGetBpersonalArenaInfo, HandleBPersonalArenaData);
        On<CC_EquipedArenaRuneSync>(MsgId.CcEquipedArenaRuneSync, HandleActiveRunesSync);
        On<CC_ArenaRuneItemsSync>(MsgId.CcArenaRuneItemsSync, HandleArenaRuneItemsSync);
        On<CC_ArenaDailyTaskSync>(MsgId.CcArenaDailyTaskSync, HandleArenaDailyTaskSync);
        On<CC_SellArenaRuneResp>(MsgId.CcSellArenaRune, HandleSellArenaRuneResp);
        On<CC_ArenaFightingDataSync>(MsgId.CcArenaFightingDataSync, HandleArenaFightingDataSync);
        On<CC_ArenaLvSync>(MsgId.CcArenaLvSync, HandleArenaLvSync);
    }

    void HandleArenaSkillChoiceSync(CC_SyncArenaSkillChoice push)
    {
        if (m_BasisSkill?.ArenaSkillChoices is not { } choices)
            return;
        // The same list is emptied and refilled, so whoever holds it sees the new choices.
        choices.Clear();
        // Choices without skills are left out, which shifts the later ones: from [1, 2], [], [3]
        // the list gets two entries, with [3] at index 1. ToList copies the ids, so the entries do
        // not depend on the message.
        choices.AddRange(push.SkillChoices.Where(choice => choice.SkillIds.Count > 0).Select(choice => choice.SkillIds.ToList()));
        Raise(EntityEventType.ArenaSkillChoiceChange);
    }

    void HandleChaosArenaMatchResult(BC_MatchChaosArenaResp reply)
    {
        // A refusal raises no event here, so this event always means that the request was
        // accepted.
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.BhvArenaMatchResult, reply.Ret);
    }

    void HandleChaosArenaCancelMatchResult(BC_CancelMatchChaosArenaResp reply)
    {
        if (Dbg.Succeeded(reply.Ret))
            Raise(EntityEventType.BhvArenaMatchCancelResult, reply.Ret);
    }

    void HandleChaosArenaStartNotice(BC_StartChaosArenaNotice push) => Raise(EntityEventType.BhvArenaMatchSuccess, push.LastSeconds);

    void HandleChaosArenaStateSync(BC_ChaosArenaStateSync push)
    {
        // Must be set before the event, because listeners are handed only the seconds and read the
        // state from the property. The cast is unchecked: a number without a named value is stored
        // as it is.
        ArenaState = (ZqChaosArenaState)push.State;
        Raise(EntityEventType.BhvArenaMatchState, push.LastSeconds);
    }

    void HandleArenaFinishSync(CC_ArenaFinishSync push) => Raise(EntityEventType.ArenaSettle, push);

    void HandleCPersonalArenaData(CC_GetCPersonalArenaInfoResp reply)
    {
        if (m_ArenaData is not { } data)
            return;
        // All three parts are replaced before the one event, so a listener never sees new runes
        // beside an old bag.
        data.SetActiveRunes(reply.ActiveRunes, reply.RuneEntrys);
        data.SetRuneBag(reply.RuneItems);
        data.SetTasks(reply.DailyTasks);
        Raise(EntityEventType.CPersonalArenaData);
    }

    /// <summary>
    /// Writes only points and totals, and raises no event.
    /// </summary>
    void HandleBPersonalArenaData(BC_GetBPersonalArenaInfoResp reply)
    {
        if (m_ArenaData is not { } data)
            return;
        (data.HonourPoint, data.TotalFightCount, data.TotalKillCount) = (reply.HonourPoint, reply.TotalFightCount, reply.TotalKillCount);
        (data.AvgKillCount, data.MostKillCount) = (reply.AvgKillCount, reply.MostKillCount);
        (data.TotalTop3Count, data.TotalWinCount) = (reply.TotalTop3Count, reply.TotalWinCount);
    }

    void HandleActiveRunesSync(CC_EquipedArenaRuneSync push)
    {
        if (m_ArenaData == null)
            return;
        m_ArenaData.SetActiveRunes(push.ActiveRunes, push.RuneEntrys);
        // The event carries the message itself, while the one for the daily tasks carries nothing
        // and leaves listeners to read ArenaData.
        Raise(EntityEventType.ActiveRunesSync, push);
    }

    void HandleArenaRuneItemsSync(CC_ArenaRuneItemsSync push)
    {
        if (m_ArenaData == null)
            return;
        m_ArenaData.SetRuneBag(push.RuneItems);
        Raise(EntityEventType.ArenaRuneItemsSync, push);
    }

    void HandleArenaDailyTaskSync(CC_ArenaDailyTaskSync push)
    {
        if (m_ArenaData == null)
            return;
        m_ArenaData.SetTasks(push.DailyTasks);
        Raise(EntityEventType.ArenaDailyTaskSync);
    }

    /// <summary>A refused sale leaves the rune where it is; the event tells of it all the same.</summary>
    void HandleSellArenaRuneResp(CC_SellArenaRuneResp reply)
    {
        bool isSold = Dbg.Succeeded(reply.Ret);
        // A rune that is not in the bag counts as 0, and the reply is then dropped without an
        // event. This also protects the decrement below, which would fail on a missing key or go
        // below zero.
        if (m_ArenaData?.RuneBag is not { } bag || bag.GetValueOrDefault(reply.RuneId) < 1)
            return;
        // The order of the conditions matters: a refused sale never reaches the decrement, and a
        // full sale removes the entry without it. For a single sale, 3 becomes 2 and stays, while
        // 1 becomes 0 and is removed, so no empty entry is left.
        if (isSold && (reply.SellAll || --bag[reply.RuneId] == 0))
            bag.Remove(reply.RuneId);
        Raise(EntityEventType.SellArenaRuneResp, reply);
    }

    /// <summary>The level has a message of its own, and nothing shows the way to the next.</summary>
    void HandleArenaFightingDataSync(CC_ArenaFightingDataSync push) { }

    /// <summary>
    /// The assignment is evaluated before Raise is called and yields the new level, so the record
    /// is up to date when listeners receive that number.
    /// </summary>
    void HandleArenaLvSync(CC_ArenaLvSync push) => Raise(EntityEventType.BhvArenaFighingDataChange, (m_ArenaShowData ??= new()).ArenaLevel = push.ArenaLevel);
}
