using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>What a stasis field makes of an item: it hangs in the air and bobs.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class StasisFieldItem : PropertyItem, IManualFixedUpdate
{
    // Metres and radians a second, squared and not.
    private const float Bob = 0.3f, BobSpeed = 3f;

    /// <summary>What draws it back to its height, for each metre. At the bob's own pace it would swing ever farther where little slows it down.</summary>
    private const float Spring = 2f * BobSpeed * BobSpeed;

    /// <summary>What moves it farther than this, in metres, gives it a new height. Waking does not: for a moment it falls.</summary>
    private const float Slack = 0.04f;

    private record struct RigidbodyInfo(Body rb, float oldDrag, float oldAngularDrag);

    private readonly List<RigidbodyInfo> rbInfos = [];
    private float stasisTime, height;

    public bool IsStasisActive { get; private set; }

    public static bool IsInStasis(WorldItem worldItem) => worldItem.GetPropertyItem<StasisFieldItem>() is { IsStasisActive: true };

    public void ActivateStasis(float drag, float angularDrag)
    {
        if (IsStasisActive) return;

        foreach (var body in AllBelow<Body>())
        {
            rbInfos.Add(new(body, body.Drag, body.AngularDrag));
            (body.Drag, body.AngularDrag) = (drag, angularDrag);
        }
        AdjustGravityDependantComponents(SceneObject, isZeroGravityMode: true);
        (stasisTime, IsStasisActive) = (Time.Now, true);
        UpdateManager.RegisterManualFixedUpdate(this);
        StateChanged();
    }

    public void ManualFixedUpdate()
    {
        float above = Transform.Position.y - height;
        if (MathF.Abs(above) > Slack) (height, above) = (Transform.Position.y, 0f);
        float lift = (Bob * MathF.Sin(BobSpeed * (Time.Now - stasisTime))) - (Spring * above) - Physics.Gravity.y;
        foreach (var info in rbInfos)
            if (info.rb != null && !info.rb.IsKinematic && info.rb.UseGravity) info.rb.AddForce(Vector3.Up * lift, ForceKind.Acceleration);
    }

    public void DeactivateStasis(bool permanent)
    {
        if (!IsStasisActive) return;

        AdjustGravityDependantComponents(SceneObject, isZeroGravityMode: false);
        foreach (var info in rbInfos)
            if (info.rb != null) (info.rb.Drag, info.rb.AngularDrag) = (info.oldDrag, info.oldAngularDrag);
        rbInfos.Clear();
        IsStasisActive = false;
        UpdateManager.UnRegisterManualFixedUpdate(this);
        StateChanged();
        if (permanent) Destroy(this);
    }

    public static void AdjustGravityDependantComponents(SceneObject item, bool isZeroGravityMode)
    {
        if (item.TryGet(out ToggleConstantForceBasedOnInHand force)) force.SetIsInNoGravityZone(isZeroGravityMode);
    }

    protected override void OnDestroyed()
    {
        if (IsStasisActive) UpdateManager.UnRegisterManualFixedUpdate(this);
        base.OnDestroyed();
    }
}
