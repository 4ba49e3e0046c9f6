using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>A player or a monster in a battle.</summary>
public interface ICombatant
{
    long Guid { get; }

    PbAttrInfo Attributes { get; }

    ZqCamp Camp { get; }

    /// <summary>On the ground: x and z.</summary>
    Vector2 Place { get; }

    float Radius { get; }

    bool IsAlive { get; }
}
