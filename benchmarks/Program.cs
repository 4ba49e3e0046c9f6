using BenchmarkDotNet.Configs;
using BenchmarkDotNet.Jobs;
using BenchmarkDotNet.Running;
using BenchmarkDotNet.Toolchains.InProcess.NoEmit;
using Oxnyl.Benchmarks;

switch (args)
{
    case ["start"]:
        StartUp.Run();
        return;
    case ["lobby"]:
        Lobby.Run();
        return;
}
// For instance: dotnet run -c Release --project benchmarks -- --filter *Message*
var job = Job.ShortRun.WithToolchain(InProcessNoEmitToolchain.Instance);
BenchmarkSwitcher.FromAssembly(typeof(Program).Assembly).Run(args, DefaultConfig.Instance.AddJob(job));
