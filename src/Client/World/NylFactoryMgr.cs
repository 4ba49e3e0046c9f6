namespace Oxnyl.Client;

/// <summary>Makes the units of a scene and finds them by their server number.</summary>
public static class NylFactoryMgr
{
    static readonly string[] numbers = new string[100];

    /// <summary>Prepares the texts of 0 to 99, which are shown all the time.</summary>
    public static void OnMakerNumber()
    {
        for (int i = 0; i < numbers.Length; i++)
            numbers[i] = i.ToString();
    }
}
