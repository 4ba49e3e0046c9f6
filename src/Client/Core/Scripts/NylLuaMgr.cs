using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Runs the scripts of the game and keeps the object that their module "Game" makes.</summary>
public sealed class NylLuaMgr : NylSingleton<NylLuaMgr>
{
    IGame? game;

    public NylLuaMgr()
    {
        NylGenConfig.Expose(luaEnv);
        luaEnv.Set("Time", World.Current.Time);
        luaEnv.Set("Pointer", World.Current.Pointer);
    }

    /// <summary>The machine, which the view manager and the data manager use too.</summary>
    public ScriptHost luaEnv { get; } = new();

    /// <summary>The deciphered scripts by the names that they were asked for.</summary>
    public Map<string, byte[]> MsgMap { get; } = new(200);

    /// <summary>Kilobytes in use by the scripts.</summary>
    public int GetMemroy => luaEnv.KilobytesInUse;

    /// <summary>Finds the text of a script by its name: in the game's resources, unless a test has its own.</summary>
    public static Func<string, byte[]?> ReadScript { get; set; } = ReadAsset;

    public override void OnInit()
    {
        foreach (string library in ScriptHost.BuiltInModules)
            luaEnv.AddLibrary(library);
        luaEnv.AddLoader(LoadScript);
        luaEnv.Run("require 'Game'", "chunk");
        game = luaEnv.Get<GameNew>("Game.New")?.Invoke();
        if (game == null)
            Log.Error("Game.New path is illegal!!!");
        else
            game.OnInit(false);
    }

    public void OnFullLuaGc() => luaEnv.Collect();

    /// <summary>Scripts are read anew when they are next required. Those that run already stay.</summary>
    [ForOthers]
    public void UnAsset()
    {
        MsgMap.Clear();
        OnFullLuaGc();
    }

    public void OnDestroy()
    {
        try
        {
            game?.OnDestroy();
        }
        catch (ScriptException e)
        {
            Log.Exception(e);
        }
        game = null;
        luaEnv.Dispose();
        OnApplicationQuit();
    }

    static byte[]? ReadAsset(string name) =>
        NylSingle.GetSingle<NylExplorerMgr>()?.GetLuaAsset("Lua/" + name).OrNone() is { } asset ? NylDataAes.AesDecrypt(asset.Bytes) : null;

    byte[]? LoadScript(string name)
    {
        if (MsgMap.TryGetValue(name, out byte[]? text))
            return text;
        text = ReadScript(name);
        if (text != null)
            MsgMap[name] = text;
        return text;
    }
}
