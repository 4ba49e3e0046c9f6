namespace Oxnyl.Client;

/// <summary>The views that several parts of the game open or ask for. One that a single class leads is named there.</summary>
static class ViewIds
{
    public const int Lobby = 1031;
    public const int Battle = 4031;
    public const int Prompt = 10031;
    public const int Tip = 21031;
    public const int Envelope = 36031;
    public const int Waiting = 41031;
    public const int PhoneLogin = 86031;
    public const int Update = 104031;
}
