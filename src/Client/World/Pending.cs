using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Members of managers that are being written; the real ones win over these.</summary>
static class Pending
{
    extension(NylGameCore m)
    {
        public void OnEnterGame(bool state) { }
        public void OnLoadLoginView() { }
    }
}
