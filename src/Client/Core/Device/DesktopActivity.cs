using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>
/// A desktop in the place of a phone: it has a browser and a clipboard, but neither messengers nor a payment page. What is shared lies on the
/// clipboard, and the player is told.
/// </summary>
public sealed class DesktopActivity : IHostActivity
{
    public void Call(string method, params object[] args)
    {
        switch (method, args)
        {
            case ("CopyTextToClipboard", [string text]):
                World.Current.Input.Clipboard = text;
                break;
            case ("LoadWebApp", [string address]):
                World.Current.Application.OpenWebPage(address);
                break;
            case ("OnWechatShare", [bool, byte[], string, string title, string address, string]):
                Share(title, address);
                break;
            case ("OnWechatUrlShare", [bool, byte[], string title, string address, string]):
                Share(title, address);
                break;
            case ("StartPweStatic", _):
                Tell("Payments are not possible on this device.");
                break;
            // Nothing that was downloaded is started here; the one who fetched a package tells the player where it lies.
            case ("OnScreenAdaptation" or "GetIMEICode" or "InstallApk", _):
                break;
            case (_, [string address, string content, string]):
                Share(content, address);
                break;
            default:
                Log.Error($"This device has no \"{method}\"");
                break;
        }
    }

    public string CallText(string method) => "";

    static void Share(string text, string address)
    {
        World.Current.Input.Clipboard = $"{text} {address}".Trim();
        Tell("Copied. Paste it wherever you want to share it.");
    }

    static void Tell(string text) => NylUiMgr.Instance.Show(ViewIds.Tip, text);
}
