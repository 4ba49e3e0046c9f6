using Q7GameMessage;

namespace ZqNetWork;

/// <summary>News of mail.</summary>
public partial class Gate
{
    void RegisterMailMsg() => On<BC_NewMailRecieved>(MsgId.BcNewMailRecieved, HandleNewMailRecieved);

    void HandleNewMailRecieved(BC_NewMailRecieved m) => Raise(EntityEventType.NewMailRecieved);
}
