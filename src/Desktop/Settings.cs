using System.Text.Json;
using Oxnyl.Engine;

namespace Oxnyl.Desktop;

/// <summary>
/// What whoever starts the program may set: as <c>--name=value</c>, or in the environment as OXNYL_NAME. The names are those of the properties.
/// </summary>
public sealed class Settings
{
    public int Width { get; init; } = 1280;

    public int Height { get; init; } = 720;

    /// <summary>The player's own files: settings, updates.</summary>
    public string UserFolder { get; init; } =
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Oxnyl");

    /// <summary>The login server, as "host:port". Without one the program starts a server of its own.</summary>
    public string LoginHost { get; init; } = "";

    /// <summary>Updates for the program's own server to give out: a folder with "zipfiles.txt" and the archives that it lists.</summary>
    public string Updates { get; init; } = "";

    /// <exception cref="FormatException">A value does not fit its setting, or there is no such setting.</exception>
    public static Settings Read(string[] args)
    {
        var settings = new Settings();
        var properties = typeof(Settings).GetProperties();
        foreach (var property in properties)
        {
            if (Environment.GetEnvironmentVariable($"OXNYL_{property.Name.ToUpperInvariant()}") is { } value)
                Set(property, value);
        }
        foreach (string arg in args)
        {
            int end = arg.IndexOf('=');
            var property = end < 0 ? null : Array.Find(properties, property => arg[..end].Equals("--" + property.Name, StringComparison.OrdinalIgnoreCase));
            if (property == null)
            {
                string known = string.Join(", ", properties.Select(one => $"--{JsonNamingPolicy.CamelCase.ConvertName(one.Name)}="));
                throw new FormatException($"There is no setting {arg}. Settings: {known}");
            }
            Set(property, arg[(end + 1)..]);
        }
        return settings;

        void Set(System.Reflection.PropertyInfo property, string value)
        {
            try
            {
                object converted = Convert.ChangeType(value, property.PropertyType);
                if (converted is < 0 || value == "" && property.Name == nameof(UserFolder))
                    throw new FormatException();
                property.SetValue(settings, converted);
            }
            catch (Exception e) when (e is FormatException or OverflowException)
            {
                throw new FormatException($"{property.Name} cannot be \"{value}\"", e);
            }
        }
    }

    public Application CreateApplication() => new(
        Path.Combine(AppContext.BaseDirectory, "Data"), UserFolder,
        Path.Combine(Environment.GetFolderPath(Environment.SpecialFolder.ApplicationData, Environment.SpecialFolderOption.DoNotVerify), "Oxnyl"));
}
