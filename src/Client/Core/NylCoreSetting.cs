using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>What is stored from one start to the next: the sound and vibration switches, and texts of scripts and network code.</summary>
public static class NylCoreSetting
{
    /// <summary>Logs its owner in, so it lies in the protected store.</summary>
    const string Credential = "LoginToken";

    public static bool EnableAudio { get; set; } = true;

    public static bool EnableBgm { get; set; } = true;

    public static bool EnableVibration { get; set; } = true;

    public static bool WechatMpBound { get; set; }

    public static bool WxMoneyVerify { get; set; }

    static Application Application => Engine.World.Current.Application;

    public static void OnActiveString(bool setting)
    {
        EnableAudio = IsOn("audiosetting");
        EnableVibration = IsOn("vibrationsetting");
        EnableBgm = IsOn("bgmsetting");
        if (setting)
            NylSingle.GetSingle<NylPoolMgr>()!.LoadPoolMgr<NylSoundPool>().OnSettingAudio();
    }

    public static string GetPlayerString(string key)
    {
        if (key != Credential)
            return Application.Preferences.GetString(key);
        // An earlier version kept it in the clear: it moves once.
        if (Application.Preferences.GetString(key) is { Length: > 0 } plain)
        {
            Application.Protected.Set(key, plain);
            Application.Preferences.Delete(key);
        }
        return Application.Protected.Get(key);
    }

    public static void SetPlayerString(string key, string value)
    {
        if (key == Credential)
            Application.Protected.Set(key, value);
        else
            Application.Preferences.Set(key, value);
    }

    /// <summary>Stores one of the switches and applies it.</summary>
    public static void SetCoreString(string key, string value)
    {
        SetPlayerString(key, value);
        OnActiveString(true);
    }

    public static void OnDeleteString(string key)
    {
        Application.Preferences.Delete(key);
        if (key == Credential)
            Application.Protected.Delete(key);
    }

    static bool IsOn(string key) => GetPlayerString(key) is var text && (text.Length == 0 || text.Contains("on"));
}
