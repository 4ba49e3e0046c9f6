using System.Diagnostics;
using System.Numerics;
using Oxnyl.Client;
using Oxnyl.Engine;
using Xunit;

namespace Oxnyl.Tests.Ui;

/// <summary>A player who does whatever comes to his hands, and likes best what he has tried least. The server's clock keeps step with the game's.</summary>
sealed class Monkey(ClientFixture game, Random chance)
{
    /// <summary>Frames are what takes the time, so they are long.</summary>
    const float FrameSeconds = 0.1f;

    static readonly string[] _words =
    [
        "1", "2", "5", "10", "100", "500", "20000", "123456", "123456", "0", "-3", "99999999999999999999", "1.5", "Nemo", "Reef Riders", "AHOY", "100001", " ",
        "%s %d {0}", "<color=#f00>red", "<a href=x>[3]</a>", "小鱼🐟", "/", new('W', 300),
    ];

    static readonly ControlKeys[] _keys = [ControlKeys.Escape, ControlKeys.Escape, ControlKeys.Enter, ControlKeys.Enter, ControlKeys.Tab, ControlKeys.Backspace];

    /// <summary>The buttons that a player takes for a way out when Escape is none.</summary>
    static readonly string[] _waysOut = ["Close", "Leave", "Quick"];

    readonly Queue<string> _trail = [];

    /// <summary>How often each control was used.</summary>
    public Dictionary<string, int> Used { get; } = [];

    /// <summary>What he did last.</summary>
    public string Trail => string.Join('\n', _trail);

    /// <summary>Seconds of the game's time that he has played. Waiting for the servers takes as long as the machine makes it, and does not count.</summary>
    public double Played { get; private set; }

    Vector2 Window => game.World.Drawing.Device.Size;

    public void Act()
    {
        int lot = chance.Next(100);
        if (lot < 5)
            Press(Any(_keys));
        else if (lot < 11)
            Click(Note("a click", Within(new Rect(Vector2.Zero, Window))));
        else if (lot < 13)
            Drag(Note("a drag", Within(new Rect(Vector2.Zero, Window))));
        else if (lot < 16)
            Steer();
        else if (Choose() is var (control, pixel))
            Use(control, pixel);
        Run(chance.Next(2));
        // Now and then his hands are quicker than the servers.
        if (chance.Next(4) > 0)
            Wait(0.5, () => !Sight.IsBusy);
    }

    /// <summary>By Escape, by agreeing to what is asked then, and by the buttons that say that they lead out.</summary>
    public void GoToLobby()
    {
        Note("to the lobby");
        for (long start = Stopwatch.GetTimestamp(); !Sight.IsInLobby;)
        {
            var open = Sight.Controls().FindAll(Sight.CanReach);
            var way = open.Find(control => control.Name == "Confirm" && control.GetComponentAbove<Canvas>()?.Name == nameof(ZqUILayer.Popup))
                ?? open.Find(control => control.GetComponent<BackKey>() is { IsActive: true }) ?? open.Find(control => _waysOut.Contains(control.Name));
            if (way?.GetComponent<BackKey>() is { IsActive: true })
                Press(ControlKeys.Escape);
            else if (way != null)
                Click(Note(Sight.Describe(way), Sight.PixelsOf(way).Center));
            if (!Sight.IsInLobby && Stopwatch.GetElapsedTime(start) > Tests.Wait.Limit)
                Assert.Fail($"No way leads out of the views {string.Join(", ", Sight.ShownViews)} with {string.Join(", ", open.Select(Sight.Describe))} after\n{Trail}");
            Wait(0.04, () => false);
            Wait(0.5, () => !Sight.IsBusy);
        }
    }

    public void Note(string deed)
    {
        _trail.Enqueue($"  {Played:F1} {deed}");
        if (_trail.Count > 15)
            _trail.Dequeue();
    }

    Vector2 Note(string deed, Vector2 pixel)
    {
        Note($"{deed} at {pixel.X:F0}, {pixel.Y:F0}");
        return pixel;
    }

