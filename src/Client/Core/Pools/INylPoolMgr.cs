using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Keeps objects for their next use, by the ids of a table.</summary>
public interface INylPoolMgr
{
    void OnInit();

    void UnInit();

    /// <summary>Hands over an object by one of its components: a kept one, or a new one. None when it cannot be made.</summary>
    void Load<T>(int id, Action<T?>? callback)
        where T : Component;

    /// <summary>Takes an object back, under the component by which it will be asked for.</summary>
    void Push(int id, EngineObject? obj);

    void Create<T>(int id, Action<T?>? callback)
        where T : Component;

    /// <summary>Makes one object in advance, the first time that an id is asked for.</summary>
    void Create(int id, Action? callback);
}
