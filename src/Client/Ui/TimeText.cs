/*
 * Splits a number of seconds by integer division and picks a format by mode and size. CountUp goes
 * through CountDown and turns its null into an empty text, so there negative seconds give "".
 * Callers of CountDown must tell null, which keeps the old text, from "", which clears it.
 */
namespace Oxnyl.Client;

/// <summary>Numbers of seconds as texts. The modes are known to views and scripts.</summary>
static class TimeText
{
    const int Minute = 60, Hour = 3600, Day = 86400;

    /// <summary>For 3,725 seconds: 0 "01h02m", 1 "01:02:05", 2 "(3725s)", 3 days and hours, 4 "01:02", 5 all in words, 6 "1h".</summary>
    /// <returns>Null when the text stays as it is.</returns>
    public static string? CountDown(int mode, int seconds, string before, string after)
    {
        // Each part is what the larger unit leaves over: 93,784 seconds are 1 day, 2 hours, 3
        // minutes and 4 seconds.
        int days = seconds / Day, hours = seconds % Day / Hour, minutes = seconds % Hour / Minute, rest = seconds % Minute;
        // The first match wins, so order counts: modes 2 and 3 stand before the test for negative
        // seconds and still give a text there. Modes 0, 1 and 4 print all hours, so 90,000 seconds
        // are "25h00m" in mode 0.
        return (mode, seconds) switch
        {
            (2, > 0) => $"{before}({seconds:D2}s)",
            (2, _) => before,
            (3, > 0) => $"剩余时间:{days}天{hours}小时",
            (3, _) => "",
            (_, < 0) => null,
            (0, < Minute) => $"{before}{seconds:D2}s{after}",
            (0, < Hour) => $"{before}{minutes:D2}m{rest:D2}s{after}",
            (0, _) => $"{before}{seconds / Hour:D2}h{minutes:D2}m{after}",
            (1, < Minute) => $"{before}00:{seconds:D2}{after}",
            (1, < Hour) => $"{before}{minutes:D2}:{rest:D2}{after}",
            (1, _) => $"{before}{seconds / Hour:D2}:{minutes:D2}:{rest:D2}{after}",
            (4, _) => $"{before}{seconds / Hour:D2}:{minutes:D2}{after}",
            (5, < Minute) => $"{before}{seconds}秒{after}",
            (5, < Hour) => $"{before}{minutes:D2}分{rest:D2}秒{after}",
            (5, < Day) => $"{before}{hours:D2}小时{minutes:D2}分{rest:D2}秒{after}",
            (5, _) => $"{before}{days}天{hours:D2}小时{minutes:D2}分{rest:D2}秒{after}",
            (6, < Minute) => $"{before}{seconds:D2}s{after}",
            (6, < Hour) => $"{before}{minutes}m{after}",
            (6, < Day) => $"{before}{hours}h{after}",
            (6, _) => $"{before}{days}d{after}",
            _ => null,
        };
    }

    /// <summary>For 3,725 seconds: 0 "01h02m", 1 "01:02:05".</summary>
    public static string CountUp(int mode, int seconds) => mode is 0 or 1 ? CountDown(mode, seconds, "", "") ?? "" : "";
}
