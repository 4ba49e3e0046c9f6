/*
 * Checks the rules by which NylEventTrigger calls its listeners: duplicates, changes during a
 * dispatch, failures, limits and stopping. Listeners add to _calls, so a total tells who was
 * called and how often. The trigger and the log output are static, so the constructor prepares
 * both and Dispose clears the listeners and restores the output. Log lines are collected in
 * _lines, where failures and warnings are looked up.
 */
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class EventTriggerTests : IDisposable
{
    const EventTriggerType Event = EventTriggerType.BeAttack;
    /// <summary>
    /// Field initialisers run before the constructor body, so this still holds the output that the
    /// constructor replaces.
    /// </summary>
    readonly Action<LogLevel, string> _output = Log.Output;
    readonly List<(LogLevel Level, string Text)> _lines = [];
    int _calls;

    public EventTriggerTests()
    {
        NylEventTrigger.OnInit();
        Log.Output = (level, text) => _lines.Add((level, text));
    }

    public void Dispose()
    {
        NylEventTrigger.ClearEvent();
        Log.Output = _output;
    }

    [Fact]
    public void The_same_listener_counts_once()
    {
        NylEventTrigger.AddListener(Event, Count);
        // The number and the enum value name the same event. Each mention of Count makes a new
        // delegate, so listeners must be compared by target and method, not by reference.
        NylEventTrigger.AddListener((uint)Event, Count);
        NylEventTrigger.Diepatch(Event);
        Assert.Equal(1, _calls);
        NylEventTrigger.RemoveEvent(Event, Count);
        NylEventTrigger.Diepatch(Event);
        Assert.Equal(1, _calls);
    }

    [Fact]
    public void Listeners_are_called_from_a_copy_and_a_failing_one_stops_nobody()
    {
        NylEventTrigger.AddListener(Event, args =>
        {
            NylEventTrigger.RemoveEvent(Event, Count);
            NylEventTrigger.AddListener(Event, _ => _calls += 100);
            throw new InvalidOperationException((string?)args[0]);
        });
        NylEventTrigger.AddListener(Event, Count);
        NylEventTrigger.Diepatch(Event, "bad");
        // The first listener removes Count, adds another and then throws, yet this dispatch still
        // calls Count and not the newcomer. In the second dispatch Count is gone and the newcomer
        // adds 100, which makes 101.
        Assert.Equal(1, _calls);
        Assert.Contains("bad", Assert.Single(_lines).Text);
        NylEventTrigger.Diepatch(Event, "bad");
        Assert.Equal(101, _calls);
    }

    [Fact]
    public void At_most_128_listeners_hear_an_event()
    {
        for (int i = 0; i < 129; i++)
        {
            // Integer division gives 1 for the first 128 listeners and 1001 for the last, so a
            // total of 128 proves that it was the last one left out. The variable belongs to one
            // turn of the loop, which makes each lambda a listener of its own and not a duplicate.
            int amount = i / 128 * 1000 + 1;
            NylEventTrigger.AddListener(Event, _ => _calls += amount);
        }
        NylEventTrigger.Diepatch(Event);
        Assert.Equal(128, _calls);
    }

    [Fact]
    public void Events_nest_ten_deep_and_the_next_is_dropped_with_a_warning()
    {
        EventTriggerBackCall again = args =>
        {
            _calls++;
            NylEventTrigger.Diepatch(Event, args);
        };
        NylEventTrigger.AddListener(Event, again);
        // The listener dispatches its own event again until the eleventh level is dropped, so a
        // round adds ten calls. The second round shows that the levels are free again afterwards.
        for (int round = 1; round <= 2; round++)
        {
            NylEventTrigger.Diepatch(Event);
            Assert.Equal(10 * round, _calls);
        }
        Assert.Contains((LogLevel.Warning, "ZqEventTrigger事件分发系统错误Diepatch队列已满,需要检查:" + (int)Event), _lines);
    }

    [Fact]
    public void An_event_under_way_can_be_stopped_also_after_it_came_again_inside_itself()
    {
        bool inside = false;
        NylEventTrigger.AddListener(Event, _ =>
        {
            if (inside)
                return;
            inside = true;
            NylEventTrigger.Diepatch(Event);
            // The inner dispatch has finished and called Count once. Stopping the event now must
            // hit the outer dispatch, which would otherwise call Count a second time.
            NylEventTrigger.ClearTempEvent(Event);
        });
        NylEventTrigger.AddListener(Event, Count);
        NylEventTrigger.Diepatch(Event);
        Assert.Equal(1, _calls);
    }

    void Count(object?[] args) => _calls++;
}
