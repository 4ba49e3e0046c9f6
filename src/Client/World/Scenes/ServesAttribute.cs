namespace Oxnyl.Client;

/// <summary>The scene manager takes this class for scenes of these types.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
public sealed class ServesAttribute(params ZqSceneType[] types) : Attribute
{
    public ZqSceneType[] Types => types;
}
