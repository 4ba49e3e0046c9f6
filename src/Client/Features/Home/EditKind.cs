namespace ZqNetWork;

/// <summary>What an edit of furniture or of a custom scene's units does: its "anslysis".</summary>
static class EditKind
{
    public const int Delete = 0, Add = 1, Move = 2, Replace = 3;
}
