/*
 * Lets a thrown card stick in what it flies into. The flight code calls StickIfItHits in each
 * physics step that the card glides; on a hit, Stick hangs the card on the anchor and the anchor
 * under the collider's transform. Unstick undoes both, when the card is grabbed, touched later, or
 * about to lose what holds it. Stuck is the state shared with the flight code, which leaves a
 * stuck card alone.
 */
using QuillfenVR;
using QuillfenVR.Audio;

// It hangs on a small anchor of its own, which goes along with what was hit.
public partial class PlayingCard
{
    private const float StandsOut = 0.025f, SettledAfter = 0.5f; // metres; seconds

    [Authored] private float MinStickVelocity = 20f; // m/s
    [Authored] private float StickAngleTolerance = 60f; // degrees

    /// <summary>Hold the colliders of the card in flight, and of one that sticks.</summary>
    [Authored] private SceneObject DefaultCol, StuckCol;

    /// <summary>The layers in which it sticks.</summary>
    [Authored] private int RayMask = -1;
    [Authored] private AudioSourceHelper Source;
    [Authored] private SoundClip StickClip;
    [Authored] private OneShotEffect StickFX;
    [Authored] private AttachPoint cardAttachPoint;
    [Authored] private AttachItem stickAttachItem;
    [Authored] private AttachPoint stickAttachPoint;

    private float StuckTime = float.NegativeInfinity;

    public bool Stuck { get; private set; }

    private bool StickIfItHits(Vector3 inPlane)
    {
        // The ray reaches two steps ahead along the path, so the surface is found before the card
        // has met it.
        if (inPlane.Length < MinStickVelocity
            || !Physics.Raycast(RB.Position, RB.Velocity.Normalized, out var hit, RB.Velocity.Length * Time.StepLength * 2f, RayMask)
            || hit.Body == RB)
        {
            return false;
        }

        // This scales a cosine and measures no true angle: edge on, the dot is 0 and gives 0; flat
        // on, it gives 90. At a tolerance of 60 a dot of 2/3 or more is refused.
        if (Perpendicular * MathF.Abs(Vector3.Dot(RB.AngularVelocity.Normalized, hit.Normal)) >= StickAngleTolerance) return false;

        Stick(hit.Point + (hit.Normal * StandsOut), hit.Collider.Transform);
        return true;
    }

    private void Stick(Vector3 point, Transform under)
    {
        ShowStuck(true);
        RB.Halt();
        stickAttachItem.Transform.SetParent(under);
        stickAttachItem.Transform.SetPose(point, Transform.Rotation);
        stickAttachItem.SceneObject.SetActive(true);
        stickAttachPoint._MarkAsProcedural();
        cardAttachPoint.ForceAttachTo(stickAttachPoint, playEffects: false, mute: false);
        StuckTime = Time.Now;
        if (StickFX != null) OneShotEffectManager.Instance.PlayEffect(StickFX, Transform.Position, Transform.Rotation, mute: true);
        if (Source != null && StickClip != null) Source.Play(StickClip);
    }

    private void Unstick()
    {
        ShowStuck(false);
        // The card comes off before the anchor goes back under it; otherwise each would hang on
        // the other.
        cardAttachPoint.AttachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        stickAttachItem.Transform.SetParent(Transform);
        stickAttachItem.SceneObject.SetActive(false);
        stickAttachItem.Transform.SetToDefaultPosRotScale();
    }

    private void ShowStuck(bool isStuck)
    {
        Stuck = isStuck;
        DefaultCol.SetActive(!isStuck);
        StuckCol.SetActive(isStuck);
    }

    /// <summary>What it sticks in may go, and would take it along.</summary>
    protected override void OnLateFrame()
    {
        if (!Stuck) return;

        for (var at = stickAttachItem.Transform.Parent; at != null; at = at.Parent)
            if (at.SceneObject.IsDoomed)
            {
                Unstick();
                // Unstick has just changed the parents that this loop climbs.
                return;
            }
    }

    protected override void OnContactBegan(Contact contact)
    {
        // Contacts in the first half second belong to the impact and must not knock it loose.
        if (Stuck && Time.Now > StuckTime + SettledAfter) Unstick();
        Thrown = false;
    }
}
