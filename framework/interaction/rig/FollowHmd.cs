namespace QuillfenVR;

/// <summary>Keeps its object at the player's eyes.</summary>
public class FollowHmd : Component
{
    private const string PlaceholderHeadset = "GenericVRHeadset";

    private Transform hmdCamera;

    protected override void OnFrame()
    {
        if (hmdCamera == null && !Find()) return;

        Transform.SetPose(hmdCamera.Position, hmdCamera.Rotation);
    }

    /// <summary>From then on nobody needs the headset that stands in for the head.</summary>
    private bool Find()
    {
        if (Rig.Alive is not { } rig || rig.Head == null) return false;

        hmdCamera = rig.HMDCamera.Transform;
        foreach (var look in rig.Head.AllBelow<Renderer>())
            if (look.Name.StartsWith(PlaceholderHeadset, StringComparison.Ordinal)) look.Enabled = false;
        return true;
    }
}
