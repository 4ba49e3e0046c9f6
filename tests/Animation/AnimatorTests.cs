/*
 * Plays a small animation set on one object and checks the state, position and scale that come
 * out. The constructor parses Recipe into the animator of a fresh world, and each test drives it
 * with Play, triggers, switches or the script call and lets time pass with World.Run.
 */
using System.Numerics;
using System.Text;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Animation;

public sealed class AnimatorTests : IDisposable
{
    /// <summary>
    /// Times are in seconds at speed 1. The move track adds to the object's own place, so at 0.5 a
    /// local y of 1 becomes 3; the scale track of Dead falls from 1 to 0.
    /// </summary>
    const string Recipe = """
        state Swim 1 loops tag Moves
        track . move 0:0,0,0 0.5:0,2,0 1:0,0,0
        state Hit 0.4 then Swim
        state Dead 1 tag Die
        track . scale 0:1 1:0
        when Struck go Hit
        when Dying go Dead blend 0.2
        when Dying no go Swim
        """;

    readonly World _world = new();
    readonly Animator _animator;

    public AnimatorTests()
    {
        _animator = new SceneObject("fish").AddComponent<Animator>();
        _animator.Transform.LocalPosition = new Vector3(1, 1, 1);
        _animator.Set = new AnimationSet("fish", Encoding.UTF8.GetBytes(Recipe));
    }

    public void Dispose() => _world.Dispose();

    [Fact]
    public void The_first_state_plays_by_itself_and_moves_the_object_about_its_own_place()
    {
        _world.Run(0.5f);
        Assert.True(_animator.CurrentState is { Name: "Swim", Tag: "Moves", NormalizedTime: > 0.49f and < 0.51f });
        Assert.Equal(3, _animator.Transform.LocalPosition.Y, 0.001f);
        _world.Run(2.5f);
        Assert.Equal(1, _animator.Transform.LocalPosition.Y, 0.001f);
        // At speed 1 another half second would lift y to 3 again, so staying at 1 proves the stop.
        _animator.Speed = 0;
        _world.Run(0.5f);
        Assert.Equal(1, _animator.Transform.LocalPosition.Y, 0.001f);
    }

    [Fact]
    public void A_state_is_played_by_name_or_hash_from_any_part_and_what_is_missing_changes_nothing()
    {
        _animator.Play("Dead", 0, 0.5f);
        Assert.Equal(0.5f, _animator.Transform.LocalScale.X, 0.001f);
        // An unknown state, a missing layer and an unknown trigger leave Dead playing. So does the
        // rule for Dying no, as Dying has not been set here.
        _animator.Play("Fly");
        _animator.Play("Swim", 3);
        _animator.SetTrigger("Wave");
        _world.Run(0.1f);
        Assert.Equal("Dead", _animator.CurrentState.Name);
        _animator.Play(Animator.ToHash("Swim"), 0, 0);
        Assert.Equal((Animator.ToHash("Swim"), Vector3.One), (_animator.CurrentState.Hash, _animator.Transform.LocalScale));
        var empty = new SceneObject("stone").AddComponent<Animator>();
        empty.Play("Swim");
        Assert.Equal(default, empty.CurrentState);
    }

    [Fact]
    public void Triggers_act_once_and_switches_blend_into_their_state_and_back()
    {
        _world.Run(0.1f);
        _animator.SetTrigger("Struck");
        _world.Run(0.1f);
        Assert.Equal("Hit", _animator.CurrentState.Name);
        // Hit has 0.3 seconds left and then goes to Swim; a trigger that was not used up would
        // start Hit again.
        _world.Run(0.5f);
        Assert.Equal("Swim", _animator.CurrentState.Name);
        _animator.SetBool("Dying", true);
        // Halfway through the blend of 0.2 the old state is still the current one and Dead is the
        // next.
        _world.Run(0.1f);
        Assert.Equal(("Swim", "Dead", true), (_animator.CurrentState.Name, _animator.NextState.Name, _animator.IsInTransition));
        _world.Run(0.2f);
        Assert.Equal(("Dead", false), (_animator.CurrentState.Name, _animator.IsInTransition));
        _animator.SetBool("Dying", false);
        _world.Run(0.05f);
        Assert.Equal("Swim", _animator.CurrentState.Name);
    }

    /// <summary>
    /// At speed 2 a round of Dead takes 0.5 seconds and one of Hit 0.2. Three rounds of Dead are
    /// halfway through the last at 1.25 and hold their end at 1.75; three of Hit last 0.6, so Swim
    /// has followed by 0.7. With 0 the state repeats without end, with -1 it plays once and holds.
    /// </summary>
    [Theory]
    [InlineData("Dead", -1, 1.25f, "Dead", 0)]
    [InlineData("Dead", 0, 5.25f, "Dead", 0.5f)]
    [InlineData("Dead", 3, 1.25f, "Dead", 0.5f)]
    [InlineData("Dead", 3, 1.75f, "Dead", 0)]
    [InlineData("Hit", 0, 2, "Hit", 1)]
    [InlineData("Hit", 3, 0.5f, "Hit", 1)]
    [InlineData("Hit", 3, 0.7f, "Swim", 1)]
    public void Scripts_play_a_state_so_many_times_at_their_own_speed(string name, int times, float seconds, string then, float scale)
    {
        Oxnyl.Client.ZqLuaExtensions.SetOsvaraPlay(_animator.Transform, name, times, 2);
        _world.Run(seconds);
        Assert.Equal(then, _animator.CurrentState.Name);
        Assert.Equal(scale, _animator.Transform.LocalScale.X, 0.001f);
    }
}
