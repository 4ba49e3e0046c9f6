using Oxnyl.Engine;

namespace Oxnyl.Desktop;

/// <summary>
/// What whoever starts the program may set: as <c>--name=value</c>, or in the environment as OXNYL_NAME. The names are those of the properties.
/// </summary>
sealed class Settings
{
    public int Width { get; private set; } = 1280;

    public int Height { get; private set; } = 720;

    /// <summary>The player's own files: settings, updates.</summary>
    public string UserFolder { get; private set; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Oxnyl");

    public static Settings Read(string[] args)
    {
        var settings = new Settings();
        foreach (var property in typeof(Settings).GetProperties())
        {
            string argument = $"--{property.Name}=";
            string? value = Array.Find(args, arg => arg.StartsWith(argument, StringComparison.OrdinalIgnoreCase))?[argument.Length..]
                ?? Environment.GetEnvironmentVariable($"OXNYL_{property.Name.ToUpperInvariant()}");
            if (value != null)
                property.SetValue(settings, Convert.ChangeType(value, property.PropertyType));
        }
        return settings;
    }

    public Application CreateApplication() => new(
        Path.Combine(AppContext.BaseDirectory, "Data"), UserFolder,
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Oxnyl"));
}
