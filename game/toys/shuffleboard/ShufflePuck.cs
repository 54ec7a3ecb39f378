using QuillfenVR;

/// <summary>Let go over its table, it slides instead of flying. A hand that is led by a pointer sends it where that points, or nearly.</summary>
public class ShufflePuck : Component, ILaidOutAnew
{
    private const float Spread = 0.07f; // of its speed, and as much aside
    private const float Thickness = 0.012f; // of the table's top, in metres
    private const float LeastThrow = 0.5f, SlowestSlide = 0.4f, FastestSlide = 3.6f; // m/s

    // Where on its table it may begin to slide.
    private static readonly Vector3 Least = new(-0.27f, Thickness, 0.1f), Most = new(0.27f, Thickness, 2.4f);

    [Authored] private PickupableItem pickupable;

    /// <summary>How much speed the table takes from it in a second.</summary>
    [Authored] private float slowing = 1.2f;

    private bool isPushed;

    /// <summary>Its table has others. The one that the guest has taken along is theirs.</summary>
    bool ILaidOutAnew.IsLaidOutAnew => GetAbove<ShuffleTable>(includeInactive: true) is not null;

    protected override void OnEnabled() => pickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnReleased;
    protected override void OnDisabled() => pickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnReleased;

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand) => isPushed = hand.IsLedByPointer;

    /// <summary>The hand gives it its speed after it has let go.</summary>
    protected override void OnPhysicsStep()
    {
        if (!isPushed) return;

        isPushed = false;
        if (pickupable.IsCurrInHand
            || pickupable.Rigidbody is not { } body
            || body.Velocity.Length < LeastThrow
            || GetAbove<ShuffleTable>() is not { } table)
        {
            return;
        }

        var way = MathUtils.SetY(FindLanding(body, table.Transform.Position.y + Thickness) - body.Position, 0f);
        if (!TableThrow.BringBackOver(table.Transform, body, Least, Most)) return;

        float speed = Math.Clamp(MathF.Sqrt(2f * slowing * way.Length), SlowestSlide, FastestSlide) * (1f + SharedRandom.Range(-Spread, Spread));
        body.Velocity = (way.Normalized + (Vector3.Cross(Vector3.Up, way.Normalized) * SharedRandom.Range(-Spread, Spread) * 0.5f)) * speed;
        body.AngularVelocity = Vector3.Zero;
    }

    /// <summary>Where its throw would come down.</summary>
    private static Vector3 FindLanding(Body body, float height)
    {
        var (velocity, gravity) = (body.Velocity, -Physics.Gravity.y);
        float above = MathF.Max(0f, body.Position.y - height);
        float seconds = (velocity.y + MathF.Sqrt((velocity.y * velocity.y) + (2f * gravity * above))) / gravity;
        return body.Position + (velocity * seconds);
    }
}
