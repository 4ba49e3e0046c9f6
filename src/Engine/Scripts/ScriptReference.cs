namespace Oxnyl.Engine;

/// <summary>Keeps a value of the scripts alive for native code. It is let go when native code has dropped the last reference to it.</summary>
public abstract class ScriptReference
{
    readonly int _id;

    private protected ScriptReference(ScriptHost host, int id)
    {
        Host = host;
        _id = id;
    }

    ~ScriptReference() => Host.References.DropLater(_id);

    internal ScriptHost Host { get; }

    internal void Push(nint state) => Host.References.Push(state, _id);
}
