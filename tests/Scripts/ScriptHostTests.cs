/*
 * Tests the host that runs Lua code against C# types, with the small classes further down as the
 * native side. The constructor registers those classes and catches the log in a list; a test then
 * runs a chunk and reads Lua globals back with Get, as values, delegates or an interface. Evaluate
 * is the short way for a single expression. Host and world are new for each test, but the static
 * members of Fish are shared, so a test that alters its collections has to put their content back.
 */
using System.Runtime.CompilerServices;
using System.Text;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Scripts;

public sealed class ScriptHostTests : IDisposable
{
    readonly World _world = new();
    readonly ScriptHost _scripts = new();
    readonly List<string> _log = [];
    readonly Action<LogLevel, string> _output = Log.Output;

    public ScriptHostTests()
    {
        Log.Output = (_, line) => _log.Add(line);
        // Scripts also use CS.SceneObject, CS.Vector2 and CS.Color, which are not listed here, so
        // the host has to know them by itself. Row.Inner is reached through Row.
        _scripts.Classes.Add(typeof(Fish), typeof(Row), typeof(Kind), typeof(Hooks));
        _scripts.Classes.AddExtensions(typeof(FishTricks));
    }

    public void Dispose()
    {
        _scripts.Dispose();
        _world.Dispose();
        Log.Output = _output;
    }

    /// <summary>
    /// Read as object, Lua integers arrive as long and floats as double, hence 3L and 5.0.
    /// 9007199254740993 has no exact double, and 5000000000 is too large for int, so it picks the
    /// long form of Take. Out and ref values follow the return value: Split(17, 5) gives true, 3,
    /// 2, and Double(21) gives true, 42.
    /// </summary>
    [Theory]
    [InlineData("CS.Fish('Nemo').Name", "Nemo")]
    [InlineData("CS.Fish('Nemo'):Grow(2)", 3L)]
    [InlineData("CS.Fish.Id(9007199254740993)", 9007199254740993L)]
    [InlineData("CS.Fish.Id(-9223372036854775807)", -9223372036854775807L)]
    [InlineData("CS.Fish.Take(1)", "int 1")]
    [InlineData("CS.Fish.Take(5000000000)", "long 5000000000")]
    [InlineData("CS.Fish.Take(1.5)", "double 1.5")]
    [InlineData("CS.Fish.Take(CS.Kind.Shark)", "kind Shark")]
    [InlineData("CS.Fish.Take('x')", "text x")]
    [InlineData("CS.Fish.Take(1, 2)", "two 1 2")]
    [InlineData("CS.Fish.Take(CS.Fish('Dory'))", "fish Dory")]
    [InlineData("CS.Fish.Take(true)", "any True")]
    [InlineData("CS.Fish.Join('+', 1, 'a', nil, 2.5)", "1+a++2.5")]
    [InlineData("CS.Fish.Join('+')", "")]
    [InlineData("CS.Fish.Spans(1, 2, 3)", 6L)]
    [InlineData("CS.Fish.WithDefaults(1)", "1 seven Shark 2.5")]
    [InlineData("CS.Fish.WithDefaults(1, nil, CS.Kind.Ray)", "1 seven Ray 2.5")]
    [InlineData("select('#', CS.Fish.Split(17, 5))", 3L)]
    [InlineData("select(3, CS.Fish.Split(17, 5))", 2L)]
    [InlineData("select(2, CS.Fish.Double(21))", 42L)]
    [InlineData("CS.Fish('a'):Swim('left')", "a swims left")]
    [InlineData("CS.Row.GetData(7).Uid", 7L)]
    [InlineData("CS.Row.GetData(8) == nil", true)]
    [InlineData("CS.Row.Inner(4).Depth", 4L)]
    [InlineData("CS.Kind.Shark == CS.Kind(2) and CS.Kind.Shark ~= CS.Kind.Ray and CS.Kind.Shark.Value == 2", true)]
    [InlineData("({[CS.Kind.Shark] = 'big'})[CS.Fish('a').Kind]", "big")]
    [InlineData("tostring(CS.Kind.Ray)", "Ray")]
    [InlineData("(CS.Vector3(1, 2, 3) + CS.Vector3.One * 2).Z", 5.0)]
    [InlineData("(-CS.Vector2(1, 2)).Y", -2.0)]
    [InlineData("CS.Vector2(1, 2) == CS.Vector2(1, 2) and CS.Vector2(1, 2) ~= CS.Vector2(2, 2)", true)]
    [InlineData("CS.Color(1, 0.5, 0).G", 0.5)]
    [InlineData("#CS.Fish.Bytes('a\\0\\255')", 3L)]
    [InlineData("CS.Fish.Bytes('a\\0\\255') == 'a\\0\\255'", true)]
    [InlineData("CS.Fish.Sum({1, 2, 3})", 6L)]
    [InlineData("CS.Fish('a').Nothing == nil", true)]
    public void A_script_calls_native_members(string expression, object expected) => Assert.Equal(expected, Evaluate(expression));

