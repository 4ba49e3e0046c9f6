/*
 * Fills the world with homes and scenes for the inhabitants, once, when the first role logs in.
 * Settle furnishes each inhabitant's home, hands him a house in town, builds scenes for the first
 * three and adds the official ones. The choices follow from an inhabitant's number, so they vary
 * from one to the next without chance. Afterwards the event handlers keep things going: hosts join
 * their land when its room opens, and their scenes are published again at each change of day.
 */
using Oxnyl.Client;
using Q7GameMessage;
using Vector2 = System.Numerics.Vector2;

namespace Oxnyl.Server;

/// <summary>The homes and scenes of the server's own players, and the official scenes, so that one who plays alone has somewhere to go.</summary>
public sealed class HomeInhabitants : HomeFeature
{
    /// <summary>Where one of them stands when he has visitors.</summary>
    public static readonly Vector2 HostsPlace = new(1.8f, 3.4f);

    /// <summary>Row, place and heading. What stands at the place of a table stands on it.</summary>
    static readonly (int Id, float X, float Z, float Angle)[][] _gardens =
    [
        [
            (3, -3.5f, 0.5f, 0), (4, -3.5f, 0.5f, 0), (1, -5.1f, 0.2f, 110), (1, -2, 0.2f, 250), (9, -4.6f, 2, 0), (11, 3.6f, 1, 195), (7, 6.2f, 2.4f, 0),
            (5, 2.4f, -2.4f, 0), (5, 4.2f, -2.4f, 0), (5, 6, -2.4f, 0), (10, -6, -2.6f, 160), (6, -4.6f, -2.9f, 0), (12, -6.6f, 3, 0),
        ],
        [
            (2, -3.8f, 1.8f, 170), (7, -6.2f, 2.6f, 0), (8, -1.9f, 2.2f, 0), (4, -1.9f, 2.2f, 0), (5, -5.6f, -2, 0), (5, -3.8f, -2.6f, 0),
            (3, 4.2f, -0.6f, 0), (6, 4.2f, -0.6f, 0), (1, 2.6f, -0.8f, 100), (1, 5.8f, -0.8f, 260), (12, 6.4f, 2.4f, 0),
        ],
    ];

    /// <summary>
    /// Row, place and heading of the units of a scene, chosen by number in Build.
    /// </summary>
    static readonly (int Id, float X, float Z, float Angle)[][] _hunts =
    [
        [(6, 0, -2, 180), (1, -5, 2, 120), (1, 5, 2, 240), (4, -3, 0, 0), (4, 3, 0, 0), (8, -6.3f, -2.5f, 0), (8, 6.3f, -2.5f, 0)],
        [(7, 4.8f, -1.8f, 250), (2, -5.5f, 2, 140), (3, -1.5f, -1.5f, 100), (5, -5.8f, -2.4f, 160), (1, 2.5f, 2, 220), (1, 5.5f, 2.6f, 250), (8, 1.5f, -3, 0)],
    ];

    static readonly (string Description, string Address, string Label)[] _words =
    [
        ("Come in, there is always a seat free.", "Behind the old wreck", "The best lilies of the whole reef!"),
        ("I grow kelp, and I dance with everyone who asks.", "Second coral on the left", "Thank you for the dance."),
        ("Mind the crabs on your way in.", "Where the current turns", "What a view from that seat."),
    ];

    /// <summary>
    /// Settling twice would furnish the homes again on top of what stands there, so later logins
    /// stop at this flag.
    /// </summary>
    bool _areSettled;

    public HomeInhabitants(GameWorld world)
        : base(world)
    {
        Roles.LoggedIn += _ => Settle();
        Rooms.Opened += room =>
        {
            if (IsLand(room) && Roles.Find(room.Owner) is { IsInhabitant: true } host)
                room.AddGuest(host);
        };
        // The same inhabitant may sit at a table meanwhile.
        Rooms.Describing += (role, room, info) =>
        {
            // Only the description sent is altered; the role's own position stays as it is.
            if (IsLand(room) && role.IsInhabitant)
                (info.Positon, info.Rotaion) = (Ground.InSpace(HostsPlace), new Vector3 { Y = 195 });
        };
    }

