/*
 * Checks how many particles are alive as time passes, for a single burst and for an endless
 * fountain, and that a running fountain needs no new memory.
 */
using System.Numerics;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Drawing;

public sealed class ParticleTests : IDisposable
{
    readonly World _world = new();

    public void Dispose() => _world.Dispose();

    [Fact]
    public void A_burst_appears_with_the_next_frame_and_dies_out()
    {
        var particles = new SceneObject("burst").AddComponent<Particles>();
        particles.Burst = 20;
        particles.Lifetime = new Vector2(0.3f, 0.5f);
        particles.Play();
        Assert.Equal(0, particles.Count);
        _world.Run(0.05f);
        Assert.Equal(20, particles.Count);
        // After 0.25 seconds the shortest life of 0.3 is not over; after 0.55 the longest of 0.5
        // is.
        _world.Run(0.2f);
        Assert.Equal(20, particles.Count);
        _world.Run(0.3f);
        Assert.Equal(0, particles.Count);
    }

    [Fact]
    public void A_running_fountain_keeps_its_number_and_allocates_nothing()
    {
        new SceneObject("camera").AddComponent<Camera>();
        var particles = new SceneObject("bubbles").AddComponent<Particles>();
        particles.Rate = 50;
        particles.Loops = true;
        particles.BeginsFull = true;
        particles.Lifetime = Vector2.One;
        particles.Play();
        _world.Run(0.05f);
        // Fifty a second, each living one second, make about fifty at a time, and `BeginsFull` has
        // them there from the start.
        Assert.InRange(particles.Count, 40, 52);
        // Lets buffers grow to their final size before the allocations are measured.
        _world.Run(2);
        long before = GC.GetAllocatedBytesForCurrentThread();
        _world.Run(2);
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
        Assert.InRange(particles.Count, 47, 52);
        particles.Stop();
        _world.Run(1.1f);
        Assert.Equal(0, particles.Count);
    }
}
