using System.Diagnostics.CodeAnalysis;
using Q7GameMessage;

namespace ZqNetWork;

/// <summary>How often an activity has been completed, and the activeness that this has earned.</summary>
public sealed class ActCompUnit
{
    public int ActivityId, CompletedCount, Activeness;

    [return: NotNullIfNotNull(nameof(record))]
    public static ActCompUnit? ConvertFromPb(PbActivityCompUnit? record)
    {
        var unit = record == null ? null : new ActCompUnit();
        unit?.UpdateFromPb(record);
        return unit;
    }

    public void UpdateFromPb(PbActivityCompUnit? record)
    {
        if (record != null)
            (ActivityId, CompletedCount, Activeness) = (record.ActivityId, record.CompletedCount, record.Activeness);
    }
}
