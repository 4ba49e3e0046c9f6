namespace Oxnyl.Engine;

/// <summary>Something loaded from a bundle, or made at run time in its place: a picture, a sound, a template.</summary>
public abstract class Asset : EngineObject
{
    protected Asset(string name) => Name = name;

    internal void DestroyNow()
    {
        if (IsDestroyed)
            return;
        IsDestroyed = true;
        Release();
    }

    /// <summary>Gives back what the asset holds outside of managed memory.</summary>
    protected virtual void Release() { }
}