    /// <summary>
    /// Lists and arrays keep their C# indexes from 0 instead of Lua's 1, and a set, which has no
    /// keys, gives 0 for its one item.
    /// </summary>
    [Theory]
    [InlineData("Numbers", "0:10 1:20 2:30 ")]
    [InlineData("Array", "0:x 1:y ")]
    [InlineData("Prices", "carp:3 eel:5 ")]
    [InlineData("Set", "0:4 ")]
    public void A_script_walks_native_collections(string name, string expected)
    {
        Assert.Equal(expected, Evaluate($"(function() local s = '' for k, v in pairs(CS.Fish.{name}) do s = s .. k .. ':' .. v .. ' ' end return s end)()"));
        Assert.Equal(expected, Evaluate($"(function() local s = '' for k, v in ipairs(CS.Fish.{name}) do s = s .. k .. ':' .. v .. ' ' end return s end)()"));
    }

    [Fact]
    public void A_script_reads_and_writes_items_fields_and_properties()
    {
        // Setting item 1 to 21 and adding 40 gives four items, so total is 4 + 21 = 25. The next
        // lines put 20 back and drop item 3, since other tests read the same static list.
        // Assigning nil to a dictionary entry removes it.
        _scripts.Run("""
            local list = CS.Fish.Numbers
            list[1] = 21
            list:Add(40)
            total = #list + list[1]
            list[1] = 20
            list:RemoveAt(3)
            price = CS.Fish.Prices.eel
            CS.Fish.Prices.cod = 7
            CS.Fish.Prices.cod = nil
            none = CS.Fish.Prices.cod
            CS.Fish.Prices.eel = 5
            local fish = CS.Fish('a')
            fish.Weight = 2.5
            fish.Kind = CS.Kind.Ray
            fish.Name = fish.Name .. fish.Weight .. fish.Kind.Name
            CS.Fish.Count = 12
            result = fish.Name .. CS.Fish.Count .. CS.Fish.Most
            """, "test");
        Assert.Equal(25, _scripts.Get<int>("total"));
        Assert.Equal(5, _scripts.Get<int>("price"));
        Assert.Null(_scripts.Get<object>("none"));
        Assert.Equal("a2.5Ray1299", _scripts.Get<string>("result"));
    }

    [Fact]
    public void A_script_finds_components_by_class()
    {
        _scripts.Run("""
            local object = CS.SceneObject('fish')
            child = CS.SceneObject('fin', object.Transform, true)
            local hooks = object:AddComponent(CS.Hooks)
            same = object:GetComponent(CS.Hooks) == hooks and object:GetComponentBelow(CS.RectTransform, true) == child.Transform
            object.Transform.LocalPosition = CS.Vector3(1, 2, 3)
            x = object.Transform:Find('fin').Position.X
            """, "test");
        Assert.True(_scripts.Get<bool>("same"));
        Assert.Equal(1f, _scripts.Get<float>("x"));
    }

    [Fact]
    public void A_destroyed_object_counts_as_none_for_scripts()
    {
        var obj = new SceneObject("fish");
        _scripts.Run("function keep(o) kept = o end", "test");
        _scripts.Get<Action<SceneObject>>("keep")!(obj);
        Assert.True((bool)Evaluate("exists(kept)")!);
        obj.DestroyNow();
        Assert.Equal(false, Evaluate("exists(kept)"));
        Assert.Equal("any none", Evaluate("CS.Fish.Take(kept)"));
        var error = Assert.Throws<ScriptException>(() => _scripts.Run("\nkept:GetComponent(CS.Hooks)", "test"));
        Assert.Equal("test:2: SceneObject.GetComponent: the object was destroyed", error.Message);
        // Handing the destroyed object over anew gives the script nil in its place, so kept is
        // overwritten.
        _scripts.Get<Action<SceneObject>>("keep")!(obj);
        Assert.Null(_scripts.Get<object>("kept"));
    }

