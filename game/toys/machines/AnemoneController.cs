using QuillfenVR;

/// <summary>Pulls in when it is touched, with a note of its own, and comes out again when it has been left alone.</summary>
public class AnemoneController : Component
{
    [Authored] private BodyPartItemCollectionZone detectionZone;

    /// <summary>First how it hides, then how it comes out.</summary>
    [Authored] private PrototypeBlendAnimation blendAnimation;

    /// <summary>May be missing.</summary>
    [Authored] private PlayNoteInPitch notePlayer;
    [Authored] private int noteArraySlot;
    [Authored] private float secondsToHide = 3f;

    private bool hiding;
    private float hideCountdown;

    protected override void OnEnabled()
    {
        detectionZone.OnHandEntered += DetectionZone_OnHandEntered;
        hiding = true; // its guest may have left while it was
        hideCountdown = 0f;
    }

    protected override void OnDisabled() => detectionZone.OnHandEntered -= DetectionZone_OnHandEntered;

    private void DetectionZone_OnHandEntered(BodyPartItem hand)
    {
        hideCountdown = secondsToHide;
        if (hiding) return;

        hiding = true;
        blendAnimation.PlayBlendAnimationByIndex(0);
        if (notePlayer != null) notePlayer.PlayNote(noteArraySlot, Transform);
    }

    protected override void OnFrame()
    {
        if (!hiding || (hideCountdown -= Time.Delta) > 0f) return;

        hiding = false;
        blendAnimation.PlayBlendAnimationByIndex(1);
    }
}
