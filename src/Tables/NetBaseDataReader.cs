using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>A row of a configuration table, whichever table it is. Scripts reach the column Speed as SpeedData, too.</summary>
[SecondName("Data")]
public abstract class NetBaseDataReader
{
    /// <summary>The row's id, by which its table finds it.</summary>
    [Unique] public int UID;

    /// <summary>A place for tables that read files of their own; none does.</summary>
    public virtual void Read() { }

    public virtual void Read(string path) { }

    /// <summary>Puts the row into its table, in place of one with the same id.</summary>
    internal abstract void Keep();

    /// <summary>Empties the row's table, which loads its rows anew when next asked for one.</summary>
    internal abstract void CleanTable();
}
