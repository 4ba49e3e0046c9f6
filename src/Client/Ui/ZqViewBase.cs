using Oxnyl.Engine;

namespace Oxnyl.Client;

/// <summary>Drives a view without a script. It sits on the root of the view's template.</summary>
public class ZqViewBase : Component
{
    public virtual void OnInit() { }

    public virtual void OnShow() { }

    public virtual void OnHide() { }
}
