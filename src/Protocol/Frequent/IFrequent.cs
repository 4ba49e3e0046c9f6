namespace Oxnyl.Protocol;

/// <summary>
/// A message that comes many times a second. The parser would make new objects for its parts each time, so it keeps them for the next one that is
/// received. A part that did not come is still absent.
/// </summary>
interface IFrequent
{
    /// <summary>Sets a field that has a length. False leaves it to the parser, which also merges a part that comes in pieces.</summary>
    bool Take(int field, ReadOnlySpan<byte> content);
}
