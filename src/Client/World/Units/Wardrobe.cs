using System.Globalization;
using System.Numerics;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Dresses a character's model. Objects that are named as a <see cref="ZqPartType"/> hold what can be worn there: one child for each dress, named by
/// its id, and "Own" for what is seen without one.
/// </summary>
[ForScripts]
public sealed class Wardrobe : Component
{
    const string Own = "Own";

    /// <summary>What a mount lifts, and how far.</summary>
    [Setting]
    public Transform? Rider { get; set; }

    [Setting]
    public float SaddleHeight { get; set; }

    /// <param name="part">A <see cref="ZqPartType"/>.</param>
    /// <param name="dressId">0, or one that the model does not have, takes the dress off.</param>
    public void Wear(int part, int dressId)
    {
        string name = ((ZqPartType)part).ToString();
        foreach (var place in Object.GetComponentsBelow<Transform>().FindAll(place => place.Name == name))
        {
            var dress = place.Find(dressId.ToString(CultureInfo.InvariantCulture));
            foreach (var child in place.Children)
                child.Object.IsActive = dress == null ? child.Name == Own : child == dress;
            if ((ZqPartType)part == ZqPartType.Mount && Rider.Exists())
                Rider.LocalPosition = new Vector3(0, dress == null ? 0 : SaddleHeight, 0);
        }
    }

    /// <summary>All that is worn, by part.</summary>
    public void WearAll(Map<int, int> dresses)
    {
        foreach (var part in Enum.GetValues<ZqPartType>())
            Wear((int)part, dresses.TryGetValue((int)part, out int dress) ? dress : 0);
    }
}
