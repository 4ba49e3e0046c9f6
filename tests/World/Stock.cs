using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;
using static Oxnyl.Tests.GameWorld.Stage;

namespace Oxnyl.Tests.GameWorld;

/// <summary>What the game holds at one moment.</summary>
sealed record Stock(int Objects, int Timers, int Listeners, int UnitListeners, long Bytes)
{
    public static List<SceneObject> AllObjects() =>
    [
        .. World.Current.Scenes.All.Append(World.Current.Scenes.Lasting).Distinct().SelectMany(scene => scene.Roots)
            .SelectMany(root => root.GetComponentsBelow<Transform>()).Select(found => found.Object),
    ];

    public static Stock Take()
    {
        int listeners = 0;
        foreach (var (_, set) in Private<Map<uint, HashSet<EventTriggerBackCall>>>(typeof(NylEventTrigger), "call"))
            listeners += set.Count;
        // Idle plates and rising amounts stay for the whole run, as many as ever showed at once.
        int objects = AllObjects().Count(obj => obj.GetComponentAbove<NylFollowTarget>() == null && obj.Name != "DamageText");
        return new(objects, Count(Private<object>(Game.TimerMgr, "map")), listeners, Count(Private<object>(typeof(NylUnitTools), "backCall")),
            GC.GetTotalMemory(forceFullCollection: true));

        static int Count(object map) => (int)map.GetType().GetProperty("Count")!.GetValue(map)!;
    }

    public void AssertSame(Stock later)
    {
        Assert.Equal(this with { Timers = 0, Bytes = 0 }, later with { Timers = 0, Bytes = 0 });
        // One that was set at the start may have run out.
        Assert.InRange(later.Timers, 0, Timers);
        // Each idle component still knows the destroyed unit that it served last: a megabyte or so in all.
        Assert.InRange(later.Bytes - Bytes, long.MinValue, 3 << 20);
    }
}
