using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>The channels: who hears a line, and what its links may say.</summary>
public sealed class ChatChannels : Feature
{
    /// <summary>So many lines a player may say in so much time.</summary>
    const int MostLines = 10;

    static readonly TimeSpan _breath = TimeSpan.FromSeconds(10);

    long _lastLine;

    public ChatChannels(GameWorld world)
        : base(world)
    {
        Base.On<ChatSync>(MsgId.CbChat, Speak);
        Roles.LoggedIn += Welcome;
    }

    /// <summary>A line from the game itself.</summary>
    public void Announce(ZqChatChannelType channel, string text, IEnumerable<Role> hearers) => Deliver(null, channel, new() { Text = text }, hearers);

    /// <summary>A line in a role's name; its links are checked like any other's.</summary>
    public Enum? Say(Role speaker, ZqChatChannelType channel, PbChatContentInfo? said)
    {
        var hearers = channel switch
        {
            ZqChatChannelType.World or ZqChatChannelType.TeamBuild => Roles.Playing,
            ZqChatChannelType.Current => speaker.Room?.Players.Select(player => player.Role!),
            ZqChatChannelType.Family => Guild.Of(speaker)?.Members,
            ZqChatChannelType.Team => Team.Of(speaker)?.Roles,
            _ => null,
        };
        if (hearers == null)
        {
            return channel switch
            {
                ZqChatChannelType.Family => SocialError.NoGuild,
                ZqChatChannelType.Team => SocialError.NoTeam,
                _ => SocialError.ClosedChannel,
            };
        }
        if (World.Feature<ChatLinks>().Vouch(speaker, said) is not { } content)
            return SocialError.NothingSaid;
        content.Text += ChatLinks.AsText(content);
        Deliver(speaker, channel, content, hearers.Where(hearer => !Contacts.Shuns(hearer, speaker)));
        return null;
    }

    /// <summary>An inhabitant speaks first, so that one who plays alone has a name to click.</summary>
    void Welcome(Role role)
    {
        if (!Contacts.Shuns(role, Roles.Inhabitants[0]))
            Deliver(Roles.Inhabitants[0], ZqChatChannelType.World, new() { Text = "Ahoy! [1] Click my name if you look for a friend." }, [role]);
        Announce(ZqChatChannelType.System, "Welcome to the reef! Press Enter to chat.", [role]);
    }

    void Speak(Call call, ChatSync request) =>
        call.ShowIfRefused(MustPause(call.Role) ? GameError.TooSoon : Say(call.Role, (ZqChatChannelType)request.Channel, request.Content));

    /// <summary>Strangers have to read it too, so nobody talks without end.</summary>
    bool MustPause(Role speaker)
    {
        var speech = speaker.Of<Speech>();
        if (Clock.Now >= speech.Since + _breath)
            (speech.Since, speech.Lines) = (Clock.Now, 0);
        return ++speech.Lines > MostLines;
    }

    void Deliver(Role? speaker, ZqChatChannelType channel, PbChatContentInfo content, IEnumerable<Role> hearers)
    {
        var line = new ChatSync
        {
            Channel = (int)channel,
            SendGuid = speaker?.Guid ?? 0,
            SendNick = speaker?.Name ?? "",
            SendHeroId = speaker?.RoleType ?? 0,
            SendTime = Clock.Seconds,
            CopyId = speaker?.Room?.CopyId ?? 0,
            Content = content,
            Index = ++_lastLine,
        };
        foreach (var hearer in hearers)
            hearer.Push(channel == ZqChatChannelType.Current ? MsgId.CcChatSync : MsgId.CbChat, line);
    }

    sealed class Speech
    {
        public DateTimeOffset Since;
        public int Lines;
    }
}
