namespace Oxnyl.Client;

/// <summary>Keeps a scene from being ready until all views that were asked for while it loaded have arrived, or have turned out to be missing.</summary>
sealed class SceneTicket(NylSceneEmpty scene)
{
    readonly int _index = scene.GetReadyIdx();
    int _views;

    public NylSceneEmpty Scene => scene;

    /// <summary>All views have arrived; the scene needs another ticket for further ones.</summary>
    public bool IsUsed { get; private set; }

    public void Add(UINode node)
    {
        node.Ticket = this;
        _views++;
    }

    public void Settle()
    {
        if (--_views > 0 || IsUsed)
            return;
        IsUsed = true;
        scene.SetReadyIdx(_index);
    }
}
