using Google.Protobuf;

namespace Oxnyl.Server;

/// <summary>
/// The way to a client. A contrary server gathers what a request brings him, and sends the reply and the rest apart: one at once, the other a tick later,
/// before all that follows.
/// </summary>
sealed class Outbox(Connection connection)
{
    readonly List<(int Id, IMessage Message)> _late = [];
    List<(int Id, IMessage Message)>? _replies, _pushes;

    public void Send(int id, IMessage message, bool isReply = false)
    {
        if ((isReply ? _replies : _pushes) is { } gathered)
            gathered.Add((id, message));
        else if (_late.Count > 0)
            _late.Add((id, message));
        else
            connection.Send(id, message);
    }

    public void Gather() => (_replies, _pushes) = ([], []);

    public void SendApart(bool repliesFirst)
    {
        var (first, last) = repliesFirst ? (_replies!, _pushes!) : (_pushes!, _replies!);
        _replies = _pushes = null;
        first.ForEach(one => Send(one.Id, one.Message));
        _late.AddRange(last);
    }

    public void SendLate()
    {
        _late.ForEach(one => connection.Send(one.Id, one.Message));
        _late.Clear();
    }
}
