namespace Q7GameMessage;

/// <summary>The ways to log in, as the login messages number them.</summary>
public static class LoginMethod
{
    /// <summary>A name and a password.</summary>
    public const int Account = 0;

    /// <summary>A code of the device's own login, which <see cref="Mobile"/> asks for.</summary>
    public const int MobileCode = 1;

    /// <summary>The token of an earlier login.</summary>
    public const int Token = 2;

    /// <summary>A phone number and its verification code.</summary>
    public const int Phone = 4;

    public const int Mobile = 5;

    public const int Google = 6;

    /// <summary>Known by the device alone.</summary>
    public const int Visitor = 99;
}
