/*
 * Finds the device's own address and turns addresses into city names. GetExtenalIpAddress starts
 * the routine LookUp, which sets Ip; the login polls Ip until it is no longer empty. GetIP,
 * GetCityByIp and GetIpCity instead hold up their caller while Fetch waits, and turn the failures
 * that IsFailure names into a fallback.
 */
using System.Collections;
using System.Text;
using System.Text.Json;
using System.Text.RegularExpressions;
using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Looks up the address by which the internet knows this device, and the city of an address.</summary>
public static partial class NylIpConfig
{
    const string Loopback = "127.0.0.1";

    /// <summary>A login waits for the look-up, so that it must end.</summary>
    const float Patience = 5;

    /// <summary>
    /// Number of the newest look-up; an older routine sees that its own number differs and leaves
    /// Ip alone.
    /// </summary>
    static int lookUps;

    /// <summary>Null before the first look-up and empty during one.</summary>
    public static string? Ip { get; private set; }

    public static void GetExtenalIpAddress()
    {
        Ip = "";
        NylSingle.StartCoroutine?.Invoke(LookUp(++lookUps));
    }

    /// <summary>The address from a public service, at once.</summary>
    [ForOthers]
    public static string GetIP()
    {
        try
        {
            // Takes the first match in the answer. An answer without one gives "", while a failed
            // fetch gives the loopback address.
            return AddressPattern().Match(Fetch(WebServices.Current.AddressEchoUrl + "/cityjson?ie=utf-8", 30)).Value;
        }
        catch (Exception e) when (IsFailure(e))
        {
            return Loopback;
        }
    }

    /// <summary>
    /// Both ends of the range count. One such letter is enough, and an empty text gives false.
    /// </summary>
    [ForOthers]
    public static bool HasChinese(string str) => str.Any(letter => letter is >= '\u4e00' and <= '\u9fa5');

    /// <summary>
    /// Gives "province.city" as the first service spells them. A failure, or an empty city, leads
    /// on to GetIpCity.
    /// </summary>
    [ForOthers]
    public static string GetCityByIp(string ip)
    {
        try
        {
            var services = WebServices.Current;
            string address = $"{services.CityUrl}/location/ip?ak={Uri.EscapeDataString(services.CityKey)}&ip={Uri.EscapeDataString(ip)}";
            using var answer = JsonDocument.Parse(Fetch(address, 30));
            var detail = answer.RootElement.GetProperty("content").GetProperty("address_detail");
            if (detail.GetProperty("city").GetString() is { Length: > 0 } city)
                return $"{detail.GetProperty("province").GetString()}.{city}";
        }
        catch (Exception e) when (IsFailure(e))
        {
            // The second service is asked.
        }
        return GetIpCity(ip);
    }

    public static string GetIpCity(string strIp)
    {
        try
        {
            // Waits 2 seconds at most, as it may follow a wait of 30 in GetCityByIp.
            using var answer = JsonDocument.Parse(Fetch($"{WebServices.Current.SecondCityUrl}/service/getIpInfo.php?ip={Uri.EscapeDataString(strIp)}", 2));
            var data = answer.RootElement.GetProperty("data");
            return $"{data.GetProperty("region").GetString()}省.{data.GetProperty("city").GetString()}市";
        }
        catch (Exception e) when (IsFailure(e))
        {
            return "未知城市";
        }
    }

    [GeneratedRegex(@"\d{1,3}\.\d{1,3}\.\d{1,3}\.\d{1,3}")]
    private static partial Regex AddressPattern();

    static IEnumerator LookUp(int number)
    {
        // Whoever starts the game sets the address of the service while it starts.
        yield return null;
        var request = WebRequest.Get(NylLuaUtils.GetDicValue("ExtenalIp"), Patience, sizeLimit: 1024);
        yield return request;
        // With a second look-up under way, lookUps is 2 and the routine numbered 1 ends here.
        if (number != lookUps)
            yield break;
        if (request.Error != null)
            Log.Error($"The address of this device is not known: {request.Error}");
        // Never left empty at this point, even after a failure, because the login would go on
        // waiting.
        Ip = request.Error == null && request.Text.Length > 0 ? request.Text : Loopback;
    }

    static string Fetch(string address, float seconds)
    {
        if (!WebRequest.IsWebAddress(address))
            throw new HttpRequestException("the address is not an http or https address");
        using var client = new HttpClient { Timeout = TimeSpan.FromSeconds(seconds), MaxResponseContentBufferSize = 1 << 20 };
        // GetResult throws the task's own exception, not an AggregateException, which IsFailure
        // would not recognise. An answer over 1 << 20 (1,048,576) bytes throws
        // HttpRequestException, and a timeout an OperationCanceledException.
        return Encoding.UTF8.GetString(client.GetByteArrayAsync(address).GetAwaiter().GetResult());
    }

    /// <summary>
    /// A missing JSON property throws KeyNotFoundException, a value of the wrong kind
    /// InvalidOperationException. Whatever is not listed reaches the caller.
    /// </summary>
    static bool IsFailure(Exception e) => e is HttpRequestException or OperationCanceledException or JsonException or KeyNotFoundException or InvalidOperationException;
}
