namespace QuillfenVR;

/// <summary>A collider on a bone of a bare hand: tells whose hand it is.</summary>
public class HandTrackingBoneCollider : Component
{
    [Authored] private HandController handController;
    public HandController HandController => handController;
}
