/*
 * Checks how the client deals with the device and the web: choosing an identifier, signing
 * requests, reporting steps, paying, finding its address and opening pages. The tests start a
 * client with ClientFixture, bring it to the login and call the static entry points that scripts
 * use or the handler itself. Advertiser and Phone take the place of the platform, and Service is a
 * local web listener that records the fields it receives. The platform objects are static, so
 * those set for identifier tests must be in place before the client starts, and Dispose puts the
 * former ones back.
 */
using System.Web;
using Oxnyl.Client;
using Oxnyl.Engine;
using Oxnyl.Server;
using Xunit;

namespace Oxnyl.Tests.Core;

public sealed class DeviceTests : IDisposable
{
    /// <summary>
    /// Counts as no identifier: the rows that pass it expect the next source to be chosen.
    /// </summary>
    const string Unwanted = "00000000-0000-0000-0000-000000000000";

    /// <summary>
    /// Read when the test object is made, before a test can replace the static values.
    /// </summary>
    readonly (IHostActivity, IAttribution) _before = (NetMobileHandler.androidTools, NetMobileHandler.Attribution);

    static NetMobileHandler Device => NylSingle.GetSingle<NetMobileHandler>()!;

    public void Dispose()
    {
        (NetMobileHandler.androidTools, NetMobileHandler.Attribution) = _before;
        // The address would otherwise still point to a listener that has been closed, and later
        // tests would report to it.
        WebServices.Current.BehaviourUrl = "";
    }

    /// <summary>
    /// The sources are tried in the order Google, Amazon, the attribution's own id and then the
    /// engine. In the second row Google is empty, so "shop" wins although "number 77" is there too.
    /// A null identifier means that the value cannot be known beforehand, and then just its kind
    /// and its constancy are checked.
    /// </summary>
    [Theory]
    [InlineData("ad", "shop", "number 77", "ad", DeviceIdentifier.Google)]
    [InlineData("", "shop", "number 77", "shop", DeviceIdentifier.Amazon)]
    [InlineData(Unwanted, "", "number 77", "number 77", DeviceIdentifier.Attribution)]
    [InlineData(Unwanted, Unwanted, "", null, DeviceIdentifier.Engine)]
    public void A_device_is_known_by_the_best_identifier_that_is_its_own(string google, string amazon, string own, string? identifier, DeviceIdentifier kind)
    {
        NetMobileHandler.Attribution = new Advertiser(google, amazon, own);
        string first;
        string folder;
        using (var game = new ClientFixture())
        {
            game.RunToLogin();
            Assert.Equal(kind, Device.DeviceType);
            first = Device.Identifier;
            folder = game.UserFolder;
            Assert.Equal(identifier ?? first, first);
            // The identifier must not appear in the log.
            Assert.DoesNotContain(game.Lines, line => line.Contains(first));
        }
        // A second client on the same user folder stands for a restart, after which the identifier
        // has to be the same.
        using var again = new ClientFixture(userFolder: folder);
        again.RunToLogin();
        Assert.Equal(first, Device.Identifier);
    }

    [Fact]
    public void Requests_are_signed_with_what_is_never_sent()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        using var service = new Service();
        WebServices.Current.RequestSecret = "0123456789abcdef";
        NylCoreSetting.SetPlayerString("LoginToken", "secret token");
        var answers = new List<string>();
        // The messages contain an ampersand, so they come back whole only if they are escaped on
        // the way.
        NylLuaUtils.OnSendPostUrl(service.Address, "a & b", answers.Add);
        NylLuaUtils.OnSendSignUrl(service.Address, "c & d", answers.Add);
        game.RunUntil(() => answers.Count == 2);
        foreach (string message in (string[])["a & b", "c & d"])
        {
            var sent = service.Seen.Single(fields => fields["msg"] == message);
            // The proof is a hash over the user id 0, the hashed request secret and the login
            // token. The signature hashes that proof with the id, the unescaped message and the
            // time that was sent, so the test can compute it again from the received fields
            // without the secret or token being among them.
            string proof = ZqTools.SHA5Value($"0:{ZqTools.SHA5Value("0123456789abcdef")}:secret token");
            Assert.Equal(ZqTools.SHA5Value($"{proof}&0&{message}&{sent["time"]}"), sent["sign"]);
            Assert.Equal("0", sent["uid"]);
        }
        NylLuaUtils.OnSendPostUrl(service.Address, null, answers.Add);

