/*
 * Checks the life of pooled effects: how they are loaded, hidden, used again, timed and returned.
 * Most tests take an effect with the Load helper, give it back with Push under the same id, and
 * look at whether the next Load yields the same object. The tests of sorting order and of late
 * parts build their own scene objects instead and call the controllers directly. The client has to
 * reach the login before the pool is fetched, which the constructor sees to.
 */
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class EffectPoolTests : IDisposable
{
    const int Coin = 8005016, Burst = 8003016;

    readonly ClientFixture _game = new();
    readonly NylEffectPool _pool;

    public EffectPoolTests()
    {
        _game.RunToLogin();
        _pool = NylSingle.GetSingle<NylPoolMgr>()!.LoadPoolMgr<NylEffectPool>();
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void An_effect_is_shown_when_it_leaves_the_pool_and_hidden_when_it_returns()
    {
        var coin = Load<Transform>(Coin);
        var visuals = coin.Object.GetComponentsBelow<Visual>();
        Assert.Equal((null, Vector3.Zero), (coin.Parent, coin.Position));
        Assert.All(visuals, visual => Assert.True(visual.IsActive));
        coin.Position = Vector3.One;

        _pool.Push(Coin, coin);
        // Pushing the same effect twice must keep it once. Otherwise both of the loads below would
        // hand out this coin, and two users would share it.
        _pool.Push(Coin, coin);
        Assert.All(visuals, visual => Assert.False(visual.IsActive));
        // In the pool the visuals are switched off while the object itself stays active, and it is
        // moved to 1500 on each axis.
        Assert.True(coin.Object.IsActiveInHierarchy);
        Assert.Equal(new Vector3(1500), coin.Position);

        Assert.Same(coin, Load<Transform>(Coin));
        Assert.NotSame(coin, Load<Transform>(Coin));
        Assert.All(visuals, visual => Assert.True(visual.IsActive));
    }

    [Fact]
    public void What_was_kept_under_another_component_or_was_destroyed_is_made_anew()
    {
        var first = Load<Transform>(Coin);
        _pool.Push(Coin, first);
        var second = Load<NylEffectPoolController>(Coin);
        // The effect was kept as a Transform, so a request for another component type makes a new
        // object and does not take it.
        Assert.NotSame(first.Object, second.Object);
        _pool.Push(Coin, second);
        // The object is destroyed while the pool still holds it, so the next load has to notice
        // this and make a living one.
        second.Object.DestroyNow();
        Assert.True(Load<NylEffectPoolController>(Coin).Exists());
    }

    [Fact]
    public void A_burst_comes_back_by_itself_and_its_time_begins_with_each_use()
    {
        var burst = Load<Transform>(Burst);
        _game.Run(1);
        _pool.Push(Burst, burst);
        Assert.Same(burst, Load<Transform>(Burst));
        // By now two seconds have passed since the first load but one since the second. The burst
        // comes back within 1.5 seconds of its use, so a clock still counting from the first load
        // would have returned it already.
        _game.Run(1);
        Assert.Null(burst.Parent);
        _game.Run(0.5f);
        Assert.Equal("PoolRoot", burst.Parent?.Object.Name);
    }

    [Fact]
    public void An_order_that_was_changed_for_one_use_is_forgotten_in_the_pool()
    {
        var root = new SceneObject("effect") { Tag = ZqTags.EffectL0 };
        var visual = new SceneObject("part", root.Transform).AddComponent<Particles>();
        visual.SortingOrder = 3;
        var controller = root.AddComponent<NylEffectPoolController>();
        // This adds to the part's own order, 3 + 40 = 43, whereas ChangeEffectLayer below replaces
        // it with 7. Switching the effect off must bring back the 3 and not either of the changed
        // values.
        controller.ChangeEffectAddLayer(40);
        Assert.Equal(43, visual.SortingOrder);
        controller.ChangeEffectLayer(7);
        Assert.Equal(7, visual.SortingOrder);
        controller.SetActive(false);
        Assert.Equal(3, visual.SortingOrder);
    }

    [Fact]
    public void A_late_part_appears_after_its_time_unless_the_effect_has_ended()
    {
        var part = new SceneObject("late").AddComponent<DelayEx>();
        part.delayTime = 0.3f;
        part.OnInit(Coin);
        Assert.False(part.Object.IsActive);
        _game.Run(0.2f);
        // The effect ends after 0.2 of the 0.3 seconds. Although 0.5 have passed at the next
        // check, the part must stay hidden, and a new OnInit starts the full delay again.
        part.UnInit();
        _game.Run(0.3f);
        Assert.False(part.Object.IsActive);
        part.OnInit(Coin);
        _game.Run(0.4f);
        Assert.True(part.Object.IsActive);
    }

    [Fact]
    public void Shots_make_no_garbage()
    {
        const int Bullet = 8001016, Net = 8002016;
        Transform? shown = null;
        // One delegate is made beforehand and used for each load, since a lambda made inside the
        // loop could itself be garbage.
        Action<Transform?> show = made => shown = made;
        _pool.Push(Bullet, Load<Transform>(Bullet));
        _pool.Push(Net, Load<Transform>(Net));
        // These rounds let whatever is allocated just once happen before the measurement, which
        // counts bytes of the current thread alone.
        Shoot(10);
        long before = GC.GetAllocatedBytesForCurrentThread();
        Shoot(100);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);

        void Shoot(int times)
        {
            for (int i = 0; i < times; i++)
            {
                // Relies on the pooled object being handed over before Load returns, because the
                // next line pushes back whatever is in shown.
                _pool.Load(Bullet, show);
                _pool.Push(Bullet, shown);
                _pool.Load(Net, show);
                _pool.Push(Net, shown);
            }
        }
    }

    /// <summary>A row of the table without its template shows nothing, in the middle of a game.</summary>
    [Fact]
    public void Every_effect_of_the_table_can_be_shown()
    {
        // The guns are drawn with the fishing table.
        var rows = Config_Effect.Datas.Keys.ToArray().Where(id => Config_Effect.GetData(id)!.Path.StartsWith("Effect/Table/"));
        // The helper fails if the pool answers with null, so a missing template shows up here.
        Assert.All(rows, id => Load<Transform>(id));
    }

    T Load<T>(int id)
        where T : Component
    {
        T? loaded = null;
        // Kept apart from the result, so that an answer of null ends the wait and fails at the
        // assertion below, not by running out of time.
        bool isDone = false;
        _pool.Load<T>(id, made => (loaded, isDone) = (made, true));
        _game.RunUntil(() => isDone);
        Assert.NotNull(loaded);
        return loaded;
    }
}
