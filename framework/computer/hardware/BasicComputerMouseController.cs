using QuillfenVR.Audio;

namespace QuillfenVR.Computer;

/// <summary>A mouse that the hand slides over its pad. Where grabbing and clicking are the same button, the first press only takes hold of it.</summary>
public class BasicComputerMouseController : ComputerMouse, ILeadsPointer
{
    private const float StillWithinSquared = 0.00001f * 0.00001f;
    private const float BesideScreen = 0.3f, BelowScreen = 1.6f, WatchedBeside = 0.12f; // of its size
    private const float Arrived = 0.002f; // metres

    [Authored] private PositionalGrabbableController positionalGrabbable;
    [Authored] private AudioSourceHelper audioSourceHelper;
    [Authored] private SoundClip pressClip, releaseClip;

    /// <summary>One by one before its scale, with its face towards -z. Who plays without a headset points right at it.</summary>
    [Authored] private Transform screen;

    private Vector2 normalizedPos;
    private bool isButtonDown, skipNextPress;
    private bool isJustTaken, hasFoundScreen; // since the hand took it
    private Vector2 fromPointer; // to where it was taken, across its pad
    private Click click;

    /// <summary>By who took it with a click on the screen: it follows once the pointer is there.</summary>
    private enum Click { None, Due, Arrived, Done }

    public GrabbableItem Grip => positionalGrabbable;

    public override event ButtonStateHandler OnButtonStateChanged;
    public override event PositionHandler OnPositionChanged;

    public override Vector2 PollNormalizedPosition()
    {
        var least = positionalGrabbable.MinLocalPosition;
        var way = positionalGrabbable.Transform.LocalPosition - least;
        var area = positionalGrabbable.MaxLocalPosition - least;
        return new Vector2(way.x / area.x, way.z / area.z);
    }

    public bool TryFindWay(Ray sight, out Vector3 way)
    {
        way = default;
        // What is beside the screen, and all from the pad up to it, counts as its edge.
        if (!TryFindOnScreen(sight, out var place)
            || MathF.Abs(place.x) > 0.5f + BesideScreen
            || place.y > 0.5f + BesideScreen
            || place.y < -0.5f - BelowScreen)
        {
            return false;
        }

        bool isOnScreen = MathF.Max(MathF.Abs(place.x), MathF.Abs(place.y)) <= 0.5f;
        if (isJustTaken && isOnScreen) click = Click.Due;
        var share = new Vector2(place.x + 0.5f, place.y + 0.5f);
        if (isJustTaken) fromPointer = PollNormalizedPosition() - share;
        isJustTaken = false;
        hasFoundScreen |= isOnScreen;
        if (!hasFoundScreen) share += fromPointer; // taken on its pad, it only goes as far as it is pushed

        Vector3 least = positionalGrabbable.MinLocalPosition, most = positionalGrabbable.MaxLocalPosition;
        var body = positionalGrabbable.Transform;
        var wanted = new Vector3(Maths.Lerp(least.x, most.x, Maths.Clamp01(share.x)), body.LocalPosition.y, Maths.Lerp(least.z, most.z, Maths.Clamp01(share.y)));
        way = body.Parent.ToWorldVector(wanted - body.LocalPosition);
        if (click == Click.Due && way.Length < Arrived) click = Click.Arrived;
        return true;
    }

    public Vector3? FindWatched(Ray sight) =>
        TryFindOnScreen(sight, out var place) && place.y >= -0.5f && MathF.Max(MathF.Abs(place.x), place.y) <= 0.5f + WatchedBeside ? screen.Position : null;

    /// <summary>Where a line of sight meets the screen's plane, from -0.5 to 0.5 across the screen and up.</summary>
    private bool TryFindOnScreen(Ray sight, out Vector3 place)
    {
        place = default;
        if (screen == null) return false;

        float slope = Vector3.Dot(screen.Forward, sight.direction), distance = Vector3.Dot(screen.Forward, screen.Position - sight.origin) / slope;
        place = screen.ToLocalPoint(sight.At(distance));
        return slope > 0f && distance > 0f;
    }

    public void PressButton()
    {
        if (isButtonDown) return;

        if (skipNextPress) skipNextPress = false;
        else Report(isDown: true, pressClip);
    }

    public void ReleaseButton()
    {
        if (isButtonDown) Report(isDown: false, releaseClip);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        normalizedPos = PollNormalizedPosition();
        positionalGrabbable.OnGrabbedWasNotSwappedBetweenHands += Grabbed;
        positionalGrabbable.OnGrabbedUpdate += Held;
        positionalGrabbable.OnReleasedWasNotSwappedBetweenHands += Released;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        positionalGrabbable.OnGrabbedWasNotSwappedBetweenHands -= Grabbed;
        positionalGrabbable.OnGrabbedUpdate -= Held;
        positionalGrabbable.OnReleasedWasNotSwappedBetweenHands -= Released;
    }

    private void Report(bool isDown, SoundClip clip)
    {
        isButtonDown = isDown;
        if (clip != null && audioSourceHelper != null) audioSourceHelper.Play(clip);
        OnButtonStateChanged?.Invoke(this, 0, isDown);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand) =>
        (skipNextPress, isJustTaken, hasFoundScreen, click) = (DoesGrabbingClick(hand), true, false, Click.None);

    private void Released(GrabbableItem item, InteractionHandController hand) => ReleaseButton();

    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        ReadButton(hand);
        FinishClick(hand);
        var position = PollNormalizedPosition();
        if ((position - normalizedPos).LengthSquared < StillWithinSquared) return;

        normalizedPos = position;
        OnPositionChanged?.Invoke(this, position);
    }

    private void FinishClick(InteractionHandController hand)
    {
        if (click == Click.Arrived)
        {
            (click, skipNextPress) = (Click.Done, false);
            PressButton();
        }
        else if (click == Click.Done && !hand.IsGrabInputButton())
        {
            click = Click.None;
            ReleaseButton();
        }
    }

    private static bool DoesGrabbingClick(InteractionHandController hand) =>
        FenPlatformManager.GetCurrentHardware() != HardwareType.Rift && !FenPlatformManager.IsAndroidMobile() && !hand.HandController.IsUsingHandTracking();

    private void ReadButton(InteractionHandController hand)
    {
        var controller = hand.HandController.TrackedController;
        bool hasClickButton = !hand.HandController.DebugModeEnabled
            && (FenPlatformManager.GetCurrentHardware() is HardwareType.Rift or HardwareType.Vive or HardwareType.PSVR2 or HardwareType.visionOS
                || FenPlatformManager.IsAndroidMobile());
        if (controller.GetButtonDown(TrackedController.ControllerButton.MouseClick))
        {
            skipNextPress = false; // this button took hold of nothing
            PressButton();
        }
        else if (controller.GetButtonUp(TrackedController.ControllerButton.MouseClick)) ReleaseButton();
        else if (hasClickButton) return;
        else if (hand.IsGrabInputButtonDown()) PressButton();
        else if (hand.IsGrabInputButtonUp()) ReleaseButton();
    }
}
