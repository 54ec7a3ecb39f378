using System.Collections;

namespace QuillfenVR;

/// <summary>A cord with a handle, fixed above the player. Pulled far enough it snaps out of the hand, and something happens.</summary>
/// <remarks>A spring on the handle brings it back near its place; from there on the cord draws it in itself.</remarks>
public class PullCordController : Component
{
    private const float Surely = 0.15f, NearRest = 0.1f, AtRest = 0.01f;
    private const float FarthestMove = 0.05f, FarthestTurn = 5f; // in a frame, on the last bit of the way
    private const float BuzzPerMetre = 600f, LeastBuzz = 150f;

    [Authored] private Collider[] pullCordColliders = [];
    [Authored] private GrabbableItem pullCordGrabbable;
    [Authored] private Line stringRenderer;

    /// <summary>Where the cord comes out. The handle hangs on its forward side.</summary>
    [Authored] private Transform stringBaseTransform;
    [Authored] private Transform stringHandleTransform;

    /// <summary>Metres from the base to the handle.</summary>
    [Authored] private float activationPullThreshold = 1f;
    [Authored] private Transform lockedPositionTransform;

    private readonly HapticInfoObject pullLoopingHaptics = new(0f);
    private bool isTangible = true, isLocked;

    public event Action<PullCordController> OnPullCordPulled;

    /// <summary>Where the handle is more than far enough.</summary>
    public Vector3 PulledOut => stringBaseTransform.Position + (stringBaseTransform.Forward * (activationPullThreshold + Surely));

    private Transform Handle => pullCordGrabbable.Transform;
    private float HandleDistance => Vector3.Distance(stringBaseTransform.Position, stringHandleTransform.Position);

    protected override void OnEnabled()
    {
        pullCordGrabbable.OnGrabbed += Grabbed;
        pullCordGrabbable.OnReleased += Released;
        InstantLockPullCord();
    }

    protected override void OnDisabled()
    {
        pullCordGrabbable.OnGrabbed -= Grabbed;
        pullCordGrabbable.OnReleased -= Released;
        if (pullCordGrabbable.IsCurrInHand) Released(pullCordGrabbable, pullCordGrabbable.CurrInteractableHand);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        hand.HapticsController.AddNewHaptic(pullLoopingHaptics);
        isLocked = false;
    }

    private void Released(GrabbableItem item, InteractionHandController hand) => hand.HapticsController.RemoveHaptic(pullLoopingHaptics);

    protected override void OnFrame()
    {
        float distance = HandleDistance;
        if (pullCordGrabbable.IsCurrInHand && distance >= activationPullThreshold)
        {
            pullCordGrabbable.CurrInteractableHand.TryRelease(applyReleaseForces: true, forced: true);
            OnPullCordPulled?.Invoke(this);
        }
        bool isHeld = pullCordGrabbable.IsCurrInHand;
        if (!isLocked && !isHeld && distance <= NearRest) SetPullCordLocked(true);
        DrawString();

        // Behind its base it would push against what it hangs on.
        bool shouldBeTangible = !isHeld && stringBaseTransform.ToLocalPoint(stringHandleTransform.Position).z > 0f;
        if (!isLocked && shouldBeTangible != isTangible) SetCollidersEnabled(shouldBeTangible);

        float buzz = BuzzPerMetre * MathF.Min(distance, 1f);
        if (isHeld) pullLoopingHaptics.PulseRateMicroSec = buzz < LeastBuzz ? 0f : buzz;
    }

    private void DrawString()
    {
        stringRenderer.IsInWorld = true;
        (stringRenderer[0], stringRenderer[1]) = (stringBaseTransform.Position, stringHandleTransform.Position);
    }

    /// <summary>Draws the handle into its place, where it waits for the next hand.</summary>
    public void SetPullCordLocked(bool locked)
    {
        if (locked && !isLocked) Start(DrawIn());
        isLocked = locked;
    }

    private IEnumerator DrawIn()
    {
        SetCollidersEnabled(false);
        SetKinematic();
        pullCordGrabbable.Enabled = false;
        while (Vector3.Distance(Handle.Position, lockedPositionTransform.Position) > AtRest)
        {
            Handle.SetPose(
                Vector3.MoveTowards(Handle.Position, lockedPositionTransform.Position, FarthestMove),
                Quaternion.RotateTowards(Handle.Rotation, lockedPositionTransform.Rotation, FarthestTurn));
            yield return null;
        }
        InstantLockPullCord();
    }

    public void InstantLockPullCord()
    {
        SetKinematic();
        Handle.SetPose(lockedPositionTransform.Position, lockedPositionTransform.Rotation);
        pullCordGrabbable.Enabled = true;
        SetCollidersEnabled(true);
        isLocked = true;
    }

    private void SetKinematic()
    {
        if (pullCordGrabbable.Rigidbody.Alive is { } body) body.IsKinematic = true;
    }

    public void SetCollidersEnabled(bool enabled)
    {
        isTangible = enabled;
        foreach (var collider in pullCordColliders) collider.Enabled = enabled;
    }
}
