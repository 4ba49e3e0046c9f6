/*
 * Checks the searches by sphere, box and ray against shapes whose sizes allow the answer to be
 * worked out by hand. Body sets up a capsule 4 high with a radius of 1, its middle at the given
 * point. The searches fill _found and return how many they put there. The buffer has two places on
 * purpose, so that a search can find more than it has room for.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Physics;

public sealed class PhysicsTests : IDisposable
{
    /// <summary>
    /// All 32 bits of -1 are set, so no layer is masked out.
    /// </summary>
    const int Everything = -1;

    readonly World _world = new();
    readonly Collider[] _found = new Collider[2];

    public void Dispose() => _world.Dispose();

    [Theory]
    [InlineData(1.4f, 0, 0.5f, true)]
    [InlineData(1.6f, 0, 0.5f, false)]
    [InlineData(0, 2.4f, 0.5f, true)]
    [InlineData(0.9f, 2.4f, 0.5f, false)]
    public void A_ball_finds_a_body_where_it_is_round(float x, float y, float radius, bool isFound)
    {
        Body(Vector3.Zero);
        // To the side the reach is 1 + 0.5, so 1.4 hits and 1.6 misses; upwards it is 2 + 0.5. The
        // point (0.9, 2.4) is about 1.66 from the centre of the upper cap at (0, 1), more than
        // 1.5, so a search that took the body for a box would fail here.
        Assert.Equal(isFound ? 1 : 0, _world.Physics.FindInSphere(new Vector3(x, y, 0), radius, Everything, _found));
    }

    [Fact]
    public void Searches_heed_layers_switched_off_objects_and_the_size_of_the_buffer()
    {
        var bodies = new[] { Body(Vector3.Zero), Body(Vector3.UnitX), Body(Vector3.UnitZ), Body(Vector3.UnitY) };
        bodies[0].Object.Layer = 3;
        // The mask leaves out layer 3 only. Three bodies remain, but two fill the buffer, in the
        // order of their making.
        Assert.Equal(2, _world.Physics.FindInSphere(Vector3.Zero, 3, ~(1 << 3), _found));
        Assert.Equal([bodies[1], bodies[2]], _found);
        bodies[1].Object.IsActive = false;
        _world.Physics.FindInSphere(Vector3.Zero, 3, ~(1 << 3), _found);
        Assert.Equal([bodies[2], bodies[3]], _found);
    }

    [Theory]
    [InlineData(0, 1.6f, 0)]
    [InlineData(45, 1.6f, 1)]
    [InlineData(45, 2.5f, 0)]
    public void A_turned_box_reaches_with_its_corner(float yaw, float distance, int count)
    {
        Body(new Vector3(0, 0, 0)).Radius = 0.3f;
        var rotation = Angles.ToRotation(new Vector3(0, yaw, 0));
        // Vector3.One holds half sizes. Unturned, the box reaches 1 + 0.3 = 1.3 towards the body,
        // short of 1.6. Turned by 45 degrees, its corner reaches 1.41 + 0.3 = 1.71.
        Assert.Equal(count, _world.Physics.FindInBox(new Vector3(distance, 0, 0), Vector3.One, rotation, Everything, _found));
        var box = new SceneObject("box").AddComponent<BoxShape>();
        box.Size = new Vector3(0.6f, 1, 0.6f);
        // The capsule is still there, so a hit now counts 2. The new shape is 0.6 wide and reaches
        // 0.3 to the side, just like the capsule.
        Assert.Equal(count * 2, _world.Physics.FindInBox(new Vector3(distance, 0, 0), Vector3.One, rotation, Everything, _found));
    }

    [Fact]
    public void A_ray_meets_the_nearest_thing_and_one_without_end_meets_nothing()
    {
        var ground = new SceneObject("ground").AddComponent<BoxShape>();
        ground.Size = new Vector3(10, 2, 10);
        var down = new Ray(new Vector3(1, 50, 1), -Vector3.UnitY);
        Assert.True(_world.Physics.Cast(down, 100, Everything, out var hit));
        // Size is the full size, so ground 2 high around the origin has its top at 1.
        Assert.Equal(1, hit.Point.Y, 0.01f);
        Body(new Vector3(1, 5, 1));
        _world.Physics.Cast(down, 100, Everything, out hit);
        // The capsule's top is at 5 + 2 = 7, above the ground. It is 43 below the start of the
        // ray, too far for the length of 20 tried next.
        Assert.Equal(7, hit.Point.Y, 0.01f);
        Assert.False(_world.Physics.Cast(down, 20, Everything, out _));
        Assert.False(_world.Physics.Cast(down, float.PositiveInfinity, Everything, out _));
        Assert.False(_world.Physics.Cast(new Ray(new Vector3(0, float.MaxValue, 0), -Vector3.UnitY), 10, Everything, out _));
    }

    static Capsule Body(Vector3 at)
    {
        var body = new SceneObject("body").AddComponent<Capsule>();
        body.Transform.Position = at;
        (body.Height, body.Radius) = (4, 1);
        return body;
    }
}
