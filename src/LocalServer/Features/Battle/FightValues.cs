using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>How strong a role is, by its level and what it wears. Its player is told in each room, and whenever it changes.</summary>
public sealed class FightValues : Feature
{
    const int OfLevel = 100;

    public FightValues(GameWorld world)
        : base(world)
    {
        Rooms.Entered += player => Tell(player.Role!, isNews: false);
        World.Ticked += _ =>
        {
            foreach (var role in Roles.Playing.Where(role => role.Room != null && role.Of<Told>().Value is { } told && told != Of(role)))
                Tell(role, isNews: true);
        };
    }

    public static int Of(Role role) => OfLevel * role.Level + role.Of<Inventory>().Score;

    static void Tell(Role role, bool isNews)
    {
        int value = Of(role), ofLevel = OfLevel * role.Level;
        role.Of<Told>().Value = value;
        role.Tell(MsgId.CcPlayerFightValue,
            new CC_PlayerFightValueSync { Value = value, LevelValue = ofLevel, EquipValue = value - ofLevel, ShowChange = isNews });
    }

    sealed class Told
    {
        public int? Value { get; set; }
    }
}
