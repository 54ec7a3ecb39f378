using QuillfenVR;

/// <summary>A toy drone. It flies ahead of itself, as fast and as high as its panel says.</summary>
public class Drone : Component
{
    /// <summary>Metres above its panel, as the lawn doesn't lie at the world's zero.</summary>
    [Authored] private float maxHeight = 10f;
    [Authored] private float maxMoveSpeed = 5f, maxTurnSpeed = 5f;
    [Authored] private bool motorOn = true;

    /// <summary>Metres from its panel, beyond which it is back where it began.</summary>
    [Authored] private float farthest = 16f;

    /// <summary>Where it hangs what it picks up, and how far it reaches for it.</summary>
    [Authored] private Transform claw;
    [Authored] private float clawReach = 0.5f;

    private readonly Collider[] below = new Collider[16];
    private PickupableItem pickupable;
    private DroneControlPanel controlPanel;
    private FixedJoint load;
    private (Transform Place, Vector3 Position, Quaternion Rotation) home;

    public bool IsLoaded => load != null;

    public void Init(DroneControlPanel panel)
    {
        controlPanel = panel;
        panel.OnGrapple += OnGrapple;
    }

    protected override void OnCreated() => pickupable = Get<PickupableItem>();
    protected override void OnStarted() => home = (Transform.Parent, Transform.Position, Transform.Rotation);

    protected override void OnDestroyed()
    {
        if (controlPanel is not null) controlPanel.OnGrapple -= OnGrapple;
    }

    protected override void OnPhysicsStep()
    {
        if (IsLoaded && !HoldsOn(load.ConnectedBody)) Drop();
        if (!motorOn || !controlPanel || pickupable.IsCurrInHand || pickupable.Rigidbody is not { } body) return; // in a backpack it has none

        if (Vector3.Distance(body.Position, controlPanel.Transform.Position) > farthest)
        {
            GoHome(body);
            return;
        }
        var ahead = Transform.Forward * (controlPanel.MoveSpeed * maxMoveSpeed);
        float height = controlPanel.Transform.Position.y + (maxHeight * controlPanel.HeightRatio);
        body.AddForce(MathUtils.SetY(ahead, height - body.Position.y) - Physics.Gravity);
        if (IsLoaded) load.ConnectedBody.AddForce(-Physics.Gravity, ForceKind.Acceleration); // a duck's weight alone would hold it down
        body.AddLocalTorque(new Vector3(0f, controlPanel.TurnSpeed * maxTurnSpeed, 0f));
    }

    /// <summary>Stands at home again, wherever somebody has carried it.</summary>
    private void GoHome(Body body)
    {
        if (IsLoaded) Drop();
        body.SetPose(home.Position, home.Rotation);
        body.Halt();
        Transform.SetParent(home.Place);
    }

    /// <summary>Takes what is below it, or lets go of that.</summary>
    private void OnGrapple()
    {
        if (IsLoaded)
        {
            Drop();
            return;
        }
        int count = Physics.OverlapSphere(claw.Position, clawReach, below);
        var taken = below.AsSpan(0, count).ToArray().Select(static c => c.Body).Where(CanTake).MinBy(b => Vector3.Distance(b.Position, claw.Position));
        if (taken is null) return;

        taken.Position = claw.Position;
        load = Add<FixedJoint>();
        load.ConnectedBody = taken;
    }

    private void Drop()
    {
        DestroyNow(load); // or it would drag the two together once more
        load = null;
    }

    /// <summary>A hand may have taken it, or it was tidied away when the guest left.</summary>
    private bool HoldsOn(Body thing) => CanTake(thing) && Vector3.Distance(thing.Position, claw.Position) < clawReach;

    private bool CanTake(Body thing) => thing && thing != pickupable.Rigidbody && !thing.IsKinematic && thing.Get<PickupableItem>() is { IsCurrInHand: false };
}
