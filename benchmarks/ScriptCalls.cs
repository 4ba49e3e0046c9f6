using BenchmarkDotNet.Attributes;
using Oxnyl.Engine;

namespace Oxnyl.Benchmarks;

/// <summary>A call from a script to native code and one back, each measured over a thousand in a loop.</summary>
[MemoryDiagnoser]
public class ScriptCalls
{
    const int CALLS = 1000;

    ScriptHost _scripts = null!;
    Dictionary<string, Action> _loops = null!;
    Func<int, int> _answer = null!;
    Action<string> _hear = null!;

    [GlobalSetup]
    public void SetUp()
    {
        _scripts = new ScriptHost();
        _scripts.Classes.Add(typeof(Probe));
        _scripts.Run("""
            local probe = CS.Probe()
            local vector = CS.Vector3(1, 2, 3)
            function answer(x) return x + 1 end
            function hear(text) end
            function call() for i = 1, 1000 do probe:Add(i) end end
            function choose() for i = 1, 1000 do probe:Choose(i) end end
            function get() for i = 1, 1000 do local _ = probe.Size end end
            function set() for i = 1, 1000 do probe.Size = i end end
            function object() for i = 1, 1000 do local _ = probe.Self end end
            function value() for i = 1, 1000 do probe.Place = vector end end
            """, "bench");
        _loops = new[] { "call", "choose", "get", "set", "object", "value" }.ToDictionary(name => name, name => _scripts.Get<Action>(name)!);
        _answer = _scripts.Get<Func<int, int>>("answer")!;
        _hear = _scripts.Get<Action<string>>("hear")!;
    }

    [GlobalCleanup]
    public void CleanUp() => _scripts.Dispose();

    [Benchmark(OperationsPerInvoke = CALLS)]
    [Arguments("call")]
    [Arguments("choose")]
    [Arguments("get")]
    [Arguments("set")]
    [Arguments("object")]
    [Arguments("value")]
    public void FromScript(string what) => _loops[what]();

    [Benchmark]
    public int ToScript() => _answer(1);

    [Benchmark]
    public void TextToScript() => _hear("a line of text");

    public class Probe
    {
        public int Size { get; set; }

        public System.Numerics.Vector3 Place { get; set; }

        public Probe Self => this;

        public int Add(int x) => Size += x;

        public int Choose(int x) => x;

        public int Choose(string x) => x.Length;
    }
}
