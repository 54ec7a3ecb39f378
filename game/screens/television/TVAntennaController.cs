/*
 * Moves an aerial in or out and lets it be taken only when it is fully out. SetExtended animates
 * the change through Move while the component is active, and otherwise jumps to the end through
 * Arrive.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A telescopic aerial: out, it can be tilted for a better picture.</summary>
public class TVAntennaController : Component
{
    private const float FadeTime = 0.1f;

    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip extendClip, retractClip;

    /// <summary>Where it is taken.</summary>
    [Authored] private Collider interactableCollider;
    [Authored] private GrabbableHinge hinge;

    private Routine moving;
    private bool isExtended;

    public GrabbableItem GrabbableItem => hinge.Grabbable;
    public float NormalizedTilt => hinge.NormalizedAxisValue;

    public void SetNormalizedTilt(float tilt) => hinge.SetNormalizedAxisValue(tilt);

    public void SetExtended(bool extended)
    {
        // A repeated call must not start the animation afresh; the television calls this at many
        // changes that leave the aerial as it is.
        if (extended == isExtended) return;

        isExtended = extended;
        Stop(moving);
        if (IsActive) moving = Start(Move());
        else Arrive();
    }

    /// <summary>The way it was on goes by at once.</summary>
    protected override void OnDisabled()
    {
        // Without Arrive, a move broken off here would leave the collider off and the aerial
        // half-way.
        Stop(moving);
        Arrive();
    }

    private AnimationClip Clip => isExtended ? extendClip : retractClip;

    private IEnumerator Move()
    {
        // Nobody can take hold of it on the way; after retracting it stays off.
        interactableCollider.Enabled = false;
        anim.CrossFade(Clip.Name, FadeTime);
        yield return Wait.Seconds(Clip.Length);
        interactableCollider.Enabled = isExtended;
    }

    private void Arrive()
    {
        anim.Clip = Clip;
        anim.SetToNormalizedTimeAndSample(1f);
        interactableCollider.Enabled = isExtended;
    }
}