        // With the service closed the payment request gets no answer, and the test waits for the
        // log line that contains its address. That line must hold neither the signature nor the
        // phone number. The using declaration disposes the service a second time, so the listener
        // must bear that.
        service.Dispose();
        NylLuaUtils.OnMobilePay(service.Address, 2, 7, 9, "shop", 100, "m", "555-0100", "Ann", "ann@example.com");
        game.RunUntil(() => game.Lines.Any(line => line.Contains("url->")));
        Assert.DoesNotContain(game.Lines, line => line.Contains("sign=") || line.Contains("555-0100"));
        // Still two, so the request with a null message has not called back.
        Assert.Equal(2, answers.Count);
    }

    [Fact]
    public void Reports_of_a_start_arrive_in_their_order()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        using var service = new Service();
        WebServices.Current.BehaviourUrl = service.Address;
        string[] steps = [.. Enumerable.Range(1, 20).Select(step => step.ToString())];
        // The twenty reports are started without waiting for one another, so their order on
        // arrival depends on the client sending them in turn.
        Array.ForEach(steps, step => NylLuaUtils.OnSendInitial(int.Parse(step)));
        game.RunUntil(() => service.Seen.Count == steps.Length);
        Assert.Equal(steps, service.Seen.Select(fields => fields["behavior"]));
    }

    [Fact]
    public void A_payment_order_opens_the_devices_page()
    {
        var phone = new Phone();
        NetMobileHandler.androidTools = phone;
        using var game = new ClientFixture();
        game.RunToLogin();
        // Drops whatever the start itself has asked of the device, so that the counts below
        // concern the orders alone.
        phone.Calls.Clear();
        // An order without a message and a text that is not JSON must both be passed over without
        // an exception or a call to the device.
        Device.OnMobilePay(0, """{"code":"0","error_msg":"","pay_channel":1}""");
        Device.OnMobilePay(0, "no order");
        Assert.Empty(phone.Calls);
        // The order is JSON kept as a string inside JSON, so it has to be parsed twice. From it
        // come the T1 and 4.5 at the start of the call and the card at its end.
        Device.OnMobilePay(0, """{"pay_channel":2,"msg":"{\"txnid\":\"T1\",\"amount\":4.5,\"pay_mode\":\"card\"}"}""");
        Assert.StartsWith("StartPweStatic T1 4.5 ", Assert.Single(phone.Calls));
        Assert.EndsWith(" card", phone.Calls[0]);
        // This request must not reach the device, so the count stays at one.
        Device.OnTelegramAndWhatsAppShare("InstallApk", "/tmp/x", "", "", true);
        Assert.Single(phone.Calls);
    }

    [Fact]
    public void A_login_goes_on_when_nobody_knows_the_devices_address()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        // Nothing is expected to listen on this local port, so the lookup fails. The address is
        // empty while the lookup is under way and becomes the loopback address afterwards.
        NylConfigProvider.Dict.GetConf("ExtenalIp")!.Chs = "http://127.0.0.1:1/";
        NylIpConfig.GetExtenalIpAddress();
        Assert.Equal("", NylIpConfig.Ip);
        game.RunUntil(() => NylIpConfig.Ip == "127.0.0.1");
    }

    [Fact]
    public void Web_pages_open_beside_the_game_and_nothing_else_does()
    {
        using var game = new ClientFixture();
        game.RunToLogin();
        var opened = new List<Uri>();
        game.World.Application.PageOpener = opened.Add;
        int finished = 0;
        NylLuaUtils.OnGotoWebUrl("https://example.com/help", true, () => finished++);
        NylLuaUtils.OnGotoWebUrl("", false, null);
        NylLuaUtils.OnGotoWebUrl("file:///etc/passwd", true, () => finished++);
        // Neither the empty address nor the file address may open a page, and the refused one must
        // not report that it has finished either. That leaves one page and one callback from three
        // calls.
        Assert.Equal((1, "https://example.com/help"), (finished, Assert.Single(opened).AbsoluteUri));

        string link = "";
        NylLuaUtils.GoToPageUrl("https://example.com/pay", "https://example.com", true, sent => link = sent);
        Assert.Equal("https://example.com/pay", opened[^1].AbsoluteUri);
        // Plays the part of the page sending a link with an app's scheme. The link must go to the
        // callback given to GoToPageUrl as it stands.
        NetWebView.WebView!.Object.GetComponentBelow<WebPanel>()!.Message!("weixin://wap/pay?order=1");
        Assert.Equal("weixin://wap/pay?order=1", link);
        Assert.Equal(1, finished);
    }

    sealed record Advertiser(string Google, string AmazonAdId, string DeviceId) : IAttribution
    {
        public string ClickLabel => "";

        /// <summary>
        /// Answers within the call, so the Google id is known without running a frame.
        /// </summary>
        public void GetGoogleAdId(Action<string> answer) => answer(Google);
    }

    sealed class Phone : IHostActivity
    {
        public List<string> Calls { get; } = [];

        /// <summary>
        /// Writes a call as one line, the method first and then its arguments separated by spaces.
        /// The invariant culture keeps 4.5 from turning into 4,5 on some machines.
        /// </summary>
        public void Call(string method, params object[] args) => Calls.Add(string.Join(' ', [method, .. args.Select(arg => FormattableString.Invariant($"{arg}"))]));

        public string CallText(string method) => "";
    }

    /// <summary>A web service that notes the fields of each request.</summary>
    sealed class Service : IDisposable
    {
        readonly WebListener _listener;

        public Service() => _listener = new WebListener(Answer, _ => { }, Wait.Limit);

        public string Address => _listener.Address + "/ask";

        public List<System.Collections.Specialized.NameValueCollection> Seen { get; } = [];

        public void Dispose() => _listener.DisposeAsync().AsTask().Wait();

        HttpResponseMessage Answer(HttpRequestMessage request)
        {
            using var body = new StreamReader(request.Content!.ReadAsStream());
            // A POST carries its fields in the body, other requests in the query. ParseQueryString
            // ignores the leading question mark and undoes the escaping.
            string fields = request.Method == HttpMethod.Post ? body.ReadToEnd() : request.RequestUri!.Query;
            // A List does not bear additions from several threads at once, and requests may
            // overlap.
            lock (Seen)
                Seen.Add(HttpUtility.ParseQueryString(fields));
            return new() { Content = new StringContent("ok") };
        }
    }
}
