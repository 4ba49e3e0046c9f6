using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Why a login is refused: the number of the text that the client shows.</summary>
enum LoginError
{
    None,
    UnknownMethod,
    NoDevice,
    TokenRefused,
}

/// <summary>
/// Knows visitors by their device, and everyone by the token of an earlier login. There is nobody here who could check a password, a phone code or another
/// platform's token, so those logins are refused.
/// </summary>
sealed class LoginService(GameWorld world, int gatePort)
{
    public IPeer Welcome(Connection connection) => new Client(this, connection);

    LoginRep Answer(LoginReq request)
    {
        lock (world.Sync)
        {
            var (account, error) = request.Method switch
            {
                LoginMethod.Visitor when request.DeviceId == "" => (null, LoginError.NoDevice),
                LoginMethod.Visitor => (world.Roles.Visitor(request.DeviceId), LoginError.None),
                LoginMethod.Token when world.Roles.FindAccount(request.Uid) is { } known && known.LoginToken.Fits(request.Passwd) => (known, LoginError.None),
                LoginMethod.Token => (null, LoginError.TokenRefused),
                _ => (null, LoginError.UnknownMethod),
            };
            // A client whose token is refused goes on with the method named here.
            if (account == null)
                return new LoginRep { ErrCode = (int)error, Method = request.Method == LoginMethod.Token ? LoginMethod.Visitor : request.Method };
            return new LoginRep
            {
                UserId = account.UserId,
                Method = account.Method,
                GateHost = "127.0.0.1",
                GatePort = gatePort,
                Token = account.GateToken.Renew(),
                LoginToken = account.LoginToken.Renew(),
                NickName = account.LastRole?.Name ?? "",
            };
        }
    }

    sealed class Client(LoginService service, Connection connection) : IPeer
    {
        public void Receive(int id, ReadOnlySpan<byte> body)
        {
            if (id == (int)MsgId.ClClientLogin)
                connection.Send(id, service.Answer(Incoming.Parse<LoginReq>(body)));
        }

        public void Left() { }
    }
}
