using QuillfenVR;

/// <summary>A platform on springs, which opens something once enough weight has pushed it far from where it began.</summary>
public class PhysicsWeightPlatform : Component, ISetByHand
{
    private const float SmallestBar = 0.01f;

    /// <summary>Metres that it has to move.</summary>
    [Authored] private float openDoorDistance = 0.7f;
    [Authored] private Body targetRigidbody;

    /// <summary>Grows along its x axis, from next to nothing to 1.</summary>
    [Authored] private Transform progressBarScalingPivot;

    private Vector3 initPos;

    /// <summary>Raised once; from then on the platform stays where it is.</summary>
    public event Action OnMaxWeighted = delegate { };

    float ISetByHand.NormalizedAxisValue => Enabled ? MathF.Min(Vector3.Distance(initPos, Transform.Position) / openDoorDistance, 0.99f) : 1f;

    protected override void OnCreated() => initPos = Transform.Position;

    /// <summary>Its weights lie as deep as they did: risen, it would throw them off.</summary>
    void ISetByHand.Restore(float normalizedValue)
    {
        if (!Enabled) return;

        targetRigidbody.Position = initPos + (Vector3.Down * (openDoorDistance * normalizedValue));
        if (normalizedValue >= 1f) Stay();
    }

    protected override void OnFrame()
    {
        float distance = Vector3.Distance(initPos, Transform.Position);
        if (progressBarScalingPivot) progressBarScalingPivot.LocalScale = new(Maths.Lerp(SmallestBar, 1f, distance / openDoorDistance), 1f, 1f);
        if (distance > openDoorDistance) Stay();
    }

    private void Stay()
    {
        if (progressBarScalingPivot) progressBarScalingPivot.LocalScale = Vector3.One;
        OnMaxWeighted();
        targetRigidbody.IsKinematic = true;
        Enabled = false;
    }
}
