namespace Oxnyl.Client;

/// <summary>Scripts and what lies around the game may count on this, though nothing here uses it. On a class it speaks for all members.</summary>
[AttributeUsage(AttributeTargets.All)]
public sealed class ForOthersAttribute : Attribute;
