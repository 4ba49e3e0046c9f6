using System.Security.Cryptography;

namespace Oxnyl.Server;

/// <summary>All that is kept of a password: a salt, and the hash of both.</summary>
sealed class Password
{
    public const int Longest = 32;

    const int Rounds = 100_000;

    readonly byte[] _salt = RandomNumberGenerator.GetBytes(16), _hash;

    public Password(string text) => _hash = Hash(text);

    public bool Fits(string text) => CryptographicOperations.FixedTimeEquals(Hash(text), _hash);

    byte[] Hash(string text) => Rfc2898DeriveBytes.Pbkdf2(text, _salt, Rounds, HashAlgorithmName.SHA256, SHA256.HashSizeInBytes);
}
