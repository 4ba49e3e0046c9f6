/*
 * Picks a hand-written measurement by the first argument, and otherwise passes all arguments to
 * BenchmarkDotNet, which runs the attributed classes inside this process.
 */
using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.NoEmit;
using Oxnyl.Benchmarks;

switch (args)
{
    case ["bag"]:
        FullBag.Run();
        return;
    case ["chat"]:
        ChatFlood.Run();
        return;
    case ["start"]:
        StartUp.Run();
        return;
    case ["rows"]:
        TableLoading.Run();
        return;
    // TableLoading.Run starts this program again with these two arguments, so their form must
    // match there.
    case ["rows", var file]:
        TableLoading.Load(file);
        return;
    case ["fight"]:
        FightFrame.Run();
        return;
    case ["fish"]:
        FishFrame.Run();
        return;
    // Only a single further word "window" opens a window; anything else runs without one.
    case ["table", .. var how]:
        Table.Run(inWindow: how is ["window"]);
        return;
    case ["guide"]:
        Lobby.Run(inWindow: false, isGuided: true);
        return;
    case ["lobby", .. var where]:
        Lobby.Run(inWindow: where is ["window"]);
        return;
}
// For instance: build/benchmarks/Benchmarks --filter *Message*
var job = Job.ShortRun.WithToolchain(InProcessNoEmitToolchain.Instance);
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args, DefaultConfig.Instance.AddJob(job));
