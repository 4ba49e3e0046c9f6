using Oxnyl.Engine;

namespace Oxnyl.Tests;

static class Frames
{
    /// <summary>Lets time pass in frames of one length.</summary>
    public static void Run(this World world, float seconds, float frame = 0.05f)
    {
        for (int i = 0; i < MathF.Round(seconds / frame); i++)
            world.RunFrame(frame);
    }
}
