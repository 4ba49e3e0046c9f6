namespace Oxnyl.Engine;

/// <summary>A file as it is: scripts, JSON, plain text.</summary>
public sealed class TextAsset(string name, byte[] bytes) : Asset(name)
{
    public byte[] Bytes => bytes;

    public string Text => System.Text.Encoding.UTF8.GetString(bytes);
}
