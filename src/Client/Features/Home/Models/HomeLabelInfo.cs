namespace ZqNetWork;

/// <summary>A line that a visitor has left at a home.</summary>
public sealed class HomeLabelInfo
{
    public string Content = "", VisitorNick = "";
    public long VisitorGuid;
    public double EditTime;
}
