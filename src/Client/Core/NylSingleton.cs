namespace Oxnyl.Client;

/// <summary>A manager that is a plain object, made when it is first used.</summary>
public abstract class NylSingleton<T>
    where T : NylSingleton<T>, new()
{
    static T? instance;

    public static T Instance => instance ??= new T();

    public virtual void OnInit() { }

    public virtual void OnApplicationQuit() => instance = null;
}
