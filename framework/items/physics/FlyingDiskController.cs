namespace QuillfenVR;

/// <summary>Lets a thrown disk glide: the air carries it, slows it and levels it. It works from the hand until the disk lies still.</summary>
public class FlyingDiskController : Component, IGlides
{
    /// <summary>Of its weight, what the air leaves at the speed of a throw.</summary>
    private const float WeightInFlight = 0.2f;

    private const float SlowerThanThis = 0.1f;

    [Authored] private PhysicsItem physicsItem;
    [Authored] private PickupableItem pickupable;

    // Metres.
    [Authored] private float radius, height;

    // Of lift and drag, flat against the wind, and for each radian that it tilts.
    [Authored] private float CLZero = 0.188f, CLAlpha = 2.37f, CDZero = 0.15f, CDAlpha = 1.24f;
    [Authored] private float liftModifier = 0.1f;

    /// <summary>How much of its tilt is gone after a physics step of the usual length.</summary>
    [Authored] private float angleAdjustStrength = 0.04f;
    [Authored] private bool useAngleAdjustment = true;
    [Authored] private float minLiftToAdjustAngle = 1f;
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    /// <summary>No air carries what a stasis field holds.</summary>
    [Authored] private StasisFieldItem stasisFieldItem;

    private readonly MultiInputVariableInputFloat dragInput = new();

    public float Weight => WeightInFlight;

    private Body Disk => physicsItem.PrimaryRigidbody;

    /// <summary>A field gives an item its behaviour when it first comes in.</summary>
    private bool IsInStasis => (stasisFieldItem != null || TryGet(out stasisFieldItem)) && stasisFieldItem.IsStasisActive;

    protected override void OnCreated()
    {
        if (physicsItem == null) physicsItem = Get<PhysicsItem>();
        pickupable.OnReleased += Launch;
        if (buoyancyBodyController == null)
            Log.Warning($"Missing buoyancyBodyController reference on {Name}, recommended to be added so flyingdisk will go to sleep when in water");
    }

    protected override void OnDestroyed()
    {
        if (pickupable is not null) pickupable.OnReleased -= Launch;
    }

    private void Launch(GrabbableItem disk, InteractionHandController hand) => Enabled = true;

    protected override void OnEnabled() => physicsItem.DesiredDragMultiInputVariableManager.AddInput(dragInput);
    protected override void OnDisabled() => physicsItem.DesiredDragMultiInputVariableManager.RemoveInput(dragInput);

    protected override void OnPhysicsStep()
    {
        if (Disk == null || Disk.IsAsleep)
        {
            Enabled = false;
            return;
        }
        if (pickupable.IsCurrInHand || !Disk.UseGravity || IsInStasis) return;

        var velocity = Disk.Velocity;
        if (velocity.Length > SlowerThanThis) Glide(velocity);
        else if (buoyancyBodyController != null && buoyancyBodyController.IsAnyPercentageUnderwater) Enabled = false;
    }

    private void Glide(Vector3 velocity)
    {
        var up = Transform.Up;
        float tilt = (Vector3.Angle(velocity, up) - 90f) * Maths.ToRadians;
        dragInput.SetValue(CDZero + (tilt * tilt * CDAlpha));

        float area = MathF.PI * radius * radius, density = height * area == 0f ? 0f : Disk.Mass / (height * area);
        float lift = velocity.LengthSquared / 100f * 0.5f * area * density * (CLZero + (tilt * CLAlpha));
        if (useAngleAdjustment && lift >= minLiftToAdjustAngle)
        {
            float share = 1f - MathF.Pow(1f - angleAdjustStrength, Time.StepLength / Time.UsualStep);
            Disk.Rotation = Quaternion.Slerp(Disk.Rotation, Quaternion.Euler(0f, Disk.Rotation.EulerAngles.y, 0f), share);
        }
        Disk.AddForce(up * (lift * liftModifier));
    }
}
