/*
 * Holds the state of one standing piece, which the furniture, gardening and seating code changes,
 * and turns it into the record sent to players.
 */
using Oxnyl.Client;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>A piece on the land of a home.</summary>
public sealed class Furniture : Placed
{
    public required Config_Furniture Row { get; set; }

    /// <summary>The table on which it stands.</summary>
    public Furniture? Father { get; set; }

    public List<Role> Users { get; } = [];

    public Config_Plant? Plant { get; set; }

    /// <summary>
    /// Counts only while Plant is set. Left unset it is far in the past, so such a plant is ripe.
    /// </summary>
    public DateTimeOffset RipeAt { get; set; }

    public override float Radius => Row.Radius;

    /// <summary>
    /// Children are looked up in the home at this moment, so make the record after changing Father
    /// or Pieces. An overdue plant has 0 seconds left.
    /// </summary>
    public PbHomeLandFurnitureInfo Record(Home home, DateTimeOffset now) => new()
    {
        Guid = Guid,
        FurnitureId = Row.UID,
        Postion = Ground.InSpace(At, Father?.Row.Top ?? 0),
        Angle = Angle,
        FatherGuid = Father?.Guid ?? 0,
        ChildGuids = { home.StandingOn(this).Select(child => child.Guid) },
        ClientIndex = ClientIndex,
        UsingRoleGuids = { Users.Select(user => user.Guid) },
        Plantinfo = Plant == null ? null : new() { Plantuid = Plant.UID, Remaintime = Math.Max(0, (RipeAt - now).TotalSeconds) },
    };
}
