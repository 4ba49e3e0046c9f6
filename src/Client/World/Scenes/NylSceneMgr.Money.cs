using System.Globalization;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Texts in views that show what the player owns.</summary>
public partial class NylSceneMgr
{
    readonly List<NylMoneyData> BattleMoneyTitle = [];

    /// <summary>Keeps the text up to date for as long as it exists.</summary>
    /// <param name="moneyType">A <see cref="ZqCurrencyType"/>.</param>
    [ForOthers]
    public void OnAddMoneyTitle(Text text, int moneyType)
    {
        BattleMoneyTitle.Add(new NylMoneyData(text, (ZqCurrencyType)moneyType));
        ShowMoney();
    }

    public void OnUpMoneyTitle()
    {
        ShowMoney();
        NylEventTrigger.Diepatch(EventTriggerType.MyMoneyChange);
    }

    static long AmountOf(ZqCurrencyType type) => type switch
    {
        ZqCurrencyType.GambleGold => Gate.Instance.PlayerAvatar?.GambleGold ?? 0,
        ZqCurrencyType.GambleGem => Gate.Instance.PlayerAvatar?.GambleGem ?? 0,
        ZqCurrencyType.GambleEnvelope => Gate.Instance.PlayerAvatar?.GambleEnvelope ?? 0,
        _ => 0,
    };

    void ShowMoney()
    {
        BattleMoneyTitle.RemoveAll(title => !title.MoneyTitle.Exists());
        // Exact, however much it is: a float would show a rich player's gold as 1.2E+08.
        decimal ratio = (decimal)NylLuaUtils.GetCurrencyRatio();
        foreach (var (text, type) in BattleMoneyTitle)
            text.Content = (AmountOf(type) / ratio).ToString("0.##", CultureInfo.InvariantCulture);
    }
}

public readonly record struct NylMoneyData(Text MoneyTitle, ZqCurrencyType MoneyType);
