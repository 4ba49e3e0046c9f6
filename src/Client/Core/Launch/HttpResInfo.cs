namespace Oxnyl.Client;

/// <summary>An archive of resources to fetch.</summary>
/// <param name="url">Its address.</param>
/// <param name="savePath">The folder that it is downloaded to.</param>
/// <param name="fileName">Its own name.</param>
/// <param name="md5Value">What it must add up to; null when that is not known.</param>
public readonly record struct HttpResInfo(string url, string savePath, string fileName, string? md5Value)
{
    public string filePath => Path.Combine(savePath, fileName);
}
