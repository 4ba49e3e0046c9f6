using Google.Protobuf;
using Q7GameMessage;

namespace Oxnyl.Server;

/// <summary>
/// What the protocol allows, but this server does not do by itself. Of what a request brings its sender, the reply comes first and the rest later, or the
/// other way round, in turns. And each kind of request is refused the second time, with other values in the reply than those in force.
/// </summary>
sealed class Contrariness
{
    readonly Dictionary<MsgId, Kind> _kinds = [];

    public void Serve(Call call, Action answer)
    {
        if (call.Player.Role == null || call.Id == MsgId.CcClientLoadComplete)
        {
            answer();
            return;
        }
        if (!_kinds.TryGetValue(call.Id, out var kind))
            _kinds[call.Id] = kind = new Kind();
        if (++kind.Count == 2 && kind.Refusal != null)
        {
            call.Reply(kind.Refusal);
            return;
        }
        call.Player.Outbox.Gather();
        answer();
        kind.Refusal ??= RefusalLike(call.Answer);
        call.Player.Outbox.SendApart(repliesFirst: kind.Count % 2 == 1);
    }

    /// <summary>None for a reply that cannot tell of a refusal.</summary>
    static IMessage? RefusalLike(IMessage? reply)
    {
        if (reply?.Descriptor.FindFieldByName("ret") is not { } ret)
            return null;
        var refusal = reply.Descriptor.Parser.ParseFrom(reply.ToByteString());
        foreach (var field in reply.Descriptor.Fields.InDeclarationOrder().Where(field => !field.IsRepeated))
        {
            if (field.Accessor.GetValue(refusal) is int number)
                field.Accessor.SetValue(refusal, number + 1);
            else if (field.Accessor.GetValue(refusal) is bool flag)
                field.Accessor.SetValue(refusal, !flag);
        }
        ret.Accessor.SetValue(refusal, (int)GameError.NotAllowed);
        return refusal;
    }

    sealed class Kind
    {
        public int Count;
        public IMessage? Refusal;
    }
}
