namespace Oxnyl.Client;

/// <summary>Scripts know this class by its name.</summary>
[AttributeUsage(AttributeTargets.Class | AttributeTargets.Struct)]
public sealed class ForScriptsAttribute : Attribute;
