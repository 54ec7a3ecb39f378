using QuillfenVR;

/// <summary>Whoever frames a view with thumbs and fingers gets a frame between their hands.</summary>
public class AutoPolaroid : Component
{
    // How far the hands point along the view, how far one stands on its head, and from when on they no longer frame anything.
    private const float AlongView = 0.6f, Opposite = -0.75f, Crossed = 0.2f;

    [Authored] private PolaroidFrame frame;

    private bool triggeringCamera;

    private static MasterHMDAndInputController Rig => QuillfenVRStorage.Instance.MasterHMDAndInputController;

    protected override void OnFrame()
    {
        var (one, other, head) = (Rig.Hands[0].Transform, Rig.Hands[1].Transform, Rig.CameraTransform);
        bool shows = Vector3.Dot(one.Up, other.Up) < Opposite && IsFraming(one.Right, other.Right, head.Forward);
        if (shows == triggeringCamera) return;

        triggeringCamera = shows;
        if (shows) frame.Follow(one, other, head);
        frame.SceneObject.SetActive(shows);
    }

    private bool IsFraming(Vector3 one, Vector3 other, Vector3 look)
    {
        if (triggeringCamera) return MathF.Abs(Vector3.Dot(one, other)) >= Crossed;

        float along = Vector3.Dot(look, one);
        return MathF.Abs(along) > AlongView && Vector3.Dot(look, other) * MathF.Sign(along) > AlongView;
    }
}