    [Fact]
    public void A_script_function_is_the_same_callback_each_time()
    {
        // The size goes from 1 to 2, so calls becomes 2. The second Grow adds nothing only if
        // remove_Grown gets a delegate equal to the one added before, so one function must not
        // turn into two different callbacks.
        _scripts.Run("""
            fish = CS.Fish('a')
            calls = 0
            function listener(size) calls = calls + size end
            fish:add_Grown(listener)
            fish:Grow(1)
            fish:remove_Grown(listener)
            fish:Grow(1)
            """, "test");
        Assert.Equal(2, _scripts.Get<int>("calls"));
        Assert.Same(_scripts.Get<Action<int>>("listener"), _scripts.Get<Action<int>>("listener"));
        Assert.Equal(true, Evaluate("CS.Fish.Echo(listener) == listener"));
        Assert.Null(_scripts.Get<Action<int>>("missing"));
    }

    [Fact]
    public void Errors_cross_the_border_with_script_and_line()
    {
        _scripts.Run("""
            function fail() CS.Fish.Fail('broken') end
            function inner() local x = nil; x() end
            function outer() CS.Fish.Run(inner) end
            function caught() return select(2, pcall(CS.Fish.Fail, 'broken')) end
            """, "fish");
        Assert.StartsWith("fish:1: Fish.Fail: broken (InvalidOperationException in Fish.Fail)", Error("fail"));
        Assert.StartsWith("fish:2: attempt to call a nil value", Error("inner"));
        // The error passes from script through C# and into script again; the outer levels may put
        // their own text in front, so this looks for the inner line anywhere.
        Assert.Contains("fish:2: attempt to call a nil value", Error("outer"));
        Assert.StartsWith("Fish.Fail: broken", _scripts.Get<Func<string>>("caught")!());

        string Error(string function) => Assert.Throws<ScriptException>(_scripts.Get<Action>(function)!).Message;
    }

    /// <summary>
    /// 3000000000 exceeds int.MaxValue, 2147483647. load refuses a text that begins like a compiled
    /// Lua chunk and returns nil, so the error there is the call of nil.
    /// </summary>
    [Theory]
    [InlineData("CS.Fish('a'):Grow('x')", "Fish.Grow, argument 1: whole number expected, got string")]
    [InlineData("CS.Fish('a'):Grow(1.5)", "Fish.Grow, argument 1: whole number expected, got 1.5")]
    [InlineData("CS.Fish('a'):Grow(3000000000)", "Fish.Grow, argument 1: 3000000000 is outside of Int32")]
    [InlineData("CS.Fish('a').Grow(1)", "call methods with ':'")]
    [InlineData("CS.Fish('a').Weight = 'x'", "Fish.Weight: number expected, got string")]
    [InlineData("CS.Fish('a').Colour()", "Fish has no member Colour")]
    [InlineData("CS.Vector2(1, 2).X = 3", "Vector2.X cannot be set")]
    [InlineData("CS.Fish.Take({}, {}, {})", "Fish.Take: no form of it takes (table, table, table)")]
    [InlineData("CS.Shark()", "scripts know no class Shark")]
    [InlineData("CS.Fish('a'):GetType()", "has no member GetType")]
    [InlineData("CS.Fish.Secret.Location()", "has no member Location")]
    [InlineData("CS.Fish.Numbers[7]", "out of range")]
    [InlineData("require 'absent'", "module 'absent' not found")]
    [InlineData("load('\\27Lua')()", "attempt to call a nil value")]
    [InlineData("require('lpeg').P('x')", "lpeg.P is not available here")]
    public void A_wrong_use_is_an_error_that_says_what_is_wrong(string code, string message)
    {
        _scripts.AddLibrary("lpeg");
        // Lua takes no bare expression such as Numbers[7] as a statement, so it is assigned to a
        // local; the cases with an assignment run as they are.
        string statement = code.Contains(" = ") ? code : "local _ = " + code;
        Assert.Contains(message, Assert.Throws<ScriptException>(() => _scripts.Run(statement, "test")).Message);
    }

