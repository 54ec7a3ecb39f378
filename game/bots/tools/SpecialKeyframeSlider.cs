/*
 * Connects the grips of a keyframe handle to what they do: holding the dial shows a label, a new
 * snap index rewrites its text, and the delete slider destroys the object at its upper lock. The
 * base class listens only while it is enabled. Subclasses read the dial's index as an enum value
 * and give that value's name as the text.
 */
using QuillfenVR;

/// <summary>A moment of a bot's line as a thing to handle: slide it along the time, turn its dial
/// to choose what happens, or pull its tab to throw it away.</summary>
public class SpecialKeyframeSlider : Component
{
    /// <summary>
    /// Hidden is a scale, the other three are seconds.
    /// </summary>
    private const float Hidden = 0.01f, ShowSeconds = 0.3f, HideSeconds = 0.2f, StaySeconds = 1.5f;

    [Authored] private GrabbableSlider timeSlider, deleteSlider;
    [Authored] private GrabbableHinge enumDial;

    /// <summary>The label, which pops up while the dial is held.</summary>
    [Authored] private Transform popupScaler;
    [Authored] private Text[] labels = [];

    public GrabbableSlider TimeSlider => timeSlider;
    /// <summary>
    /// Subclasses cast this straight to an enum, so the order of the dial's snaps must follow the
    /// numbers of the enum's values.
    /// </summary>
    protected int SelectedIndex => enumDial.CurrentSnapIndex;

    protected override void OnCreated()
    {
        popupScaler.LocalScale = Vector3.One * Hidden;
        ShowText("");
    }

    protected override void OnEnabled()
    {
        // Each handler added here is taken off in OnDisabled; one left on would run twice after
        // the next enabling.
        enumDial.Grabbable.OnGrabbed += ShowPopup;
        enumDial.Grabbable.OnReleased += HidePopup;
        enumDial.OnSnapIndexSelected += SnapIndexSelected;
        deleteSlider.OnUpperLocked += Delete;
    }

    protected override void OnDisabled()
    {
        enumDial.Grabbable.OnGrabbed -= ShowPopup;
        enumDial.Grabbable.OnReleased -= HidePopup;
        enumDial.OnSnapIndexSelected -= SnapIndexSelected;
        deleteSlider.OnUpperLocked -= Delete;
    }

    public virtual string GetLabelText() => "";
    public virtual void SnapIndexSelected(GrabbableHinge hinge, int index) => ShowText(GetLabelText());

    private void ShowText(string text)
    {
        foreach (var label in labels) label.Value = text;
    }

    private void ShowPopup(GrabbableItem item, InteractionHandController hand)
    {
        // A hide may still be waiting from the last release, and would shrink the label while the
        // dial is held again.
        popupScaler.StopTweens();
        popupScaler.ScaleTo(Vector3.One, ShowSeconds).Ease(Easing.BounceOut);
    }

    private void HidePopup(GrabbableItem item, InteractionHandController hand)
    {
        popupScaler.StopTweens();
        // The label stays for 1.5 seconds and shrinks for 0.2, so it is gone 1.7 seconds after the
        // release.
        popupScaler.ScaleTo(Vector3.One * Hidden, HideSeconds).Ease(Easing.QuintIn).After(StaySeconds);
    }

    private void Delete(GrabbableSlider slider, bool isInitial)
    {
        // A lock reported as the initial one is no pull by a hand and must not delete the
        // keyframe.
        if (isInitial) return;

        popupScaler.StopTweens();
        Destroy(SceneObject);
    }
}

/// <summary>Chooses a face.</summary>
public class EmoteKeyframeSlider : SpecialKeyframeSlider
{
    public BotFaceEmote GetEmote() => (BotFaceEmote)SelectedIndex;
    public override string GetLabelText() => GetEmote().ToString();
}

/// <summary>Chooses where the bot looks.</summary>
public class LookAtKeyframeSlider : SpecialKeyframeSlider
{
    public Bot.LookAtTypes GetLookAtType() => (Bot.LookAtTypes)SelectedIndex;
    public override string GetLabelText() => GetLookAtType().ToString();
}
