using Google.Protobuf.Collections;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Writes what the servers tell of seats and pools into the texts and bars that the table's scripts have handed over, and announces it.</summary>
public sealed partial class NylViewControl : NylSingleton<NylViewControl>
{
    /// <summary>The rooms by the pools that their bosses pay from.</summary>
    readonly Dictionary<int, Config_CopyType> BonusPool = [];

    /// <summary>By the players' ids.</summary>
    readonly Dictionary<long, BattleView> BattleMap = [];

    /// <summary>The servers tell of a seat as soon as it is taken, which is before it is shown.</summary>
    readonly Dictionary<long, Action> untold = [];

    (EventTriggerType, EventTriggerBackCall)[] Listeners =>
    [
        (EventTriggerType.InitBattleView, HandleBattleView),
        (EventTriggerType.InitLuckyBag, HandleInitLuckyBag),
        (EventTriggerType.InitEnvelopeView, HandleInitEnvelopeView),
        (EventTriggerType.CreateWorldPlayer, HandleCreateWorldPlayer),
        (EventTriggerType.NetDestructionAgent, HandleDestructionAgent),
    ];

    public override void OnInit()
    {
        OnBonusPoolInit();
        foreach (var (type, listener) in Listeners)
            NylEventTrigger.AddListener(type, listener);
    }

    public void OnUnInit()
    {
        (EnvelopeData, UnseenEnvelope) = (default, null);
        BattleMap.Clear();
        untold.Clear();
        foreach (var (type, listener) in Listeners)
            NylEventTrigger.RemoveEvent(type, listener);
    }

    public void OnBonusPoolInit()
    {
        if (BonusPool.Count > 0)
            return;
        foreach (var (_, room) in Config_CopyType.Datas)
        {
            if (room.BossBonusPoolId > 0)
                BonusPool[room.BossBonusPoolId] = room;
        }
    }

    /// <summary>What the pools hold, and what they have paid to a player.</summary>
    public void OnHandleBonus(long winGold, RepeatedField<BonusPoolDataItem> pools, long guid)
    {
        OnBonusPoolInit();
        for (int i = 0; i < pools.Count; i++)
        {
            var pool = pools[i];
            if (!BonusPool.TryGetValue(pool.PoolId, out var room))
                continue;
            NylEventTrigger.Diepatch(EventTriggerType.UpdateBonusPool, room.PoolBonusType, pool.PoolValue, pool.DivideSumToday, guid, room.UID);
            if (pool.DivideValue >= 1)
                NylEventTrigger.Diepatch(EventTriggerType.DivideBonusPool, guid, room.PoolBonusType, winGold, pool.DivideValue, pool.DivideValueAdditional, room.UID);
        }
    }

    /// <summary>The state of another player's seat.</summary>
    public void OnBattleUpdate(Avatar avatar, long gold, long gem, int multiple, int cannon, int gunId)
    {
        if (!BattleMap.TryGetValue(avatar.ID, out var seat))
        {
            if (NylFishingScene.IsCurrent)
                TellLater(avatar, gold, gem, multiple, cannon, gunId);
            return;
        }
        Money.Write(seat.TxtGold, Money.Shown(gold));
        Money.Write(seat.TxtGem, gem);
        Money.Write(seat.TxtBetNum, Money.Shown(cannon));
        seat.TxtMultiple.OrNone()?.Content = Said("{0}b", Money.Text(multiple));
        if (!NylFishingScene.IsCurrent)
            return;
        BattleMap[avatar.ID] = seat with { Multiple = multiple, GunId = gunId };
        if (multiple != seat.Multiple)
            NylEventTrigger.Diepatch(EventTriggerType.UpdateMultiple, avatar.ID, multiple);
        if (gunId != seat.GunId)
            NylEventTrigger.Diepatch(EventTriggerType.UpdateUseGun, avatar.ID, gunId);
    }

    /// <summary>Away from the table, the battle's view is told of a player who comes.</summary>
    public void OnInitBattleView(Avatar avatar)
    {
        if (!NylFishingScene.IsCurrent)
            NylUiMgr.Instance.CallLuaFunc(ViewIds.Battle, "OnAvatarEnter", avatar.ID, avatar.AvatarData.PlayerName, 1, avatar.Gold, avatar.Photo);
    }

    public void OnRemoveBattleView(long guid)
    {
        BattleMap.Remove(guid);
        untold.Remove(guid);
    }

    /// <summary>A fixed text, or what the dictionary has for it in the player's language.</summary>
    static string Said(string text, params ReadOnlySpan<object?> values) => string.Format(NylConfigProvider.Dict.Get(text), values);

    void TellLater(Avatar avatar, long gold, long gem, int multiple, int cannon, int gunId) =>
        untold[avatar.ID] = () => OnBattleUpdate(avatar, gold, gem, multiple, cannon, gunId);

    void HandleBattleView(object?[] args)
    {
        long guid = Convert.ToInt64(args[0]);
        BattleMap[guid] = new BattleView((Text?)args[1], (Text?)args[2], (Text?)args[3], (Text?)args[4], Convert.ToInt32(args[5]), Convert.ToInt32(args[6]));
        if (untold.Remove(guid, out var tell))
            tell();
    }

    void HandleCreateWorldPlayer(object?[] args)
    {
        if (args[0] is NylNetAgent { AvatarAgent: { } avatar })
            OnInitBattleView(avatar);
    }

    void HandleDestructionAgent(object?[] args) => OnRemoveBattleView(((NylUnit)args[0]!).NetId);

    readonly record struct BattleView(Text? TxtGold, Text? TxtMultiple, Text? TxtGem, Text? TxtBetNum, int Multiple, int GunId);
}
