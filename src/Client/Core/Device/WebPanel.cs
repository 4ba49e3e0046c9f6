using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// Stands in a view for a web page, which the player's browser shows: the panel names the page, and its button opens it again.
/// </summary>
public sealed class WebPanel : Component
{
    string page = "";

    [Setting]
    public Text? AddressText { get; set; }

    [Setting]
    public Button? OpenButton { get; set; }

    [Setting]
    public Button? CloseButton { get; set; }

    /// <summary>Told whether the page could be loaded.</summary>
    public Action<bool>? Finished { get; set; }

    /// <summary>Told of the page's links to another program.</summary>
    public Action<string>? Message { get; set; }

    public void Load(string address)
    {
        page = WebRequest.IsWebAddress(address) ? address : "";
        if (AddressText.Exists())
            AddressText.Content = page.Length > 0 ? new Uri(page).Host : "";
        Finished?.Invoke(page.Length > 0);
    }

    public void Show()
    {
        Object.IsActive = true;
        Open();
    }

    public void Close() => Object.IsActive = false;

    protected override void OnCreated()
    {
        Object.IsActive = false;
        if (OpenButton.Exists())
            OpenButton.Clicked.Add(Open);
        if (CloseButton.Exists())
            CloseButton.Clicked.Add(Close);
    }

    void Open()
    {
        if (page.Length > 0)
            World.Current.Application.OpenWebPage(page);
    }
}
