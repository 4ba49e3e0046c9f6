namespace Oxnyl.Client;

/// <summary>The price of signing in for a missed day.</summary>
[Table(4)]
public sealed class Config_AdditionalSignInCost : ConfigRow<Config_AdditionalSignInCost>
{
    public int ID, ExtraSignInCount, ExtraSignInCost;
}
