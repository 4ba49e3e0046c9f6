namespace Oxnyl.Client;

/// <summary>What a unit can be forbidden.</summary>
public enum ZqEBanType
{
    All, Move, Skill, Jump, Turn, Operation, Riding, UseItem, Interaction,
}
