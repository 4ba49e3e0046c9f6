using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.Client;

/// <summary>Deciphers the version record and the scripts. Main thread only.</summary>
public static class NylDataAes
{
    static readonly Aes decipher = Aes.Create();

    /// <summary>The key of this build; empty until the launcher has read the boot record.</summary>
    public static byte[] NormalKey { get; private set; } = [];

    public static void OnInitKey(string key) => OnInitKey(Encoding.UTF8.GetBytes(key));

    public static void OnInitKey(byte[] key) => NormalKey = key;

    /// <exception cref="CryptographicException">The key is wrong, or the bytes are damaged.</exception>
    public static byte[] AesDecrypt(byte[] bytes) => AesDecrypt(bytes, NormalKey);

    public static byte[] AesDecrypt(ReadOnlySpan<byte> bytes, byte[] key)
    {
        decipher.Key = key;
        return decipher.DecryptEcb(bytes, PaddingMode.PKCS7);
    }
}