    /// <summary>
    /// In Lua, or yields its first operand that is neither nil nor false, so a single function that
    /// can be reached makes the whole line true and the test fail.
    /// </summary>
    [Theory]
    [InlineData("io or dofile or loadfile or os.execute or os.remove or os.getenv or package.loadlib or package.searchpath or string.dump")]
    [InlineData("debug.getregistry or debug.getmetatable or debug.sethook")]
    [InlineData("package.loaded.io or package.loaded.os.execute or package.loaded.debug.getregistry")]
    [InlineData("getmetatable(CS.Fish('a')) or getmetatable(CS.Fish)")]
    public void Scripts_have_no_way_out(string doorway) => Assert.False(Evaluate(doorway) is not (null or false));

    [Fact]
    public void Modules_come_from_the_first_loader_that_has_them()
    {
        var asked = new List<string>();
        _scripts.AddLoader(name =>
        {
            asked.Add(name);
            // The byte order mark in front must be skipped, and ... in a module is its name, so A
            // returns 'first A'.
            return name == "A" ? Encoding.UTF8.GetBytes("\ufeffreturn 'first ' .. ...") : null;
        });
        _scripts.AddLoader(name => name is "A" or "B" ? "return 'second'"u8.ToArray() : null);
        // B falls through to the second loader, as the first returns null for it. The second
        // require 'A' is answered by Lua's own table of loaded modules, so no loader is asked
        // again.
        Assert.Equal("first A second first A", Evaluate("require 'A' .. ' ' .. require 'B' .. ' ' .. require 'A'"));
        Assert.Equal(["A", "B"], asked);
    }

    [Fact]
    public void A_table_stands_behind_an_interface()
    {
        _scripts.Run("""
            local View = {}
            View.__index = View
            function View:OnShow(id, ...) self.shown = id .. ':' .. select('#', ...) .. ':' .. tostring((select(3, ...))) end
            function View:Size() return 3 end
            Views = { New = function() return setmetatable({}, View) end }
            function shown(view) return view.shown end
            """, "test");
        var view = _scripts.Get<Func<IView>>("Views.New")!();
        // Four arguments follow the id, and the null at the end must count as well: '#' gives 4
        // and the third is 2.
        view.OnShow(5, "a", null, 2L, null);
        // The view goes back as the table it came from, or shown could not find the field that
        // OnShow set.
        Assert.Equal("5:4:2", _scripts.Get<Func<IView, string>>("shown")!(view));
        Assert.Equal(3, view.Size());
        // A function that the table lacks shows only when it is called, not when the interface is
        // made.
        Assert.Equal("no such function OnHide", Assert.Throws<ScriptException>(view.OnHide).Message);
        Assert.Null(_scripts.Get<Func<IView>>("Views.Old"));
        Assert.Null(_scripts.Get<Func<IView>>("Nothing.New"));
    }

    [Fact]
    public void Native_code_fills_a_script_table()
    {
        _scripts.Run("t = {} CS.Fish.Fill(t) result = t[1] .. t[2] .. #t .. t.name", "test");
        Assert.Equal("1020" + "2" + "a", _scripts.Get<string>("result"));
    }

    [Fact]
    public void Dropped_objects_and_functions_are_released()
    {
        // Run once before measuring, so that what the host sets up on first use counts in the base
        // and is not taken for a leak.
        _scripts.Run("CS.Fish('a'):Grow(1) held = 0", "test");
        _scripts.Collect();
        var (objects, references) = _scripts.Held;
        _scripts.Run("""
            for i = 1, 1000 do
                local fish = CS.Fish('a')
                CS.Fish.Run(function() held = held + #fish.Name end)
            end
            """, "test");
        // The functions are held by delegates, so .NET has to drop those first; only then can
        // Collect release the functions and the fish that each one captured.
        GC.Collect();
        GC.WaitForPendingFinalizers();
        _scripts.Collect();
        Assert.Equal(1000, _scripts.Get<int>("held"));
        Assert.InRange(_scripts.Held.Objects, 0, objects + 5);
        Assert.InRange(_scripts.Held.References, 0, references + 5);
    }