    /// <summary>Prices and counts change, and make no new button.</summary>
    static string KeyOf(SceneObject control) => string.Concat(Sight.Describe(control).Where(letter => !char.IsDigit(letter) && letter != ','));

    (SceneObject Control, Vector2 Pixel)? Choose()
    {
        foreach (var control in Sight.Controls().OrderBy(control => -Math.Log(1 - chance.NextDouble()) * Staleness(control)))
        {
            var pixel = Within(Sight.PixelsOf(control));
            if (Sight.ControlAt(pixel) == control)
                return (control, pixel);
        }
        return null;
    }

    /// <summary>He stays on a screen while there is something new on it.</summary>
    double Staleness(SceneObject control) =>
        Math.Pow(Used.GetValueOrDefault(KeyOf(control)) + (control.GetComponent<BackKey>() != null || control.Name == "mask" ? 3 : 1), 2);

    void Use(SceneObject control, Vector2 pixel)
    {
        string key = KeyOf(control);
        Used[key] = Used.GetValueOrDefault(key) + 1;
        Note(Sight.Describe(control), pixel);
        if (control.GetComponent<InputField>() is { } field)
            Fill(field, pixel);
        else if (control.GetComponent<IClickable>() == null && chance.Next(2) == 0)
            Drag(pixel);
        else
        {
            for (int clicks = chance.Next(10) == 0 ? 2 : 1; clicks > 0; clicks--)
                Click(pixel);
        }
    }

    void Fill(InputField field, Vector2 pixel)
    {
        Click(pixel);
        if (field.Exists() && chance.Next(4) > 0)
            field.Content = "";
        string word = Any(_words);
        Note($"types \"{word[..Math.Min(word.Length, 30)]}\"");
        game.Input.Type(word);
        Run(1);
        if (chance.Next(2) == 0)
            Press(ControlKeys.Enter);
    }

    /// <summary>The keys of a fight. He goes on holding the arrows.</summary>
    void Steer()
    {
        Note("steers");
        game.Input.Hold(new Vector2(chance.Next(-1, 2), chance.Next(-1, 2)));
        game.Input.Type(Any([" ", "1", "2", "3", "4", "5"]));
        Run(1);
    }

    void Press(ControlKeys key)
    {
        Note(key.ToString());
        game.Input.Press(key);
        Run(1);
    }

    void Click(Vector2 pixel)
    {
        Point(pixel, true);
        Point(pixel, false);
    }

    void Drag(Vector2 from)
    {
        var to = Within(new Rect(Vector2.Zero, Window));
        for (int i = 0; i <= 4; i++)
            Point(Vector2.Lerp(from, to, i / 4f), true);
        game.Input.Turn(chance.Next(-3, 4));
        Point(to, false);
    }

    void Point(Vector2 pixel, bool isDown)
    {
        game.Input.Point(pixel, isDown);
        Run(1);
    }

    void Run(int frames)
    {
        for (int i = 0; i < frames; i++)
            RunFrame();
        Played += frames * FrameSeconds;
    }

    /// <summary>Up to some seconds of the machine's time, and slowly enough for the game not to give up on its servers.</summary>
    void Wait(double seconds, Func<bool> condition)
    {
        for (long start = Stopwatch.GetTimestamp(); !condition() && Stopwatch.GetElapsedTime(start).TotalSeconds < seconds; Thread.Sleep(10))
            RunFrame();
    }

    void RunFrame()
    {
        game.World.RunFrame(FrameSeconds);
        game.Server.World.Hurry(TimeSpan.FromMilliseconds(Math.Round(FrameSeconds * 1000)));
    }

    Vector2 Within(Rect area) => area.Min + area.Size * new Vector2(0.05f + 0.9f * chance.NextSingle(), 0.05f + 0.9f * chance.NextSingle());

    T Any<T>(IReadOnlyList<T> all) => all[chance.Next(all.Count)];
}
