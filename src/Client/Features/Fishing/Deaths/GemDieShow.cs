using System.Collections;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A death in which a gem grows step by step with the amount on it, and then pays out at the gun.</summary>
public abstract class GemDieShow(float top, float bottom) : FishDieShow(top, bottom)
{
    decimal curNum;

    [Setting]
    public Transform gem { get; set; } = null!;

    /// <summary>Shows the whole award in the end.</summary>
    [Setting]
    public Transform settleObj { get; set; } = null!;

    [Setting]
    public Text txtaward { get; set; } = null!;

    [Setting]
    public Text txtBet { get; set; } = null!;

    public override bool IsLong => true;

    protected void Reset(params ReadOnlySpan<Transform?> parts)
    {
        Switch(false, parts);
        Switch(false, gem, settleObj);
        gem.LocalScale = Vector3.One;
        txtaward.Content = "";
        SetTxtBet(0);
    }

    /// <summary>The gem swells and settles, and its amount rises.</summary>
    protected Wait Step(float swollen, float settled, decimal amount, float seconds)
    {
        DoScale(gem, swollen, settled, 0.2f);
        SetTxtBet(amount);
        return Wait.Seconds(seconds);
    }

    protected void Leave(Vector3 goal)
    {
        GoToGun(goal);
        gem.ScaleTo(1, 1);
        SetTxtBet(0);
    }

    protected IEnumerator Settle(decimal award)
    {
        Switch(true, settleObj);
        Count(txtaward, 0, award, 1);
        yield return Wait.Seconds(3);
    }

    void SetTxtBet(decimal bet)
    {
        bet = decimal.Floor(bet);
        if (bet > 0)
            Count(txtBet, curNum, bet, 1);
        else
        {
            StopCounting();
            txtBet.Content = "";
        }
        curNum = bet;
    }
}
