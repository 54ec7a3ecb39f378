using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Asks for an opinion in stars. Whichever is pressed, the others go down with it: those beyond it get dark.</summary>
public class DLCTablet : BrainControlledModule
{
    /// <summary>The stars from the worst to the best.</summary>
    [Authored] private PushableButton[] starButtons = [];
    [Authored] private float snapButtonTweenTime = 0.1f;
    [Authored] private Material onMaterial, offMaterial;
    [Authored] private SoundClip giveRatingClip;
    [Authored] private ParticleSystem ratingPFX;

    private bool isSetup;

    protected override void OnEnabled()
    {
        foreach (var star in starButtons) star.OnButtonPushed += Rate;
    }

    protected override void OnDisabled()
    {
        foreach (var star in starButtons) star.OnButtonPushed -= Rate;
    }

    /// <summary>Lets the guest give stars, which do nothing before. Those of the last visit come up again, and all shine.</summary>
    public void SetupRatingTablet(BrainEffectInstance requestingEffect)
    {
        foreach (var star in starButtons)
        {
            star.PhysicsItem.PrimaryRigidbody.IsKinematic = false;
            star.Enabled = star.ForceLockJoint.Enabled = true;
            star.LockLower(); // where they rest
            star.UnlockLower();
            star.GetBelow<Renderer>().SharedMaterial = onMaterial;
        }
        isSetup = true;
        Complete(requestingEffect);
    }

    private void Rate(PushableButton pushed)
    {
        if (!isSetup) return;

        this.PlayHere(giveRatingClip);
        ratingPFX.Play();
        int rating = Array.IndexOf(starButtons, pushed);
        for (int i = 0; i < starButtons.Length; i++)
        {
            var star = starButtons[i];
            star.Enabled = star.ForceLockJoint.Enabled = false;
            star.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
            if (i == rating) continue;

            var look = i < rating ? onMaterial : offMaterial;
            star.Transform.MoveLocalTo(pushed.Transform.LocalPosition, snapButtonTweenTime).OnComplete(_ => star.GetBelow<Renderer>().SharedMaterial = look);
        }
    }
}
