/*
 * Measures the cost of crossing between scripts and native code in both directions. SetUp
 * registers Probe, compiles one script loop for each kind of access and keeps delegates to them;
 * the benchmarks only invoke these. Calls into native code run 1000 times inside the script, so
 * the crossing into the loop itself hardly weighs, while calls into a script are measured singly.
 */
using System.Numerics;
using BenchmarkDotNet.Attributes;
using Oxnyl.Engine;

namespace Oxnyl.Benchmarks;

/// <summary>Calls from a script to native code, each measured over a thousand in a loop, and calls back.</summary>
[MemoryDiagnoser]
public class ScriptCalls
{
    const int Calls = 1000;

    ScriptHost _scripts = null!;
    Action _call = null!;
    Action _choose = null!;
    Action _get = null!;
    Action _set = null!;
    Action _getObject = null!;
    Action _setValue = null!;
    Func<int, int> _answer = null!;
    Action<string> _hear = null!;

    [GlobalSetup]
    public void SetUp()
    {
        _scripts = new ScriptHost();
        // Scripts reach the class as CS.Probe, so it is registered before the first Loop runs.
        _scripts.Classes.Add(typeof(Probe));
        _scripts.Run("function answer(x) return x + 1 end function hear(text) end", "bench");
        _call = Loop("probe:Add(i)");
        _choose = Loop("probe:Choose(i)");
        _get = Loop("local _ = probe.Size");
        _set = Loop("probe.Size = i");
        _getObject = Loop("local _ = probe.Self");
        _setValue = Loop("probe.Place = place");
        _answer = _scripts.Get<Func<int, int>>("answer")!;
        _hear = _scripts.Get<Action<string>>("hear")!;
    }

    [GlobalCleanup]
    public void CleanUp() => _scripts.Dispose();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void CallMethod() => _call();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void CallOverload() => _choose();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void ReadNumber() => _get();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void WriteNumber() => _set();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void ReadObject() => _getObject();

    [Benchmark(OperationsPerInvoke = Calls)]
    public void WriteVector() => _setValue();

    [Benchmark]
    public int CallScript() => _answer(1);

    [Benchmark]
    public void CallScriptWithText() => _hear("a line of text");

    /// <summary>
    /// For "probe:Add(i)" the script's loop calls Add with 1 to 1000. Each use overwrites the
    /// global function loop, so the delegate is fetched at once and holds on to its own version,
    /// with its own probe and place.
    /// </summary>
    Action Loop(string step)
    {
        _scripts.Run($"local probe, place = CS.Probe(), CS.Vector3(1, 2, 3) function loop() for i = 1, {Calls} do {step} end end", "bench");
        return _scripts.Get<Action>("loop")!;
    }

    public class Probe
    {
        public int Size { get; set; }

        public Vector3 Place { get; set; }

        public Probe Self => this;

        public int Add(int x) => Size += x;

        /// <summary>
        /// Shares its name with the one taking a string, so the host has to choose; the loop passes
        /// a number, which fits this one.
        /// </summary>
        public int Choose(int x) => x;

        public int Choose(string x) => x.Length;
    }
}
