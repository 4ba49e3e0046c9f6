using Front.Gate;
using Q7GameMessage;

namespace Oxnyl.Protocol;

/// <summary>What the runtime knows of the message types of each protocol file.</summary>
public static class MessageTypes
{
    /// <summary>
    /// Builds it ahead of time. Otherwise the first message does, and everything waits for some tenths of a second. It may run beside the main thread.
    /// </summary>
    public static void Prepare()
    {
        _ = GateReflection.Descriptor;
        _ = LoginServerMessageReflection.Descriptor;
        _ = BaseServerMessageReflection.Descriptor;
        _ = CellServerMessageReflection.Descriptor;
    }
}
