namespace Oxnyl.Client;

/// <summary>Holds what a search has picked.</summary>
public sealed class Wrapper<T>
{
    public T? content;
}