    [Fact]
    public void A_circle_through_both_sides_ends_with_its_destroyed_object()
    {
        // The component holds the delegate, the delegate the Lua function, and the function holds
        // the component through o. Neither collector sees the whole circle, so it can end only
        // because the object is destroyed.
        _scripts.Run("local o = CS.SceneObject('a'):AddComponent(CS.Hooks) o.Work = function() return o end", "test");
        var hooks = Destroy();
        _world.RunFrame(0.1f);
        // Each side can free only what the other has let go of, so one pass of both collectors may
        // not be enough.
        for (int i = 0; i < 3; i++)
        {
            _scripts.Collect();
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        Assert.False(hooks.IsAlive);

        // Kept out of the caller's frame, since an inlined local could keep the component alive
        // and fail the test.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference Destroy()
        {
            var found = _world.Scenes.Active.Roots[0].GetComponent<Hooks>()!;
            Assert.NotNull(found.Work);
            found.Object.DestroyNow();
            return new WeakReference(found);
        }
    }

    [Fact]
    public void Errors_and_callbacks_survive_deep_nesting_and_coroutines()
    {
        // dive crosses into C# and back up to 19 times before it fails, and each of the 2000
        // errors must come through. endless nests through C# until the stack is full, which must
        // give a script error and not end the process; loop does so in Lua alone, as the added 1
        // rules out a tail call. The coroutine makes a new fish each round, so it yields 2, 3 and
        // 4, in sum 9.
        _scripts.Run("""
            function dive(n) if n == 0 then error('bottom') end CS.Fish.Run(function() dive(n - 1) end) end
            function endless() CS.Fish.Run(endless) end
            function loop() return 1 + loop() end
            caught = 0
            for i = 1, 2000 do
                if not pcall(dive, i % 20) then caught = caught + 1 end
            end
            local ok, problem = pcall(endless)
            overflow = not ok and problem
            recursion = not pcall(loop)
            local co = coroutine.wrap(function()
                for i = 1, 3 do
                    pcall(CS.Fish.Fail, 'x')
                    CS.Fish.Run(function() coroutine.running() collectgarbage() end)
                    coroutine.yield(CS.Fish('a'):Grow(i))
                end
            end)
            sum = co() + co() + co()
            """, "test");
        Assert.Equal(2000, _scripts.Get<int>("caught"));
        Assert.Contains("stack overflow", _scripts.Get<string>("overflow"));
        Assert.True(_scripts.Get<bool>("recursion"));
        Assert.Equal(9, _scripts.Get<int>("sum"));
    }

    [Fact]
    public void An_endless_loop_ends_in_an_error()
    {
        _scripts.LongestRun = TimeSpan.FromMilliseconds(100);
        // work runs under pcall, which would normally catch an error; the stop has to get past it,
        // or the loop would go on.
        var error = Assert.Throws<ScriptException>(() => _scripts.Run("function work() return 1 end\nwhile true do pcall(work) end", "test"));
        Assert.Contains("stopped, as it did not come to an end", error.Message);
        Assert.StartsWith("test:", error.Message);
        Assert.Equal(1L, Evaluate("work()"));
    }

    /// <summary>
    /// Normally resume turns an error into a return value, but the stop must still reach the caller
    /// of Run. The cases loop in a coroutine, in a nested one, in one that has just resumed
    /// another, and in the main code while a coroutine is suspended.
    /// </summary>
    [Theory]
    [InlineData("coroutine.resume(coroutine.create(function() while true do end end))")]
    [InlineData("coroutine.wrap(function() coroutine.wrap(function() while true do end end)() end)()")]
    [InlineData("local inner = coroutine.create(function() end) coroutine.wrap(function() coroutine.resume(inner) while true do end end)()")]
    [InlineData("local co = coroutine.wrap(function() coroutine.yield() end) co() while true do end")]
    public void An_endless_loop_ends_also_when_coroutines_run(string script)
    {
        _scripts.LongestRun = TimeSpan.FromMilliseconds(100);
        var error = Assert.Throws<ScriptException>(() => _scripts.Run(script, "test"));
        Assert.Contains("stopped, as it did not come to an end", error.Message);
        Assert.Equal(3L, Evaluate("coroutine.wrap(function(a) coroutine.yield(a) end)(3)"));
    }

    /// <summary>As on a busy machine. Other threads of the tests may work meanwhile, which counts too, but they do not always.</summary>
    [Fact]
    public void Time_in_which_a_script_does_not_work_does_not_count()
    {
        _scripts.LongestRun = TimeSpan.FromMilliseconds(100);
        // The sleep is three times the limit, so a run passes only if waiting is left out of the
        // count. The loop after it gives the host script code to stop, and a failed try is
        // repeated.
        Wait.Until(() => Record.Exception(() => _scripts.Run("CS.Fish.Doze() for i = 1, 1000 do end", "test")) == null);
    }

    /// <summary>
    /// Resume puts true in front of 1, nil, nil, so the count is 4 and nils at the end are not
    /// lost.
    /// </summary>
    [Theory]
    [InlineData("select('#', coroutine.resume(coroutine.create(function(...) return ... end), 1, nil, nil))", 4L)]
    [InlineData("select(2, coroutine.resume(coroutine.create(function() error('broken') end)))", "test:1: broken")]
    [InlineData("select(2, pcall(coroutine.wrap(function() error({}) end))) ~= nil", true)]
    [InlineData("select(2, coroutine.resume(coroutine.running()))", "cannot resume non-suspended coroutine")]
    [InlineData("pcall(coroutine.resume, 5)", false)]
    public void Coroutines_keep_their_usual_rules(string expression, object expected) => Assert.Equal(expected, Evaluate(expression));

    [Fact]
    public void Callbacks_do_nothing_once_the_scripts_have_ended()
    {
        _scripts.Run("function size() return 5 end function stop() CS.Fish.Run(quit) end", "test");
        var size = _scripts.Get<Func<int>>("size")!;
        Assert.Equal(5, size());
        // While the scripts live, a call from a thread other than theirs is refused.
        Assert.IsType<InvalidOperationException>(OnAnotherThread());
        _scripts.Dispose();
        // After the end the same delegate gives the default of its type and raises nothing, on the
        // other thread too.
        Assert.Equal(0, size());
        Assert.Null(OnAnotherThread());
        Assert.Equal(0, _scripts.KilobytesInUse);

        Exception? OnAnotherThread()
        {
            Exception? failure = null;
            var thread = new Thread(() => failure = Record.Exception(() => size()));
            thread.Start();
            thread.Join();
            return failure;
        }
    }

    /// <summary>
    /// The empty object and the empty array must stay apart, null must not vanish from the list,
    /// and 3.0 must not turn into 3.
    /// </summary>
    [Theory]
    [InlineData("""{"a":[1,2.5,"ü\n",true,null],"id":9007199254740993,"none":{},"list":[]}""")]
    [InlineData("[]")]
    [InlineData("3.0")]
    public void Json_comes_back_as_it_was(string json)
    {
        _scripts.AddLibrary("rapidjson");
        _scripts.Run("local json = require 'rapidjson' function turn(text) return json.encode(json.decode(text), {sort_keys = true}) end", "test");
        string back = _scripts.Get<Func<string, string>>("turn")!(json);
        // sort_keys moves list before none, while the input has them the other way round; the
        // other cases lack this text and stay unchanged.
        Assert.Equal(json.Replace("\"none\":{},\"list\":[]", "\"list\":[],\"none\":{}"), back);
    }

    /// <summary>
    /// An empty table does not show whether it is a list, so it becomes {} unless the option or
    /// json.array says otherwise. Keys 1 and 5 leave a gap and become names of an object. Decoding
    /// bad text returns nil and a second value, while encoding a function or NaN raises an error.
    /// </summary>
    [Theory]
    [InlineData("json.encode({1, 2, {a = 1}})", "[1,2,{\"a\":1}]")]
    [InlineData("json.encode({})", "{}")]
    [InlineData("json.encode({}, {empty_table_as_array = true})", "[]")]
    [InlineData("json.encode(json.array())", "[]")]
    [InlineData("json.encode({[1] = 'a', [5] = 'b'}, {sort_keys = true})", "{\"1\":\"a\",\"5\":\"b\"}")]
    [InlineData("json.decode('[null]')[1] == json.null", true)]
    [InlineData("select('#', json.decode('[1,')) == 2 and json.decode('[1,') == nil", true)]
    [InlineData("json.decode('[\"\\\\ud800\"]') == nil and json.decode('[\"\\255\"]') == nil and json.decode('') == nil", true)]
    [InlineData("pcall(json.encode, {print})", false)]
    [InlineData("pcall(json.encode, 0/0)", false)]
    public void Json_has_the_module_s_usual_rules(string expression, object expected)
    {
        _scripts.AddLibrary("rapidjson");
        _scripts.Run("json = require 'rapidjson'", "test");
        Assert.Equal(expected, Evaluate(expression));
    }

    object? Evaluate(string expression)
    {
        // The parentheses cut several results down to the first, so a failed pcall gives just its
        // false.
        _scripts.Run($"result = ({expression})", "test");
        return _scripts.Get<object>("result");
    }
}

public enum Kind
{
    Ray = 1,
    Shark = 2,
}

public interface IView
{
    void OnShow(int id, params object?[] arguments);

