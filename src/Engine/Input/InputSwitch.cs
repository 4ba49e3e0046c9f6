namespace Oxnyl.Engine;

/// <summary>Pointer and keyboard reach the scene while one of these is active.</summary>
public sealed class InputSwitch : Component
{
    protected override void OnEnabled() => World.Current.Pointer.Switches++;

    protected override void OnDisabled() => World.Current.Pointer.Switches--;
}
