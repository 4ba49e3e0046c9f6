using System.Collections;
using Oxnyl.Engine;
using Q7GameMessage;
using ZqNetWork;

namespace Oxnyl.Client;

/// <summary>Members of managers that are being written; the real ones win over these.</summary>
static class Pending
{
    static readonly Dictionary<string, object?> values = [];
    static T Get<T>(string name) => values.TryGetValue(name, out object? v) ? (T)v! : default!;

    extension(NylNetMgr m)
    {
        public bool IsOnEnableTrigger { get => Get<bool>("IsOnEnableTrigger"); set => values["IsOnEnableTrigger"] = value; }
        public bool IsConnectedToInternet => false;
        public bool IsCreateAccount { get => Get<bool>("IsCreateAccount"); set => values["IsCreateAccount"] = value; }
        public bool CreateAvata { get => Get<bool>("CreateAvata"); set => values["CreateAvata"] = value; }
        public bool CompleteGate { get => Get<bool>("CompleteGate"); set => values["CompleteGate"] = value; }
        public Account? CurrentAccount { get => Get<Account?>("CurrentAccount"); set => values["CurrentAccount"] = value; }
        public Account? SelectAccount { get => Get<Account?>("SelectAccount"); set => values["SelectAccount"] = value; }
        public List<PbAccountRoleInfo>? AccountRoleInfo { get => Get<List<PbAccountRoleInfo>?>("AccountRoleInfo"); set => values["AccountRoleInfo"] = value; }
        public long Controller { get => Get<long>("Controller"); set => values["Controller"] = value; }
        public long OwnGuid { get => Get<long>("OwnGuid"); set => values["OwnGuid"] = value; }
        public long LastRoleGuid { get => Get<long>("LastRoleGuid"); set => values["LastRoleGuid"] = value; }
        public float Ping { get => Get<float>("Ping"); set => values["Ping"] = value; }
        public void ErrorInfo() { }
        public void OnSelectAccount(long id, int scene, bool create) { }
        public void Destroy() { }
    }

    extension(NylGuideMgr m)
    {
        public void OnCloseView() { }
        public void Destroy() { }
        public void SetAvatarGuide(List<int> ids) { }
        public void SetAvatarOpen(List<int> ids) { }
    }

    extension(NylExplorerMgr m)
    {
        public void Load<T>(string path, Action<T?> done, bool isUnload) where T : EngineObject => done(null);
        public void OnAsyncCreate(string path, Action<EngineObject?> done) { }
        public void OnClearAsyncCreate() { }
        public void MustUnLoad(string path) { }
        public void UnAsset() { }
        public void UnLoad() { }
        public void LoadScene(string name, Action? done, bool additive) { }
        public IEnumerator OnLoadUrlIcon(string url, Image image, Action<string, byte[], Image, Action?> load, Action? done) { yield break; }
    }

    extension(NylGameCore m)
    {
        public void OnEnterGame(bool state) { }
        public void OnLoadLoginView() { }
    }
}
