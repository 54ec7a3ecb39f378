/*
 * Casts a ray each time it is asked what is pointed at, and once when a press begins, raising
 * Clicked if that ray meets something. Listeners such as ItemToggle and PaletteRow get the same
 * hit and find out for themselves whether it is theirs.
 */
namespace QuillfenVR;

/// <summary>Points at things with the right hand's controller and clicks with its trigger; for somebody with a mouse, the pointer does.</summary>
public class HandPointer : SingletonBehaviour<HandPointer>
{
    private const float PastGlasses = 0.2f, Farthest = 3f; // metres

    /// <summary>
    /// Inverted: the ray meets all layers but these, so the player's own hands and head don't block
    /// it.
    /// </summary>
    private static readonly int Solid = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "IgnoreRaycast");

    [Authored] private MasterHMDAndInputController rig;
    [Authored] private DesktopPlayer desktop;

    /// <summary>With what the click met.</summary>
    public event Action<RayHit> Clicked = delegate { };

    public bool IsDown { get; private set; }

    private HandController RightHand => rig.Hands[0].Handedness == Handedness.Right ? rig.Hands[0] : rig.Hands[1];

    private Ray Ray => desktop.IsPlaying ? BeyondGlasses(desktop.LineOfSight) : new(RightHand.TrackedController.Transform.Position, RightHand.TrackedController.Transform.Forward);

    private static Ray BeyondGlasses(Ray sight) => new(sight.At(PastGlasses), sight.direction);

    protected override void OnFrame()
    {
        bool wasDown = IsDown;
        IsDown = desktop.IsPlaying ? desktop.IsClicking : RightHand.TrackedController.GetButton(TrackedController.ControllerButton.Trigger);
        // Comparing with the last frame makes a held trigger click once; a press that meets
        // nothing is not tried again while held.
        if (IsDown && !wasDown && Meets(desktop.IsPlaying ? BeyondGlasses(desktop.LineOfClick) : Ray, out var hit)) Clicked(hit);
    }

    public bool TryPoint(out RayHit hit) => Meets(Ray, out hit);

    private static bool Meets(Ray ray, out RayHit hit) => Physics.Raycast(ray.origin, ray.direction, out hit, Farthest, Solid);
}
