using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A role's gold safe.</summary>
public sealed class Safe
{
    public long Gold { get; internal set; }

    /// <summary>When its token runs out, unless it is used before.</summary>
    public DateTimeOffset OpenUntil { get; set; }

    /// <summary>None until its owner has chosen one.</summary>
    internal Password? Password { get; set; }

    internal Token Token { get; } = new();

    /// <summary>Wrong passwords in a row.</summary>
    internal int Mistakes { get; set; }

    internal DateTimeOffset BarredUntil { get; set; }

    /// <summary>Passwords, right or wrong, that have been checked in one minute of the clock.</summary>
    internal (long Minute, int Count) Checks { get; set; }

    internal Records<BankTransferRecordItem> Transfers { get; } = new();
}
