using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Shows web pages, with the <see cref="WebPanel"/> that stands below it.</summary>
public sealed class NetWebView : Component
{
    WebPanel? browser;

    /// <summary>The one that was made last.</summary>
    public static NetWebView? WebView { get; private set; }

    /// <summary>Loads a page and shows it when it is there.</summary>
    public void GoToUrl(string url, Action? action)
    {
        if (!browser.Exists())
            return;
        NylUiMgr.Instance.Show(ViewIds.Waiting);
        browser.Finished = hasPage =>
        {
            NylUiMgr.Instance.Hide(ViewIds.Waiting);
            if (!hasPage)
                return;
            browser.Show();
            action?.Invoke();
        };
        browser.Load(url);
    }

    /// <summary>Shows a page at once. The links of another program that it opens go to the callback.</summary>
    public void GoToPageUrl(string url, string referer, Action<string>? action)
    {
        if (!browser.Exists())
            return;
        browser.Finished = null;
        browser.Message = link => action?.Invoke(new Uri(link).AbsoluteUri);
        browser.Load(url);
        browser.Show();
    }

    /// <summary>A page in the player's browser is his to close.</summary>
    public void CloseView() => Log.Info("CloseView");

    protected override void OnCreated()
    {
        WebView = this;
        browser = Object.GetComponentBelow<WebPanel>(includeInactive: true);
    }
}
