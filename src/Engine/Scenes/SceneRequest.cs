namespace Oxnyl.Engine;

/// <summary>The load of a scene in a later frame. Routines can wait for it.</summary>
public sealed class SceneRequest : IPending
{
    internal SceneRequest(SceneList scenes, SceneAsset asset, bool additive) => MainThread.Post(() =>
    {
        try
        {
            scenes.Load(asset, additive);
        }
        finally
        {
            IsDone = true;
        }
    });

    public bool IsDone { get; private set; }
}
