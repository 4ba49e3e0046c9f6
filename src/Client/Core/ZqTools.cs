using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.Client;

/// <summary>Sums of texts and files, in lower-case hexadecimal digits.</summary>
public static class ZqTools
{
    public static string Md5String(string source) => Convert.ToHexStringLower(MD5.HashData(Encoding.UTF8.GetBytes(source)));

    /// <summary>"" when there is no such file.</summary>
    /// <exception cref="IOException">It cannot be read.</exception>
    public static string Md5File(string path)
    {
        if (!File.Exists(path))
            return "";
        try
        {
            using var file = File.OpenRead(path);
            return Convert.ToHexStringLower(MD5.HashData(file));
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            throw new IOException("md5file() fail, error:" + e.Message, e);
        }
    }

    /// <summary>SHA-256; "" for an empty text.</summary>
    public static string SHA5Value(string? value) =>
        string.IsNullOrEmpty(value) ? "" : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(value)));
}
