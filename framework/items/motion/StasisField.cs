/*
 * Makes items float while they are inside a collection zone, with a hover sound that fades in for
 * the first and out after the last. The zone's events drive it: entry finds or adds a
 * StasisFieldItem on the item and activates it, exit deactivates it. While active, the item's
 * bodies have the field's drag and are pushed against gravity at each manual fixed update;
 * deactivation puts back the values recorded at activation.
 */
using QuillfenVR.Audio;
using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>A zone in which things float.</summary>
public class StasisFieldController : Component
{
    private const float SecondsToFade = 0.25f;

    /// <summary>Of what floats.</summary>
    [Authored] private float drag = 10f, angularDrag = 0.5f;
    [Authored] private PickupableItemCollectionZone itemCollectionZone;
    [Authored] private AudioSourceHelper hoverQuillfenAudioSource;
    [Authored] private bool canAddNewItems = true;

    public void SetCanAddNewItems(bool canAdd) => canAddNewItems = canAdd;

    protected override void OnEnabled()
    {
        itemCollectionZone.OnPropertyItemEntered += ItemEntered;
        itemCollectionZone.OnPropertyItemExited += ItemExited;
    }

    protected override void OnStarted()
    {
        if (hoverQuillfenAudioSource != null) hoverQuillfenAudioSource.Stop();
    }

    protected override void OnDisabled()
    {
        itemCollectionZone.OnPropertyItemEntered -= ItemEntered;
        itemCollectionZone.OnPropertyItemExited -= ItemExited;
    }

    private void ItemEntered(PickupableItem item)
    {
        // The flag is read only on entry: clearing it leaves afloat what floats already, and
        // setting it does not take up items that came in meanwhile.
        if (!canAddNewItems) return;

        (item.WorldItem.GetPropertyItem<StasisFieldItem>() ?? item.SceneObject.Add<StasisFieldItem>()).ActivateStasis(drag, angularDrag);
        if (itemCollectionZone.Count != 1 || hoverQuillfenAudioSource == null) return;

        hoverQuillfenAudioSource.Play();
        hoverQuillfenAudioSource.ApplyVolumeCurve(CommonCurves.Linear, SecondsToFade);
    }

    private void ItemExited(PickupableItem item)
    {
        // An item that was refused on entry may have no StasisFieldItem. One that has it keeps it,
        // inactive, for the next entry.
        if (item.WorldItem.GetPropertyItem<StasisFieldItem>() is { } floating) floating.DeactivateStasis(permanent: false);
        if (itemCollectionZone.Count == 0 && hoverQuillfenAudioSource != null) hoverQuillfenAudioSource.ApplyVolumeCurve(CommonCurves.InverseLinear, SecondsToFade);
    }
}

/// <summary>What a stasis field makes of an item: it hangs in the air and bobs.</summary>
[PropertyItemSettings(SaveAndLoad = false)]
public class StasisFieldItem : PropertyItem, IManualFixedUpdate
{
    // Metres and radians a second, squared and not.
    private const float Bob = 0.3f, BobSpeed = 3f;

    private record struct RigidbodyInfo(Body rb, bool wasGravityEnabled, float oldDrag, float oldAngularDrag);

    private readonly List<RigidbodyInfo> rbInfos = [];
    private float stasisTime;

    public bool IsStasisActive { get; private set; }

    public static bool IsInStasis(WorldItem worldItem) => worldItem.GetPropertyItem<StasisFieldItem>() is { IsStasisActive: true };

    public void ActivateStasis(float drag, float angularDrag)
    {
        // A second activation would record the field's own drag as the old one, and the item would
        // keep it after leaving.
        if (IsStasisActive) return;

        foreach (var body in AllBelow<Body>())
        {
            rbInfos.Add(new(body, body.UseGravity, body.Drag, body.AngularDrag));
            (body.Drag, body.AngularDrag) = (drag, angularDrag);
        }
        (stasisTime, IsStasisActive) = (Time.Now, true);
        UpdateManager.RegisterManualFixedUpdate(this);
        StateChanged();
    }

    /// <summary>
    /// Minus gravity cancels the weight, and the sine is what remains: with gravity at -9.81 the
    /// push swings between 9.51 and 10.11, once in about 2.1 seconds. Bodies without gravity are
    /// passed over, as they have no weight to cancel and the push would carry them off.
    /// </summary>
    public void ManualFixedUpdate()
    {
        foreach (var info in rbInfos)
            if (info.rb != null && !info.rb.IsKinematic && info.rb.UseGravity)
                info.rb.AddForce(new Vector3(0f, (Bob * MathF.Sin(BobSpeed * (Time.Now - stasisTime))) - Physics.Gravity.y, 0f), ForceKind.Acceleration);
    }

    public void DeactivateStasis(bool permanent)
    {
        if (!IsStasisActive) return;

        foreach (var info in rbInfos)
            if (info.rb != null) (info.rb.Drag, info.rb.AngularDrag, info.rb.UseGravity) = (info.oldDrag, info.oldAngularDrag, info.wasGravityEnabled);
        rbInfos.Clear();
        // Cleared before Destroy, so that OnDestroyed does not unregister a second time.
        IsStasisActive = false;
        UpdateManager.UnRegisterManualFixedUpdate(this);
        StateChanged();
        if (permanent) Destroy(this);
    }

    protected override void OnDestroyed()
    {
        if (IsStasisActive) UpdateManager.UnRegisterManualFixedUpdate(this);
        base.OnDestroyed();
    }
}
