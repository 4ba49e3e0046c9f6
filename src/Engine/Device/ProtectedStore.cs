using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.Engine;

/// <summary>
/// Credentials, enciphered under a key of this installation that lies in a folder of its own: a copied settings folder gives nothing away.
/// </summary>
public sealed class ProtectedStore(string folder, string keyFolder)
{
    const int NonceSize = 12, TagSize = 16;

    readonly Preferences _values = new(Path.Combine(folder, "protected.json"));
    readonly string _keyPath = Path.Combine(keyFolder, "installation.key");
    byte[]? _key;

    /// <summary>Takes the place of the values where there is no key.</summary>
    readonly Dictionary<string, string> _unsaved = [];

    /// <summary>The value, or "" when there is none or when it was written by another installation.</summary>
    public string Get(string name)
    {
        if (Key.Length == 0)
            return _unsaved.GetValueOrDefault(name, "");
        string stored = _values.GetString(name);
        if (stored.Length == 0)
            return "";
        try
        {
            var bytes = Convert.FromBase64String(stored).AsSpan();
            var text = new byte[bytes.Length - NonceSize - TagSize];
            using var aes = new AesGcm(Key, TagSize);
            aes.Decrypt(bytes[..NonceSize], bytes[(NonceSize + TagSize)..], bytes.Slice(NonceSize, TagSize), text, Encoding.UTF8.GetBytes(name));
            return Encoding.UTF8.GetString(text);
        }
        catch (Exception e) when (e is CryptographicException or FormatException or OverflowException or ArgumentException)
        {
            Log.Warning($"The protected value \"{name}\" cannot be read by this installation and is ignored");
            return "";
        }
    }

    public void Set(string name, string value)
    {
        if (Key.Length == 0)
        {
            _unsaved[name] = value;
            return;
        }
        var text = Encoding.UTF8.GetBytes(value);
        var bytes = new byte[NonceSize + TagSize + text.Length];
        var nonce = bytes.AsSpan(0, NonceSize);
        RandomNumberGenerator.Fill(nonce);
        using var aes = new AesGcm(Key, TagSize);
        aes.Encrypt(nonce, text, bytes.AsSpan(NonceSize + TagSize), bytes.AsSpan(NonceSize, TagSize), Encoding.UTF8.GetBytes(name));
        _values.Set(name, Convert.ToBase64String(bytes));
    }

    public void Delete(string name)
    {
        if (Key.Length == 0)
            _unsaved.Remove(name);
        else
            _values.Delete(name);
    }

    /// <summary>Empty when it or the values cannot be read: they stay as they are, and what is set holds for this run only.</summary>
    byte[] Key => _key ??= ReadOrCreateKey();

    byte[] ReadOrCreateKey()
    {
        if (!_values.Reload())
            return [];
        try
        {
            using var held = FileLock.Take(_keyPath + ".lock");
            if (PrivateFile.Read(_keyPath) is { Length: 32 } old)
                return old;
            byte[] key = RandomNumberGenerator.GetBytes(32);
            PrivateFile.Write(_keyPath, key);
            return key;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Protected values hold for this run only: {e.Message}");
            return [];
        }
    }
}
