namespace QuillfenVR;

/// <summary>Lets the body of an avatar hang from its head, trail behind when that moves, and turn along with a hand that reaches far.</summary>
public class AvatarBustPhysics : Component, IManualLateUpdate
{
    private const float FarthestStep = 2f; // metres: more than that is a jump
    private const float Fall = 10f, Follow = 30f; // shares a second
    private const float MostBend = 85f, MostTwist = 60f;
    private const float AtEase = 0.35f, Stretched = 0.6f, OwnSide = 60f; // metres from the neck, and degrees

    /// <summary>How far it is from the pivot down to the lower end of the body.</summary>
    [Authored] private float bustHeight = 0.15f;

    private Quaternion prevRot;
    private Vector3 prevBustBottomPos, targetSpineDir;
    private bool hasHands; // a mannequin has none

    // On the weakest headsets it rests while nobody sees the shirt.
    private PlayerAvatarController avatar;
    private VisibilityEvents visibilityEvents;
    private bool isUpdateRegistered;

    public Vector3 GetBustBottomPosition() => Transform.ToWorldPoint(Vector3.Down * bustHeight);

    protected override void OnEnabled()
    {
        hasHands = GetAbove<HeadController>() is not null;
        avatar = FenPlatformManager.GetPerformanceLevel() == PerformanceLevel.VeryLowMobile ? GetAbove<PlayerAvatarController>(includeInactive: true) : null;
        if (avatar != null) avatar.PartChanged += Avatar_PartChanged;
        WatchShirt(avatar != null ? avatar.BustTransformParent.GetBelow<VisibilityEvents>() : null);
    }

    protected override void OnDisabled()
    {
        Forget();
        if (avatar is not null) avatar.PartChanged -= Avatar_PartChanged;
        Sway(false);
    }

    private void Avatar_PartChanged(AvatarPartData part, SceneObject partObject)
    {
        if (part.AvatarPart == PlayerAvatarController.AvatarPart.Bust) WatchShirt(partObject.GetBelow<VisibilityEvents>());
    }

    /// <param name="shirt">One that can't tell whether it is seen always sways.</param>
    private void WatchShirt(VisibilityEvents shirt)
    {
        Forget();
        visibilityEvents = shirt;
        Sway(shirt == null || shirt.IsVisibleByAnyCamera);
        if (shirt == null) return;

        shirt.OnObjectBecameVisible += Shirt_OnVisibilityChanged;
        shirt.OnObjectBecameInvisible += Shirt_OnVisibilityChanged;
    }

    private void Forget()
    {
        if (visibilityEvents is null) return;

        visibilityEvents.OnObjectBecameVisible -= Shirt_OnVisibilityChanged;
        visibilityEvents.OnObjectBecameInvisible -= Shirt_OnVisibilityChanged;
        visibilityEvents = null;
    }

    private void Shirt_OnVisibilityChanged(VisibilityEvents shirt) => Sway(shirt.IsVisibleByAnyCamera);

    private void Sway(bool isWanted)
    {
        if (isWanted == isUpdateRegistered) return;

        isUpdateRegistered = isWanted;
        if (!isWanted)
        {
            UpdateManager.UnRegisterManualLateUpdate(this);
            return;
        }
        Remember();
        UpdateManager.RegisterManualLateUpdate(this);
    }

    private void Remember() => (prevRot, prevBustBottomPos) = (Transform.Rotation, GetBustBottomPosition());

    public void ManualLateUpdate()
    {
        if (Vector3.Distance(GetBustBottomPosition(), prevBustBottomPos) <= FarthestStep)
        {
            float t = Maths.Clamp01(Time.Delta * Fall);
            var hang = Vector3.Lerp((prevBustBottomPos - Transform.Position).Normalized, Vector3.Down, t);
            targetSpineDir = Vector3.Slerp(targetSpineDir, hang, Maths.Clamp01(Time.Delta * Follow));
            var turned = Quaternion.FromTo(prevRot * Vector3.Down, targetSpineDir) * prevRot;
            var angles = AngleUtils.NormalizedAngles((Transform.Parent.Rotation.Inverse * turned).EulerAngles);
            Transform.Rotation = Transform.Parent.Rotation * Quaternion.Euler(Limit(angles, hasHands ? FindTurnToHands() : 0f, t));
        }
        Remember();
    }

    /// <summary>Degrees to the right: an arm that is stretched across the chest, or behind, takes its shoulder along.</summary>
    private float FindTurnToHands()
    {
        float turn = 0f;
        foreach (var hand in Rig.Hands)
        {
            var reach = Transform.Parent.Rotation.Inverse * (hand.Transform.Position - Transform.Position);
            float side = hand.Handedness == Handedness.Right ? 1f : -1f, outwards = MathF.Atan2(reach.x * side, reach.z) * Maths.ToDegrees;
            turn += (outwards - Math.Clamp(outwards, 0f, OwnSide)) * side * Maths.InverseLerp(AtEase, Stretched, MathUtils.SetY(reach, 0f).Length);
        }
        return turn;
    }

    /// <summary>The farther it bends, the less it can turn and tilt.</summary>
    private static Vector3 Limit(Vector3 angles, float turn, float t)
    {
        float x = Math.Clamp(angles.x, -MostBend, MostBend), freedom = 1f - (MathF.Abs(x) / 90f);
        return new(x, Math.Clamp(Maths.Lerp(angles.y, turn, t), -MostTwist * freedom, MostTwist * freedom), Math.Clamp(angles.z, -MostBend * freedom, MostBend * freedom));
    }
}
