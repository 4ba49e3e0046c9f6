/*
 * Listens to the world's deeds and to changes of belongings, turns each one that matters into one
 * or more scores, and keeps a sum per kind on the role. Everything passes through Add, which
 * stores the new sum before it raises Scored, so a listener that asks for the Total finds the
 * score already counted. Other features may call Add themselves for what no deed stands for.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <param name="Id">The row that it is about, if any.</param>
public readonly record struct Score(GoalKind Kind, long Amount = 1, int Id = 0);

/// <summary>Turns what roles do into the scores that tasks, achievements, activities and ranks go by.</summary>
public sealed class Tally : Feature
{
    public Tally(GameWorld world)
        : base(world)
    {
        World.Done += Count;
        Belongings.Changed += (role, change) =>
        {
            // Only a gain scores; envelopes that are spent leave the sum as it was.
            if (change.Count > 0 && Belongings.CurrencyOf(change.ItemId) == ZqCurrencyType.GambleEnvelope)
                Add(role, new(GoalKind.Envelopes, change.Count));
        };
    }

    public event Action<Role, Score>? Scored;

    /// <summary>Of the role's whole life.</summary>
    public static long Total(Role role, GoalKind kind) => kind == GoalKind.Levels ? role.Level : role.Of<Totals>().GetValueOrDefault(kind);

    public void Add(Role role, Score score)
    {
        // The entry written for Levels is not read back, since Total answers with the role's own
        // level for that kind.
        role.Of<Totals>()[score.Kind] = Total(role, score.Kind) + score.Amount;
        Scored?.Invoke(role, score);
    }

    void Count(Role role, Deed deed)
    {
        switch (deed.Kind)
        {
            case DeedKind.Shot:
                Add(role, new(GoalKind.Shots));
                Add(role, new(GoalKind.GoldSpent, deed.Amount));
                break;
            case DeedKind.Catch:
                Add(role, new(GoalKind.Catches, 1, deed.Id));
                Add(role, new(GoalKind.GoldWon, deed.Amount));
                // A fish without a row gives null here and counts as a plain catch.
                if (Tables.Row<Config_MonsterBasis>(deed.Id)?.FishType == MonsterType.Boss)
                    Add(role, new(GoalKind.BossCatches, 1, deed.Id));
                break;
            case DeedKind.LevelUp: Add(role, new(GoalKind.Levels)); break;
            case DeedKind.UseItem: Add(role, new(GoalKind.ItemsUsed, deed.Amount, deed.Id)); break;
            case DeedKind.Buy: Add(role, new(GoalKind.Purchases, 1, deed.Id)); break;
            case DeedKind.Kill: Add(role, new(GoalKind.Kills, 1, deed.Id)); break;
            case DeedKind.Finish: Add(role, new(GoalKind.Adventures, 1, deed.Id)); break;
        }
    }

    sealed class Totals : Dictionary<GoalKind, long>;
}
