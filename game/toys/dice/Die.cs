using QuillfenVR;

/// <summary>A die with six sides. It knows when it was thrown, and what it shows.</summary>
public class Die : Component, ILaidOutAnew
{
    // What lies at the edge between two faces counts as the earlier one.
    private static readonly (int Face, Vector3 Way)[] Faces =
        [(3, Vector3.Up), (4, Vector3.Down), (5, Vector3.Right), (2, Vector3.Left), (1, Vector3.Forward), (6, Vector3.Back)];

    /// <summary>Degrees within which two faces are as much on top.</summary>
    private const float Edge = 0.01f;
    private const float TumbleSpeed = 14f, TossSpeed = 0.9f; // radians and metres a second
    private const float CornerRoom = 0.03f; // metres: turned where it lies, a corner would push it through the table
    private const float FastestAside = 0.5f; // metres a second: faster, it would leap over the rim

    // Where over its board a throw may begin.
    private static readonly Vector3 Least = new(-0.38f, 0.05f, -0.2f), Most = new(0.38f, 0.25f, 0.2f);

    /// <summary>Asks for the first throw.</summary>
    [Authored] private SceneObject startPrompt;

    private PickupableItem pickupable;
    private bool isToTumble;

    public event Action Rolled = delegate { };

    /// <summary>Its game has another. The one that the guest has taken along is theirs.</summary>
    bool ILaidOutAnew.IsLaidOutAnew => GetAbove<GetToTheEnd>(includeInactive: true) is not null;

    public bool IsResting => pickupable.Rigidbody is { IsAsleep: true }; // in a pocket it has none
    public bool Held => pickupable.IsCurrInHand;

    protected override void OnCreated() => pickupable = Get<PickupableItem>();
    protected override void OnEnabled() => pickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnReleased;
    protected override void OnDisabled() => pickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnReleased;

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        isToTumble = hand.IsLedByPointer;
        Rolled();
    }

    /// <summary>The hand gives it its speed after it has let go.</summary>
    protected override void OnPhysicsStep()
    {
        if (!isToTumble) return;

        isToTumble = false;
        if (Held || pickupable.Rigidbody is not { } body) return;

        bool isThrown = body.Velocity.Length >= TossSpeed;
        Tumble(body);
        if (isThrown && GetAbove<GetToTheEnd>() is { } game && TableThrow.BringBackOver(game.Transform, body, Least, Most))
            body.Velocity = Vector3.ClampLength(MathUtils.SetY(body.Velocity, 0f), FastestAside) + (Vector3.Up * TossSpeed);
    }

    /// <summary>A hand that is led by a pointer puts things down straight, and would always get the same number.</summary>
    public static void Tumble(Body body)
    {
        body.SetPose(body.Position + (Vector3.Up * CornerRoom), SharedRandom.Rotation);
        body.AngularVelocity = SharedRandom.OnSphere * TumbleSpeed;
        if (body.Velocity.Length < TossSpeed) body.Velocity += Vector3.Up * TossSpeed;
    }

    public void ShowStartPrompt() => startPrompt.SetActive(true);
    public void HideStartPrompt() => startPrompt.SetActive(false);

    /// <summary>The number on top; opposite ones add up to seven.</summary>
    public int GetUpFace()
    {
        var (top, least) = (0, float.MaxValue);
        foreach (var (face, way) in Faces)
        {
            float angle = Vector3.Angle(Transform.ToWorldDirection(way), Vector3.Up);
            if (angle < least - Edge) (top, least) = (face, angle);
        }
        return top;
    }
}
