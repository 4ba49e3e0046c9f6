namespace Oxnyl.Engine;

public enum LogLevel
{
    Info,
    Warning,
    Error,
    Exception,
    Off,
}

/// <summary>The engine's log. It is called from any thread; each line is written whole.</summary>
public static class Log
{
    static readonly Lock _lock = new();

    /// <summary>Lines below this level are dropped.</summary>
    public static LogLevel Filter { get; set; } = LogLevel.Info;

    /// <summary>Where lines go; the console's error stream unless the host or a test says otherwise.</summary>
    public static Action<LogLevel, string> Output { get; set; } = WriteToConsole;

    public static void Info(string text) => Write(LogLevel.Info, text);

    public static void Warning(string text) => Write(LogLevel.Warning, text);

    public static void Error(string text) => Write(LogLevel.Error, text);

    public static void Exception(Exception exception) => Write(LogLevel.Exception, exception.ToString());

    static void Write(LogLevel level, string text)
    {
        if (level < Filter)
            return;
        lock (_lock)
            Output(level, text);
    }

    static void WriteToConsole(LogLevel level, string text) =>
        Console.Error.WriteLine($"{DateTime.Now:HH:mm:ss.fff} {level.ToString().ToLowerInvariant()}: {text}");
}
