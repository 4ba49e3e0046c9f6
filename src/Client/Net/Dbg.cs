using System.Globalization;

namespace ZqNetWork;

/// <summary>The log of the network library, with outputs that the game attaches. Called from any thread.</summary>
public static class Dbg
{
    public enum LogLevel
    {
        All,
        Trace,
        Debug,
        Info,
        Warn,
        Error,
        Off,
    }

    public delegate void LogOutput(LogLevel level, object? text);

    public delegate void ErrCodeOutput(int code);

    public delegate void ShowDicByKey(string key, object[] args);

    public static LogLevel debugLevel = LogLevel.Debug;

    public static event LogOutput Out = Empty;

    /// <summary>Where the error codes of replies go.</summary>
    public static event ErrCodeOutput ErrorCodeOut = ErrCodeOutputMethod;

    /// <summary>Where hints to the player go: a dictionary key and what fills its text.</summary>
    public static event ShowDicByKey? showDicByKey;

    public static void LogInfo(object? text) => Log(LogLevel.Info, text);

    public static void LogWarn(object? text) => Log(LogLevel.Warn, text);

    public static void LogError(object? text) => Log(LogLevel.Error, text);

    public static void LogErrorCode(int code) => ErrorCodeOut(code);

    /// <summary>Whether a reply tells of success. A positive code tells why not, which the player is shown unless he has not asked himself.</summary>
    public static bool Succeeded(int ret, bool isShown = true)
    {
        if (ret <= 0)
            return true;
        Requests.Refuse();
        if (isShown)
            LogErrorCode(ret);
        return false;
    }

    public static void ShowHintByKey(string key, params object[] args) => showDicByKey?.Invoke(key, args);

    public static void Empty(LogLevel level, object? text) { }

    public static void ErrCodeOutputMethod(int code) => LogError($"Error Code:{code}");

    /// <summary>The milestones of a connection: a text with its second and millisecond. They pass every level but <see cref="LogLevel.Off"/>.</summary>
    internal static void LogMoment(string text)
    {
        var now = DateTime.Now;
        LogError($"{text}{now.Second}s,{now.Millisecond}ms");
    }

    static void Log(LogLevel level, object? text)
    {
        if (debugLevel <= level)
            Out(level, getHead() + text);
    }

    static string getHead() => DateTime.Now.ToString("'['yyyy-MM-dd HH:mm:ss fff'] '", CultureInfo.InvariantCulture);
}
