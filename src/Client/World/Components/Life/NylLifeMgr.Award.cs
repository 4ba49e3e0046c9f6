using Oxnyl.Engine;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>The plate above a rich fish, which tells what it pays at the player's bet.</summary>
public partial class NylLifeMgr
{
    /// <summary>The kind of room when nothing says which it is.</summary>
    const int DefaultCopy = 5001028;

    /// <summary>A fish with this buff keeps its worth to itself.</summary>
    const int SecretBuff = 20004026;

    readonly Map<int, MonsterMul> monsterMap = new();
    readonly EventTriggerBackCall onUpdateMultiple;
    NylNpcName? npcName;

    /// <summary>What the fish pays in this room, as multiples of the bet.</summary>
    public MonsterMul CurMonsterMul => Own.MonsterBasisData is not { } row ? default
        : monsterMap.TryGetValue(row.UID, out var multiples) ? multiples
        : new(row.MinMultiple, row.MaxMultiple);

    /// <summary>A plate goes back by itself when its unit leaves, and may serve another one by now.</summary>
    NylNpcName? Plate => npcName?.Own == Own ? npcName : null;

    public void GetMonsterMulConfig()
    {
        int copy = Convert.ToInt32(NylDataMgr.Instance.GetLuaData(DataID.BattleCopy) ?? DefaultCopy);
        monsterMap.Clear();
        foreach (var (_, row) in Config_MonsterCopyMultiple.Datas)
        {
            if (row.CopyID == copy && !monsterMap.ContainsKey(row.MonsteID))
                monsterMap.Add(row.MonsteID, new(row.MinMultiple, row.MaxMultiple));
        }
    }

    public string GetShowAwardByMultiple(int multiple)
    {
        if (Own.MonsterBasisData == null)
            return "";
        var (least, most) = CurMonsterMul;
        return least == most ? Amount(most) : $"{Amount(least)}~{Amount(most)}";

        string Amount(long times) => Money.Text(multiple * times);
    }

    /// <param name="args">A player's guid, and his new bet.</param>
    public void OnUpdateMultiple(object?[] args)
    {
        if (Plate is { } plate && args is [{ } guid, { } multiple, ..] && Convert.ToInt64(guid) == Gate.Instance.PlayerAvatar?.Guid)
            plate.UpdateShowText(GetShowAwardByMultiple(Convert.ToInt32(multiple)));
    }

    void ShowAward()
    {
        if (Plate != null || NylGameCommon.GetConstantConfValue(ZqConstantType.FishingShowAwardMinMul) > CurMonsterMul.MinMultiple
            || Own.GetCustomComponent<NylBuffMgr>()?.GetBuffIsActive(SecretBuff) != false)
        {
            return;
        }
        NylSingle.GetSingle<NylNamePool>()!.Load(plate =>
        {
            npcName = plate;
            plate.ShowAsWorth(true);
            plate.Init(Own, GetShowAwardByMultiple(NylGameCore.Instance!.NormelConsume), "");
            // Only fish with a plate listen: an event reaches so many listeners and no more, and a full room has more fish.
            NylEventTrigger.AddListener(EventTriggerType.UpdateMultiple, onUpdateMultiple);
        });
    }

    void HideAward()
    {
        if (npcName == null)
            return;
        NylSingle.GetSingle<NylNamePool>()!.Push(Plate);
        npcName = null;
        NylEventTrigger.RemoveEvent(EventTriggerType.UpdateMultiple, onUpdateMultiple);
    }

    public readonly record struct MonsterMul(int MinMultiple, int MaxMultiple);
}
