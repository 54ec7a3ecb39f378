using QuillfenVR;

/// <summary>Breaks ice with its tip: a cube of a sculpture, or at once whatever else is made of it.</summary>
public class IcePickController : Component, IWorksAtTip
{
    private const float TipContactOffset = 0.001f, SecondsBetweenBlows = 0.12f;

    [Authored] private Collider tipCollider;
    [Authored] private OneShotEffect breakFx, breakFx_LowPerf;

    private PickupableItem pickupable;
    private IceSculptingStationController lastIceSculptureController;
    private float lastBlow = float.NegativeInfinity;

    public Ray Tip => new(tipCollider.Transform.Position, Transform.Up);
    public bool Strikes => true;

    protected override void OnCreated()
    {
        pickupable = Get<PickupableItem>();
        tipCollider.ContactOffset = TipContactOffset;
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (pickupable.CurrInteractableHand is { Guide.IsStriking: false }) return;
        if (contact.Own != tipCollider || contact.OtherBody is not { } struck) return;

        if (lastIceSculptureController == null || lastIceSculptureController.Rigidbody != struck)
            lastIceSculptureController = struck.GetAbove<IceSculptingStationController>();
        // On an edge it meets two cubes at once.
        if (lastIceSculptureController != null && Time.Now > lastBlow + SecondsBetweenBlows)
        {
            lastBlow = Time.Now;
            lastIceSculptureController.BreakBlock(contact.Other, pickupable.CurrInteractableHand?.Guide?.Struck);
        }

        if (struck.TryGet(out IceBlockWithItem block) && block.TryGet(out MeltableItem ice)) ice.Melt(immediate: true);
        else if (struck.TryGet(out MeltByHotLiquid frozen)) frozen.FinishMeltIfNeeded();
        else return;

        OneShotEffectManager.Instance.PlayEffect(FenPlatformManager.IsPerformanceLevelBelowStandard ? breakFx_LowPerf : breakFx, contact.Points[0].Position, Quaternion.Identity, Color.White);
    }
}
