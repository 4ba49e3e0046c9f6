using Oxnyl.Client;

namespace Oxnyl.Server;

/// <summary>What a role has of a home. It is there before he has bought one, at level 0: he may follow others all the same.</summary>
public sealed class Home
{
    /// <summary>The one type of land that there is: the garden before the house.</summary>
    public const int Garden = 1;

    /// <summary>Presents add to the charm up to this.</summary>
    const int MostPresentCharm = 500;

    public int Level { get; set; }

    public bool IsBought => Level > 0;

    public string Description { get; set; } = "";

    public string Address { get; set; } = "";

    public House? House { get; set; }

    public List<Furniture> Pieces { get; } = [];

    public Dictionary<Config_Furniture, int> Store { get; } = [];

    public List<Halidom> Halidoms { get; } = [];

    /// <summary>The latest first.</summary>
    public List<Role> Visitors { get; } = [];

    public List<Role> Followed { get; } = [];

    /// <summary>Counts by giver and item.</summary>
    public Dictionary<Role, Dictionary<int, int>> Presents { get; } = [];

    public List<(Role Visitor, string Text, long Time)> Labels { get; } = [];

    public int Prosperity => Sum(row => row.Prosperity);

    public int Worth => Sum(row => row.Price);

    /// <summary>Of what visitors see.</summary>
    public int Charm => Pieces.Sum(piece => piece.Row.Prosperity) + (Equipped?.Charm ?? 0)
        + (int)Math.Min(MostPresentCharm, Presents.Values.Sum(given => given.Values.Sum(count => (long)count)));

    public Halidom? Equipped => Halidoms.Find(halidom => halidom.IsEquipped);

    public bool Has(HalidomSkill skill) => Equipped?.Skills.Contains(skill) == true;

    public Furniture? Find(long guid) => Pieces.Find(piece => piece.Guid == guid);

    public List<Furniture> StandingOn(Furniture table) => Pieces.FindAll(piece => piece.Father == table);

    int Sum(Func<Config_Furniture, int> value) =>
        (int)Math.Min(int.MaxValue, Pieces.Sum(piece => value(piece.Row)) + Store.Sum(stack => (long)value(stack.Key) * stack.Value));
}
