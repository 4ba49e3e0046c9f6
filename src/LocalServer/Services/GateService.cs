/*
 * Gives each connection a Client, which accepts nothing but an authentication at first and
 * afterwards unpacks requests for the base or cell service. An account has one client at a time: a
 * newer one logs the earlier out and closes it. The state here is guarded by World.Sync, which
 * Receive and Left take themselves, while the outer Tick relies on its caller to hold it.
 */
using Front.Gate;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>Lets in who has just logged in, and passes his requests on to the base and the cell server.</summary>
sealed class GateService
{
    readonly GameWorld _world;
    readonly Dictionary<ServiceType, GameService> _services;
    /// <summary>
    /// Holds authenticated clients only, so a connection that has not got that far is not asked for
    /// a sign of life.
    /// </summary>
    readonly Dictionary<Account, Client> _clients = [];
    TimeSpan _sinceTick;

    public GateService(GameWorld world)
    {
        _world = world;
        _services = new() { [ServiceType.ServiceBase] = world.Base, [ServiceType.ServiceCell] = world.Cell };
    }

    public IPeer Welcome(Connection connection) => new Client(this, connection);

    /// <summary>Asks the clients for a sign of life; their connections drop those that give none.</summary>
    public void Tick(TimeSpan time)
    {
        _sinceTick += time;
        if (_sinceTick < _world.Options.TickInterval)
            return;
        // Set to zero and not reduced by the interval, so a long stall brings one question and no
        // burst. With the default 5 seconds and a tick each 100 milliseconds, about every fiftieth
        // call gets here.
        _sinceTick = TimeSpan.Zero;
        foreach (var client in _clients.Values)
            client.Tick();
    }

    sealed class Client(GateService gate, Connection connection) : IPeer
    {
        /// <summary>
        /// Null until the token has been accepted, and again after Replace.
        /// </summary>
        Player? _player;

        public void Receive(int id, ReadOnlySpan<byte> body)
        {
            lock (gate._world.Sync)
            {
                if (_player != null)
                    Route(_player, id, body);
                else if (id == (int)MsgId.CgReqAuth)
                    Authenticate(Incoming.Parse<AuthReq>(body));
            }
        }

        public void Left()
        {
            lock (gate._world.Sync)
            {
                if (_player == null)
                    return;
                gate._world.Roles.LogOut(_player);
                // The entry is removed only while it is this client's own, so that a newer
                // connection of the account keeps its place.
                if (gate._clients.GetValueOrDefault(_player.Account) == this)
                    gate._clients.Remove(_player.Account);
            }
        }

        public void Tick() => connection.Send((int)MsgId.CgServerTick, new ServerTickPsh { Tick = Environment.TickCount64 });

        void Authenticate(AuthReq request)
        {
            var account = gate._world.Roles.FindAccount(request.UserId);
            // An unknown account and a wrong token get the same answer.
            if (account == null || !account.GateToken.Fits(request.Token))
            {
                connection.Send((int)MsgId.CgReqAuth, new AuthRep { Ret = (int)LoginError.TokenRefused });
                connection.Close();
                return;
            }
            // Revoked on first use, so that the next connection needs a new token from the login.
            account.GateToken.Revoke();
            // The earlier client's role is logged out before the new Player exists, so the account
            // is not played twice at once.
            if (gate._clients.Remove(account, out var earlier))
                earlier.Replace();
            gate._clients[account] = this;
            _player = new Player(connection, account);
            connection.Send((int)MsgId.CgReqAuth, new AuthRep { EntityId = account.UserId });
        }

        /// <summary>The account has come in from elsewhere. What this client still sends counts for nothing.</summary>
        void Replace()
        {
            gate._world.Roles.LogOut(_player!);
            // Makes the later call of Left return at once, without a second logout.
            _player = null;
            connection.Close();
        }

        void Route(Player player, int id, ReadOnlySpan<byte> body)
        {
            if (id == (int)UpID.ReqServerRpc)
            {
                var call = Incoming.Parse<ServerRPCReq>(body);
                // A server type other than base or cell finds no service, and the request is
                // dropped without a reply.
                gate._services.GetValueOrDefault(call.ServerType)?.Receive(new Call(player, (MsgId)call.RpcId), call.RpcBody);
            }
            else if (id == (int)UpID.ReqServerEntityRpc)
            {
                var call = Incoming.Parse<ServerEntityRPCReq>(body);
                // The entity id goes along, so the service can tell a call to an avatar or monster
                // from one to the server, and the reply returns to that entity.
                gate._services.GetValueOrDefault(call.ServerType)?.Receive(new Call(player, (MsgId)call.RpcId, call.EntityId), call.RpcBody);
            }
            else if (id == (int)MsgId.CgClientTick)
            {
                var tick = Incoming.Parse<ClientTickReq>(body);
                connection.Send(id, new ClientTickRep { Tick = tick.Tick, Snippet = tick.Snippet });
            }
            else if (id == (int)MsgId.CgClientFunctionClickStat)
                connection.Send(id, new ClientFunctionClickStatRep());
        }
    }
}
