using QuillfenVR;

/// <summary>A hook that is thrown holds on there; one that is only reeled in swings past.</summary>
public class ThrownHooksOnly : AttachPointParentModifier
{
    public override bool CanAcceptChild(AttachPoint childPoint) => childPoint.AttachItem.TryGet(out GrabberHookController hook) && !hook.IsReeled;
}
