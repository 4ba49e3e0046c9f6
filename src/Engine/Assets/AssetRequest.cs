namespace Oxnyl.Engine;

/// <summary>A load that takes place in a later frame. Routines can wait for it.</summary>
public sealed class AssetRequest : IPending
{
    internal AssetRequest(Func<EngineObject?> load) => MainThread.Post(() =>
    {
        try
        {
            Asset = load();
        }
        catch (Exception e)
        {
            // Whoever waits goes on, without the asset.
            Log.Exception(e);
        }
        IsDone = true;
        Done?.Invoke(this);
    });

    public event Action<AssetRequest>? Done;

    public bool IsDone { get; private set; }

    public EngineObject? Asset { get; private set; }
}
