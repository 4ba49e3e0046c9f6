namespace Oxnyl.Client;

public static partial class NylLuaUtils
{
    /// <summary>An amount of gold as the table shows it.</summary>
    public static string GetMoneyText(long amount) => Money.Text(amount);

    /// <summary>Plays a row of the table of sounds.</summary>
    public static void PlaySound(int sound) => Pools.LoadPoolMgr<NylSoundPool>().OnAutoPlayAudio(sound);
}
