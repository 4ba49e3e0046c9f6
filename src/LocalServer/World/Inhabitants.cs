namespace Oxnyl.Server;

/// <summary>How the server's own players take part: they agree to everything, after a moment.</summary>
static class Inhabitants
{
    static readonly string[] _answers =
    [
        "Ahoy! Good to hear from you.",
        "I am only a bot, but I never miss a shoal.",
        "Small fish pay little, but often.",
        "Have you seen the leviathan in Coral Canyon?",
        "Our guild always has room for one more.",
    ];

    public static string Answer(GameWorld world) => _answers[world.Chance.Next(_answers.Length)];

    /// <summary>Does nothing for a role that has a player to decide for it.</summary>
    public static void Later(GameWorld world, Role role, Action act)
    {
        if (role.IsInhabitant)
            world.Clock.After(TimeSpan.FromSeconds(1.5), act);
    }
}
