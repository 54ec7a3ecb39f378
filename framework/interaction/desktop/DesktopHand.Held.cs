namespace QuillfenVR.Desktop;

// What the hand holds, as seen from the hand.
internal sealed partial class DesktopHand
{
    /// <summary>Where it closes around things.</summary>
    public Vector3 GrabPoint => hand.TrackedTransform.ToLocalPoint(Interaction.GetGrabPointPos()) / Rig.UniformScale;

    public Vector3 MiddleOfHeld => MiddleOf(Held.PhysicsItem);

    /// <summary>It holds a camera, with the lens towards the player.</summary>
    public bool IsSelfie => ITakesPhotos.IsCamera(Held) && (Turn * Vector3.Forward).z < 0f;

    /// <summary>The middle of what it holds, or of what lies on that.</summary>
    public Vector3 MiddleOf(PhysicsItem item) => Interaction.FindInGrip(Held.Transform.ToLocalPoint(item.Middle));

    /// <summary>Where the hand has to be for what it holds to be there.</summary>
    public (Vector3 Position, Quaternion Rotation) PoseToBring(Vector3 thing, Quaternion turn)
    {
        var rotation = turn * Interaction.TurnInGrip.Inverse;
        return (thing - (rotation * Interaction.FindInGrip(Vector3.Zero)), rotation);
    }

    /// <summary>How far a held thing reaches beyond the hand against a direction.</summary>
    public float ExtentBelow(Vector3 up) => -LowestAlong(Rotation.Inverse * up);

    /// <summary>The held thing's lowest point, along an axis of the hand that points up. The hand itself is at 0.</summary>
    public float LowestAlong(Vector3 up)
    {
        var item = Held.PhysicsItem;
        var bounds = item.LocalBounds;
        if (item.AllColliders is [SphereCollider])
            return MathF.Min(0f, Vector3.Dot(MiddleOfHeld, up) - (bounds.extents.x * item.Transform.WorldScale.x / Rig.UniformScale));

        float lowest = 0f;
        for (int i = 0; i < 8; i++) lowest = MathF.Min(lowest, Vector3.Dot(Interaction.FindInGrip(bounds.Corner(i)), up));
        return lowest;
    }
}
