/*
 * Pairs the activeness that a chest needs with its reward and the pictures of its states.
 */
namespace Oxnyl.Client;

/// <summary>The chests for being active.</summary>
[Table(3)]
public sealed class Config_LivenessReward : ConfigRow<Config_LivenessReward>
{
    public int ID, LivenessNeed, LivenessReward;
    public int[] LivenessRewardShow;
    /// <summary>
    /// The attribute holds for all three fields; an empty cell names no picture.
    /// </summary>
    [PathOf(PathKind.Picture)] public string GreyImagePath, OpenImagePath, OpenedImagePath;
}
