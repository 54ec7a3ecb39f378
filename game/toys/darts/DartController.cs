using QuillfenVR;

/// <summary>A dart with a rubber cup. It sticks to what it hits squarely, goes along with it, and comes off with a tug.</summary>
/// <remarks>Here: how it flies and hits. Beside it: how it sticks.</remarks>
public partial class DartController : PropertyItem, IForThrowing
{
    // Set in the template.
    [Authored] private PhysicsItem physicsItem;

    /// <summary>Metres a second over the ground, from which on it gets some lift.</summary>
    [Authored] private float minLiftHorizontalSpeed = 1f;
    [Authored] private float constantLiftForce = 1f; // newtons
    [Authored] private Collider tipCollider;

    /// <summary>The least cosine between its way and the surface's for it to stick.</summary>
    [Authored] private float minStickDot = 0.8f;

    /// <summary>It has hit something on its own.</summary>
    public event Action<DartController, Contact> OnHitCallback = delegate { };

    public Collider GetTipCollider => tipCollider;

    protected override void OnPhysicsStep()
    {
        if (!isStuck && physicsItem.PrimaryRigidbody is { IsKinematic: false } body && MathUtils.SetY(body.Velocity, 0f).Length > minLiftHorizontalSpeed)
            body.AddForce(Vector3.Up * constantLiftForce);
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (isStuck || attachItem.HasParent || finishStickRoutine is { IsRunning: true } || Time.Now < lastDetachTime + minTimeBeforeReattach) return;

        if (HitsSquarely(contact, out var position, out var normal))
        {
            if (contact.Other.GetAbove<DartController>() is { } other && other.tipCollider == contact.Other) return;

            Stick(contact.Other, position, normal);
        }
        OnHitCallback(this, contact);
    }

    /// <summary>With its tip ahead.</summary>
    private bool HitsSquarely(Contact contact, out Vector3 position, out Vector3 normal)
    {
        position = normal = Vector3.Zero;
        if (contact.Own != tipCollider || contact.Points.Length == 0 || IsHand(contact.Other)) return false;

        foreach (var point in contact.Points)
        {
            position += point.Position / contact.Points.Length;
            normal += point.Normal;
        }
        normal = normal.Normalized;
        return -Vector3.Dot(normal, Transform.Forward) > minStickDot;
    }

    /// <summary>Nobody wants a dart on the other hand.</summary>
    private static bool IsHand(Collider collider) => collider.GetAbove<WorldItem>() is { } item && item.GetPropertyItem<BodyPartItem>() != null;
}
