using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>What a role has of custom scenes.</summary>
public sealed class SceneBuilder
{
    public List<CustomScene> Scenes { get; } = [];

    /// <summary>The kinds of unit that he may build with, by id.</summary>
    public Dictionary<int, PbCustomSceneUnitItem> Items { get; } = [];

    public int CommonChips { get; set; }

    public int Income { get; set; }

    public CustomScene? Find(int id) => Scenes.Find(scene => scene.Id == id);
}
