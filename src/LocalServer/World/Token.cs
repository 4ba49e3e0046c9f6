/*
 * Holds one secret at a time, so Renew makes the earlier one stop fitting.
 */
using System.Security.Cryptography;
using System.Text;

namespace Oxnyl.Server;

/// <summary>A secret that the server has handed out.</summary>
public sealed class Token
{
    string _text = "";

    /// <summary>
    /// 16 random bytes give 32 hex digits.
    /// </summary>
    public string Renew() => _text = Convert.ToHexString(RandomNumberGenerator.GetBytes(16));

    public bool Fits(string text) => _text != "" && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(text), Encoding.UTF8.GetBytes(_text));

    public void Revoke() => _text = "";
}
