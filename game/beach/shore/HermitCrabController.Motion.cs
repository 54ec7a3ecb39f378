/*
 * Moves the crab and gives it a voice: the offset of a spring becomes the weights of lean poses,
 * time spent lying down starts a hop upright, and a routine plays sounds at random intervals.
 * PrepareMotion registers the clips and must run first. After that OnFrame does the leaning and
 * the counting, while the grab and attach handlers switch the spring and the routines. A routine
 * handle that is not null counts as a running routine, so whoever ends one must also clear its
 * handle.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// Held, it leans with each move of the hand; on its back, it hops up again; and it has something to say now and then.
public partial class HermitCrabController
{
    /// <summary>
    /// The y of the up vector is the cosine of the tilt, so the limit is about 75 degrees: tilted
    /// by 60 the crab has 0.5 and counts as standing, on its side it has 0 and counts as down.
    /// </summary>
    private const float Lying = 0.25f; // how much of its up is up
    private const float HopOnLand = 2f, HopInWater = 1f, TurnRate = 4f;

    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip neutralAnimClip, idleAnimClip, leanLeftAnimClip, leanRightAnimClip, leanUpAnimClip, leanDownAnimClip;
    [Authored] private AnimationClip leanForwardAnimClip, leanBackAnimClip, shellBiasAnimClip;

    /// <summary>How much it leans for each metre that the spring is off.</summary>
    [Authored] private Vector3 leanAnimScale = Vector3.One;
    [Authored] private SpringJoint springJoint;
    [Authored] private AudioSourceHelper hermitAnimationAudioSource;
    [Authored] private SoundClip[] hermitSoundClips = [];
    [Authored] private float downTimeBeforeStandingUp = 5f;

    private ClipState neutralAnimState, leanLeftAnimState, leanRightAnimState, leanUpAnimState, leanDownAnimState, leanForwardAnimState, leanBackAnimState, shellBiasAnimState;
    private Vector3 initialSpringPos;
    private float downTime;
    private bool hasStarted;
    private Routine idleSoundsCoroutine, standUpCoroutine;

    private void PrepareMotion()
    {
        initialSpringPos = Vector3.Scale(springJoint.Transform.LocalPosition, leanAnimScale);
        springJoint.SceneObject.SetActive(false);
        // Registers the idle clip, which RefreshMeshAndAnimations later fades to by name; the
        // state itself is not needed.
        _ = StateOf(idleAnimClip, layer: 0);
        leanLeftAnimState = Pose(leanLeftAnimClip, layer: 1);
        leanRightAnimState = Pose(leanRightAnimClip, layer: 1);
        leanUpAnimState = Pose(leanUpAnimClip, layer: 1);
        leanDownAnimState = Pose(leanDownAnimClip, layer: 1);
        leanForwardAnimState = Pose(leanForwardAnimClip, layer: 1);
        leanBackAnimState = Pose(leanBackAnimClip, layer: 1);
        neutralAnimState = Pose(neutralAnimClip, layer: 2);
        shellBiasAnimState = Pose(shellBiasAnimClip, layer: 2);
    }

    private ClipState StateOf(AnimationClip clip, int layer)
    {
        var state = anim[clip.Name] ?? anim.AddClip(clip);
        state.Layer = layer;
        return state;
    }

    /// <summary>One that stands still at its end, and counts as much as it is told to.</summary>
    private ClipState Pose(AnimationClip clip, int layer)
    {
        var state = StateOf(clip, layer);
        (state.IsAdditive, state.Weight, state.Speed, state.NormalizedTime, state.Wrap) = (true, 0f, 0f, 1f, ClipWrap.Hold);
        return state;
    }

    protected override void OnFrame()
    {
        if (anim.Enabled)
        {
            var bias = shellAttachPoint.HasChildren ? shellBiasAnimState : neutralAnimState;
            anim.CrossFade(bias.Name, 0.2f);
            bias.NormalizedTime = 1f;
            if (springJoint.SceneObject.ActiveSelf) SetAnimLean(springJoint.Transform.LocalPosition);
        }
        if (IsPlain) return;

        if (attachItem.HasParent
            || grabbable.IsCurrInHand
            || standUpCoroutine is not null
            || Transform.Up.y > Lying)
        {
            // Runs back at the same rate instead of dropping to zero: 3 seconds down and 1 upright
            // leave 2, so 3 more down reach the default 5.
            downTime = MathF.Max(0f, downTime - Time.Delta);
        }
        else
        {
            downTime += Time.Delta;
            if (downTime >= downTimeBeforeStandingUp) standUpCoroutine = Start(AttemptToJumpUprightAsync());
        }
    }

    // ---- leaning ----
    private void SetAnimLean(Vector3 lean)
    {
        Lean(leanRightAnimState, leanLeftAnimState, lean.x * leanAnimScale.x);
        Lean(leanUpAnimState, leanDownAnimState, lean.y * leanAnimScale.y);
        Lean(leanForwardAnimState, leanBackAnimState, lean.z * leanAnimScale.z);

        // The sign picks one pose of the pair: 0.3 on x shows the left pose at weight 0.3 and
        // turns the right one off; at 0 both are off.
        static void Lean(ClipState below, ClipState above, float by)
        {
            Show(below, -by);
            Show(above, by);
        }

        static void Show(ClipState pose, float weight)
        {
            pose.Enabled = weight > 0f;
            if (weight > 0f) (pose.NormalizedTime, pose.Weight) = (1f, MathF.Min(1f, weight));
        }
    }

    private void SetSpring(bool isOn)
    {
        springJoint.Transform.LocalPosition = initialSpringPos;
        springJoint.SceneObject.SetActive(isOn);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        RefreshMeshAndAnimations();
        SetSpring(true);
    }

    private void Released(GrabbableItem item, InteractionHandController hand)
    {
        RefreshMeshAndAnimations();
        // OnFrame sets no leans once the spring is off, so the weights are set here a last time;
        // otherwise those of the last frame would stay.
        SetAnimLean(initialSpringPos);
        springJoint.SceneObject.SetActive(false);
    }

    private void AttachedToParent(AttachItem item, Attachment attachment)
    {
        SetSpring(false);
        Stop(idleSoundsCoroutine);
        Stop(standUpCoroutine);
        (idleSoundsCoroutine, standUpCoroutine) = (null, null);
    }

    private void DetachedFromParent(AttachItem item, Attachment attachment)
    {
        springJoint.SceneObject.SetActive(true);
        springJoint.ConnectedBody = grabbable.Rigidbody;
        RefreshMeshAndAnimations();
        StartIdleSounds();
    }

    // ---- chatting ----
    private void StartIdleSounds()
    {
        // Called on enabling, on start and on detaching; the ??= keeps a second call from starting
        // a second voice.
        if (!IsPlain && !attachItem.HasParent) idleSoundsCoroutine ??= Start(MakeIdleSoundsAsync());
    }

    private IEnumerator MakeIdleSoundsAsync()
    {
        while (true)
        {
            yield return Wait.Seconds(SharedRandom.Range(8, 26));
            hermitAnimationAudioSource.Play(MathUtils.Random(hermitSoundClips));
        }
    }

    // ---- getting up ----
    private IEnumerator AttemptToJumpUprightAsync()
    {
        while (!grabbable.PhysicsItem.HasRigidbody) yield return null;

        var body = grabbable.Rigidbody;
        var from = Transform.Rotation;
        // In the crab's own axes, this is the shortest turn from its up to the world's up. Applied
        // on top of the present rotation, it stands the crab upright without choosing a new
        // heading for it.
        var to = from * Quaternion.FromTo(Transform.ToLocalDirection(Transform.Up), Transform.ToLocalDirection(Vector3.Up));
        if (!body.IsKinematic)
            body.AddForce(Vector3.Up * (buoyancyBodyController.IsAnyPercentageUnderwater ? HopInWater : HopOnLand), ForceKind.VelocityChange);
        for (float progress = 0f; progress < 1f;)
        {
            // TurnRate is progress a second, so the turn takes about a quarter of one; Min makes
            // the last step land on exactly 1, the upright pose.
            progress = MathF.Min(1f, progress + (TurnRate * Time.StepLength));
            body.TurnTo(Quaternion.Slerp(from, to, CommonCurves.Ease.Evaluate(progress)));
            yield return Wait.PhysicsStep;
        }
        // Takes away the spin that is left, so that the crab does not roll on. With downTime back
        // at zero, another try needs the whole wait again.
        body.AngularVelocity = Vector3.Zero;
        (downTime, standUpCoroutine) = (0f, null);
    }
}