    int Size();

    void OnHide();
}

public class Hooks : Component
{
    /// <summary>
    /// Set from a script, it holds a Lua function on the C# side and so closes the circle in the
    /// lifetime test.
    /// </summary>
    public Func<object>? Work { get; set; }
}

public static class FishTricks
{
    public static string Swim(this Fish fish, string way) => $"{fish.Name} swims {way}";
}

/// <summary>
/// GetData is inherited, so CS.Row.GetData has to find a static method of a generic base class,
/// where T is already Row.
/// </summary>
public class Table<T>
    where T : Table<T>, new()
{
    public int Uid { get; set; }

    public static T? GetData(int uid) => uid == 7 ? new T { Uid = uid } : null;
}

public class Row : Table<Row>
{
    public class Inner(int depth)
    {
        public int Depth => depth;
    }
}

public class Fish(string name)
{
    public const int Most = 99;
    public static int Count;
    public static readonly List<int> Numbers = [10, 20, 30];
    public static readonly string[] Array = ["x", "y"];
    public static readonly Dictionary<string, int> Prices = new() { ["carp"] = 3, ["eel"] = 5 };
    public static readonly HashSet<int> Set = [4];

    public float Weight;
    int _size = 1;

    public event Action<int>? Grown;

    public string Name { get; set; } = name;