    void Settle()
    {
        if (_areSettled)
            return;
        _areSettled = true;
        var levels = Tables.Rows<Config_Scene>().Where(row => row.SceneType == ZqSceneType.CustomSceneFight).ToList();
        var town = World.Feature<Town>();
        foreach (var (number, role) in Roles.Inhabitants.Index())
        {
            Furnish(role, number);
            // Steps of seven spread neighbours in number over the town: with 20 houses, numbers 0
            // to 3 get houses 1, 8, 15 and 2.
            town.HandOver(town.Houses[(number * 7 + 1) % town.Houses.Count], role);
            if (number < 3)
                role.Of<SceneBuilder>().Scenes.Add(Build(new CustomScene(role, levels[number % levels.Count].UID), number + 1, "Can you catch them all?"));
        }
        // Official scenes have no owner and are not among those that Publish goes through, so they
        // keep the endless PublishedUntil from Build.
        World.Feature<CustomScenes>().Official.AddRange(levels.Select((level, number) => Build(new CustomScene(null, level.UID), number, level.SceneDes)));
        World.DayChanged += Publish;
        // Must follow the loop, as it sets the end only for scenes that are already there.
        Publish();
    }

    void Publish()
    {
        foreach (var scene in Roles.Inhabitants.SelectMany(role => role.Of<SceneBuilder>().Scenes))
            scene.PublishedUntil = Clock.Now.AddDays(1);
    }

    void Furnish(Role role, int number)
    {
        var (home, words) = (role.Of<Home>(), _words[number % _words.Length]);
        // The loop relies on Raise to lift the level. The line after it needs at least one halidom
        // by then, since a remainder by a count of 0 throws.
        while (home.Level < 3)
            Homes.Raise(role);
        home.Halidoms[number % home.Halidoms.Count].IsEquipped = true;
        (home.Description, home.Address) = (words.Description, words.Address);
        home.Labels.Add((Roles.Inhabitants[(number + 1) % Roles.Inhabitants.Count], words.Label, Clock.Seconds - 7200));
        var plants = Tables.Rows<Config_Plant>();
        // Two gardens, each also mirrored, give four looks: numbers 0 and 1 use them as written, 2
        // and 3 with x and heading negated, so that -3.5 becomes 3.5 and 110 becomes -110.
        int side = number % 4 < 2 ? 1 : -1;
        foreach (var (id, x, z, angle) in _gardens[number % _gardens.Length])
        {
            var (row, at) = (Tables.Row<Config_Furniture>(id)!, new Vector2(x * side, z));
            // Father is sought before the piece is added, so it cannot find itself, and a table
            // has to be listed before what stands on it. Comparing places exactly works because
            // both come from the same numbers. RipeAt is not set, so these plants can be picked at
            // once.
            home.Pieces.Add(new Furniture
            {
                Guid = World.NewGuid(),
                Row = row,
                At = at,
                Angle = angle * side,
                Father = home.Pieces.Find(table => table.At == at),
                Plant = row.Kind == FurnitureKind.Planter ? plants[home.Pieces.Count % plants.Count] : null,
            });
        }
    }

    CustomScene Build(CustomScene scene, int number, string description)
    {
        (scene.Description, scene.Mode) = (description, number % 2 == 0 ? CustomScene.Stroll : CustomScene.Race);
        (scene.PublishedAt, scene.PublishedUntil) = (Clock.Now, DateTimeOffset.MaxValue);
        // Official units have quality 1. Those of the first three inhabitants, built with numbers
        // 1, 2 and 3, have quality 2, 3 and 1.
        scene.Units.AddRange(_hunts[number % _hunts.Length].Select(unit => new CustomUnit
        {
            Guid = World.NewGuid(),
            Row = Tables.Row<Config_CustomUnit>(unit.Id)!,
            Quality = scene.Owner == null ? 1 : 1 + number % 3,
            At = new Vector2(unit.X, unit.Z),
            Angle = unit.Angle,
        }));
        return scene;
    }
}
