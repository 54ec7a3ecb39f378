using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A brass instrument whose note goes up and down with its bell. A colour shows which one it would be.</summary>
public abstract class ColorCodedBrass : Component, IPlayedAtLips, IWorksByTrigger
{
    [Authored] private MusicInstrumentData instrument;
    [Authored] private ColorPalette colorPallete;
    [Authored] private GrabbableItem baseGrabbable;
    [Authored] private Transform mouthPiece;
    [Authored] private AudioSourceHelper audioSourceHelper;

    /// <summary>Wears the note's colour.</summary>
    [Authored] private MeshRenderer noteRenderer;

    /// <summary>Says its number. May be none.</summary>
    [Authored] private Text debugText;

    /// <summary>Degrees from the lowest note to the highest.</summary>
    [Authored] private float totalAngleRange = 80f;

    private Color cachedColor;

    /// <summary>The note, from 1 to 8; 0 until somebody has held it.</summary>
    protected int CurrentNote { get; private set; }
    protected Transform MouthPiece => mouthPiece;
    protected AudioSourceHelper AudioSourceHelper => audioSourceHelper;

    Transform IPlayedAtLips.Mouthpiece => mouthPiece;
    float IPlayedAtLips.MostTilt => totalAngleRange * 0.5f;

    protected override void OnCreated() => cachedColor = noteRenderer.Tint;

    protected override void OnEnabled()
    {
        baseGrabbable.OnGrabbedUpdate += Held;
        baseGrabbable.OnReleased += Released;
    }

    protected override void OnDisabled()
    {
        baseGrabbable.OnGrabbedUpdate -= Held;
        baseGrabbable.OnReleased -= Released;
    }

    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        float lowered = AngleUtils.NormalizedAngle(item.Transform.EulerAngles.x);
        int note = (int)((7f * Maths.Clamp01(0.5f - (lowered / totalAngleRange))) + 1f);
        if (note != CurrentNote || noteRenderer.Tint == cachedColor) noteRenderer.Tint = colorPallete.Colors[note];
        if (note != CurrentNote && debugText != null) debugText.Value = $"{note}";
        CurrentNote = note;
        Squeezed(hand.HandController.TrackedController.GetButtonRaw(TrackedController.ControllerButton.InteractCustom));
    }

    /// <summary>Each frame while it is held: how far the trigger is pulled.</summary>
    protected abstract void Squeezed(float trigger);

    protected virtual void Released(GrabbableItem item, InteractionHandController hand) => noteRenderer.Tint = cachedColor;

    protected void Play()
    {
        if (CurrentNote == 0) return;

        audioSourceHelper.Play(instrument.Notes[CurrentNote - 1]);
        Get<LiveMusic>().PlayNote();
    }
}
