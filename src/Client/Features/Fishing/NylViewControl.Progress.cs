using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What fills while the player plays: envelopes with the gold that he spends, his mission, and lucky bags with his time.</summary>
public sealed partial class NylViewControl
{
    const int MinutesAndSeconds = 1;

    EnvelopeView EnvelopeData;
    LuckyBagView LuckyBagData;

    /// <summary>What the servers have told before there was a view.</summary>
    (long Consumed, int MissionId, int Progress)? UnseenEnvelope;

    public void OnEnvelopeUpdate(long consumed, int missionId, int progress)
    {
        ref var view = ref EnvelopeData;
        if (view.ViewMgr is not { } views || !(views.GetViewSurvive(ViewIds.Envelope) || views.GetViewSurvive(NylFishingScene.JackpotView)))
        {
            UnseenEnvelope = (consumed, missionId, progress);
            return;
        }

        var (full, fill, missing) = EnvelopesAt(consumed);
        view.TxtConsumption.OrNone()?.Content = missing > 0 ? Said("还需能量：{0}", Money.Number(missing)) : Said("能量已满");
        // Between two missions there is none.
        var mission = Config_CouponObtainMission.GetData(missionId);
        view.TxtTaskDes.OrNone()?.Content =
            mission == null ? "" : mission.MissionDesc + Said("（{0}/{1}）", Money.Number(progress), Money.Number(mission.MissionGoal));
        NylEventTrigger.Diepatch(EventTriggerType.NetAttackConsume, consumed, full, progress, mission?.MissionGoal ?? 0);
        view.ImgProgress.OrNone()?.FillAmount = fill;
        if (full == view.CurProgress)
            return;
        view.CurProgress = full;
        NylEventTrigger.Diepatch(EventTriggerType.NetGoldConsume, consumed, full);
    }

    /// <summary>Counts down to the next bag, and comes here again when it is full.</summary>
    public void OnLuckyBagUpdate()
    {
        int full = 0;
        foreach (var (_, bag) in Config_LuckyBag.Datas)
        {
            if (LuckyBagData.ConsumeTime < bag.OnlineTime)
            {
                WaitFor(bag);
                break;
            }
            full++;
        }
        if (full == LuckyBagData.CurProgress)
            return;
        LuckyBagData.CurProgress = full;
        NylEventTrigger.Diepatch(EventTriggerType.NetGoldConsume, 0L, full);
    }

    /// <summary>How many envelopes are full, how full the next one is, and the gold that it lacks.</summary>
    static (int Full, float Fill, long Missing) EnvelopesAt(long consumed)
    {
        int full = 0, before = 0;
        foreach (var (_, envelope) in Config_ObtainEnvelope.Datas)
        {
            if (consumed < envelope.Consumption)
                return (full, (consumed - before) / (float)(envelope.Consumption - before), envelope.Consumption - consumed);
            (full, before) = (full + 1, envelope.Consumption);
        }
        return (full, 1, 0);
    }

    void WaitFor(Config_LuckyBag bag)
    {
        if (LuckyBagData.TxtConsumption.OrNone() is not { } countdown)
            return;
        int time = LuckyBagData.ConsumeTime, left = bag.OnlineTime - time;
        Step();
        countdown.UpdateAction = Step;
        countdown.OnStartCountdown(MinutesAndSeconds, left, OnLuckyBagUpdate);

        void Step()
        {
            LuckyBagData.ConsumeTime = Math.Min(++time, bag.OnlineTime);
            LuckyBagData.ImgProgress.OrNone()?.FillAmount = float.Lerp(bag.StartProgress, bag.ProgressOffset, LuckyBagData.ConsumeTime / (float)bag.OnlineTime);
        }
    }

    void HandleInitEnvelopeView(object?[] args)
    {
        EnvelopeData = new EnvelopeView
        {
            CurProgress = -1,
            ViewMgr = NylUiMgr.Instance,
            ImgProgress = (Image?)args[0],
            TxtConsumption = (Text?)args[1],
            TxtTaskDes = (Text?)args[2],
        };
        EnvelopeData.ImgProgress?.FillAmount = 0;
        if (UnseenEnvelope is { } told)
            OnEnvelopeUpdate(told.Consumed, told.MissionId, told.Progress);
        UnseenEnvelope = null;
    }

    void HandleInitLuckyBag(object?[] args)
    {
        (LuckyBagData.ImgProgress, LuckyBagData.TxtConsumption) = ((Image?)args[0], (NylCountdown?)args[1]);
        LuckyBagData.ConsumeTime = Convert.ToInt32(args[2]);
        OnLuckyBagUpdate();
    }

    struct EnvelopeView
    {
        /// <summary>The envelopes that were full at the last update.</summary>
        public int CurProgress;

        /// <summary>None while no view shows it.</summary>
        public NylUiMgr? ViewMgr;

        public Image? ImgProgress;
        public Text? TxtConsumption, TxtTaskDes;
    }

    struct LuckyBagView
    {
        /// <summary>The bags that were full at the last update, and the seconds played.</summary>
        public int CurProgress, ConsumeTime;

        public Image? ImgProgress;
        public NylCountdown? TxtConsumption;
    }
}
