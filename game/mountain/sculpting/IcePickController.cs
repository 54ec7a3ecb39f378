using QuillfenVR;

/// <summary>Breaks ice with its tip: a cube of a sculpture, or at once whatever else is made of it.</summary>
public class IcePickController : Component, IWorksAtTip
{
    private const float TipContactOffset = 0.001f, SecondsBetweenBlows = 0.12f, SecondsToComeDown = 0.12f;

    private static readonly Collider[] AtMark = new Collider[8];

    [Authored] private Collider tipCollider;
    [Authored] private OneShotEffect breakFx, breakFx_LowPerf;

    private PickupableItem pickupable;
    private float lastBlow = float.NegativeInfinity, lastRaised;

    public Ray Tip => new(tipCollider.Transform.Position, Transform.Up);
    public bool Strikes => true;

    private HandGuide Guide => pickupable.CurrInteractableHand?.Guide;

    protected override void OnCreated()
    {
        pickupable = Get<PickupableItem>();
        tipCollider.ContactOffset = TipContactOffset;
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.Own == tipCollider && Guide is not { IsStriking: false }) Strike(contact.Other, contact.Points[0].Position);
    }

    /// <summary>What a pointer means breaks once the pick has come down, also in a narrow hole, where the handle meets the ice first.</summary>
    protected override void OnFrame()
    {
        if (Guide is not { IsStriking: true } guide) lastRaised = Time.Now;
        else if (lastBlow <= lastRaised && Time.Now > lastRaised + SecondsToComeDown)
            foreach (var there in AtMark.AsSpan(0, Physics.OverlapSphere(guide.Struck, TipContactOffset, AtMark))) Strike(there, guide.Struck);
    }

    private void Strike(Collider ice, Vector3 place)
    {
        // On an edge it meets two cubes at once.
        if (ice.Body is not { } struck || Time.Now < lastBlow + SecondsBetweenBlows) return;

        if (struck.GetAbove<IceSculptingStationController>() is { } station)
        {
            if (station.BreakBlock(ice, Guide?.Struck)) lastBlow = Time.Now;
            return;
        }
        if (struck.TryGet(out IceBlockWithItem block) && block.TryGet(out MeltableItem melting)) melting.Melt(immediate: true);
        else if (struck.TryGet(out MeltByHotLiquid frozen)) frozen.FinishMeltIfNeeded();
        else return;

        lastBlow = Time.Now;
        OneShotEffectManager.Instance.PlayEffect(FenPlatformManager.IsPerformanceLevelBelowStandard ? breakFx_LowPerf : breakFx, place, Quaternion.Identity, Color.White);
    }
}
