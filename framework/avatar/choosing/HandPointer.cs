namespace QuillfenVR;

/// <summary>Points at things with the right hand's controller and clicks with its trigger; for somebody with a mouse, the pointer does.</summary>
public class HandPointer : SingletonBehaviour<HandPointer>
{
    private const float PastGlasses = 0.2f, Farthest = 3f; // metres

    private static readonly int Solid = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "IgnoreRaycast");

    [Authored] private MasterHMDAndInputController rig;
    [Authored] private DesktopPlayer desktop;

    /// <summary>With what the click met.</summary>
    public event Action<RayHit> Clicked = delegate { };

    public bool IsDown { get; private set; }

    private HandController RightHand => rig.Hands[0].Handedness == Handedness.Right ? rig.Hands[0] : rig.Hands[1];

    public Ray Ray =>
        desktop.IsPlaying ? new(desktop.LineOfSight.At(PastGlasses), desktop.LineOfSight.direction) : new(RightHand.TrackedController.Transform.Position, RightHand.TrackedController.Transform.Forward);

    protected override void OnFrame()
    {
        bool wasDown = IsDown;
        IsDown = desktop.IsPlaying ? desktop.IsClicking : RightHand.TrackedController.GetButton(TrackedController.ControllerButton.Trigger);
        if (IsDown && !wasDown && TryPoint(out var hit)) Clicked(hit);
    }

    public bool TryPoint(out RayHit hit)
    {
        var ray = Ray;
        return Physics.Raycast(ray.origin, ray.direction, out hit, Farthest, Solid);
    }
}
