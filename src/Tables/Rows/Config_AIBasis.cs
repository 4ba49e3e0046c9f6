/*
 * Ties a behaviour's class name and scene to an asset path, which the build looks for.
 */
namespace Oxnyl.Client;

/// <summary>Behaviours by name.</summary>
[Table(8)]
public sealed class Config_AIBasis : ConfigRow<Config_AIBasis>
{
    public int ID;
    /// <summary>
    /// Of any kind, and no folder is put before the cell's text; an empty cell names no asset.
    /// </summary>
    [PathOf(PathKind.Asset)] public string Path;
    public string AIClass;
    public int Scene;
    public string Remarks;
}
