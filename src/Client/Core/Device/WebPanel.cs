using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Stands in for a web page within the game: the player's browser shows it.</summary>
public sealed class WebPanel : Component
{
    string page = "";

    /// <summary>Told whether the page could be loaded.</summary>
    public Action<bool>? Finished { get; set; }

    /// <summary>Told of the page's links to another program.</summary>
    public Action<string>? Message { get; set; }

    public void Load(string address)
    {
        page = WebRequest.IsWebAddress(address) ? address : "";
        Finished?.Invoke(page.Length > 0);
    }

    public void Show()
    {
        if (page.Length > 0)
            World.Current.Application.OpenWebPage(page);
    }
}