    public Kind Kind { get; set; } = Kind.Shark;

    /// <summary>
    /// A member that exists and holds null reads as nil, while using an unknown one is an error.
    /// </summary>
    public Fish? Nothing => null;

    public static System.Reflection.Assembly Secret => typeof(Fish).Assembly;

    public int Grow(int by)
    {
        _size += by;
        Grown?.Invoke(_size);
        return _size;
    }

    public static long Id(long id) => id;

    public static string Take(int value) => $"int {value}";

    public static string Take(long value) => $"long {value}";

    public static string Take(double value) => FormattableString.Invariant($"double {value}");

    public static string Take(Kind value) => $"kind {value}";

    public static string Take(string value) => $"text {value}";

    public static string Take(Fish value) => $"fish {value.Name}";

    public static string Take(object? value) => $"any {value ?? "none"}";

    public static string Take(int a, int b) => $"two {a} {b}";

    /// <summary>
    /// A null part becomes an empty text but keeps its place, so 1, a, nil, 2.5 give 1+a++2.5. The
    /// invariant format keeps the dot in 2.5 on any machine.
    /// </summary>
    public static string Join(string separator, params object?[] parts) =>
        string.Join(separator, parts.Select(part => FormattableString.Invariant($"{part}")));

    /// <summary>
    /// A span cannot be boxed, so the host cannot pass it in an object array like other arguments.
    /// </summary>
    public static int Spans(params ReadOnlySpan<int> numbers) => numbers.ToArray().Sum();

    /// <summary>
    /// A nil in the middle stands for the default too: (1, nil, Ray) gives 1 seven Ray 2.5.
    /// </summary>
    public static string WithDefaults(int a, string b = "seven", Kind kind = Kind.Shark, float d = 2.5f) => FormattableString.Invariant($"{a} {b} {kind} {d}");

    public static bool Split(int value, int by, out int whole, out int rest)
    {
        (whole, rest) = Math.DivRem(value, by);
        return true;
    }

    public static bool Double(ref long value)
    {
        value *= 2;
        return true;
    }

    public static byte[] Bytes(byte[] bytes) => bytes;

    public static int Sum(List<int> numbers) => numbers.Sum();

    public static Delegate Echo(Action<int> action) => action;

    /// <summary>
    /// Calls back at once on the same stack, so an error in the script function passes through C#
    /// on its way out.
    /// </summary>
    public static void Run(Action action) => action();

    public static void Doze() => Thread.Sleep(300);

    public static void Fail(string message) => throw new InvalidOperationException(message);

    public static void Fill(ScriptTable table)
    {
        table.Set(1, 10);
        table.Set(2, 20);
        table["name"] = new Fish("a").Name;
    }
}
