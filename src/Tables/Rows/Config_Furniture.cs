namespace Oxnyl.Client;

/// <summary>What a home is furnished with, and its halidoms.</summary>
[Table(20)]
public sealed class Config_Furniture : ConfigRow<Config_Furniture>
{
    public string Name;
    public FurnitureKind Kind;
    [PathOf(PathKind.Template)] public string Template;

    /// <summary>The ground that it takes, and the height at which somebody sits on it or something stands.</summary>
    public float Radius, Top;
    public int Seats, Prosperity, Price;

    /// <summary>From this level of the home on it can be had; a halidom comes with that level.</summary>
    public int HomeLevel;

    /// <summary>So many lie in the warehouse of a new home.</summary>
    public int FirstCount;
    public ClassMaterial[] Materials;

    public sealed class ClassMaterial
    {
        [IdOf<Config_Props>] public int Item;
        public int Count;
    }
}

public enum FurnitureKind
{
    Ornament,

    /// <summary>May stand on a table.</summary>
    Small,
    Table,
    Seat,
    Planter,
    Halidom,
}
