using System.Collections;
using QuillfenVR;
using QuillfenVR.Teleportation;

public delegate void KnittingNeedleContactEventHandler(KnittingNeedleController needle, KnittingNeedleController pairedNeedle, float contactDuration);

/// <summary>One of a pair of knitting needles. It tells when, and for how long, their tips touch.</summary>
public class KnittingNeedleController : PropertyItem, IWorksInPairs, IWorksByTrigger
{
    /// <summary>Seconds between the beginnings of two contacts.</summary>
    [Authored] private float contactCooldown = 0.15f;
    [Authored] private Transform yarnEmissionPoint;

    /// <summary>A contact begins at the inner one, and lasts until the outer one is left.</summary>
    [Authored] private TriggerEvents innerTipTrigger, outerTipTrigger;

    /// <summary>How it lies in a hand. Bare hands hold it at a place of their own.</summary>
    [Authored] private Transform autoOrient, autoOrientHandTracking;
    [Authored] private MeshRenderer[] coloredRenderers = [];

    /// <summary>It may lie against these without having been dropped.</summary>
    [Authored] private WorldItemData[] ignoredWorldItemDatas = [];

    private readonly HapticInfoObject contactHaptic = new();
    private Vector3 autoOrientDefaultLocalPosition;
    private KnittingNeedleController pairedNeedle;
    private float contactBeginTime;
    private bool isInContact;

    public event KnittingNeedleContactEventHandler OnContactBegin, OnContactUpdate, OnContactEnd;

    /// <summary>It was dropped, and has hit something.</summary>
    public event Action<KnittingNeedleController, Contact> OnCollidedOutOfHand = delegate { };

    public Transform YarnEmissionPoint => yarnEmissionPoint;
    public Transform Tip => innerTipTrigger.Transform;
    public KnittingNeedleController PairedNeedle => pairedNeedle;
    public float ContactCooldown => contactCooldown;

    GrabbableItem IWorksInPairs.Partner => pairedNeedle ? pairedNeedle.GrabbableItem : null;
    Ray? IWorksInPairs.End => new Ray(Tip.Position, Transform.Forward);

    public void _SetPairedNeedle(KnittingNeedleController needle) => pairedNeedle = needle;

    public void _SetColoredMaterial(Material material)
    {
        foreach (var renderer in coloredRenderers) renderer.SharedMaterial = material;
    }

    /// <summary>Makes it the mirror image of its partner.</summary>
    public void Flip()
    {
        yarnEmissionPoint.LocalRotation *= Quaternion.Euler(0f, 180f, 0f);
        var angles = autoOrient.LocalRotation.EulerAngles;
        autoOrient.LocalRotation = Quaternion.Euler(angles.x, -angles.y, -angles.z);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        autoOrientDefaultLocalPosition = autoOrient.LocalPosition;
        GrabbableItem.OnGrabbed += Grabbed;
        GrabbableItem.OnReleased += Released;
        innerTipTrigger.OnEnterTrigger += InnerTip_OnEnterTrigger;
        outerTipTrigger.OnExitTrigger += OuterTip_OnExitTrigger;
    }

    protected override void OnDisabled()
    {
        StopContact();
        GrabbableItem.OnGrabbed -= Grabbed;
        GrabbableItem.OnReleased -= Released;
        innerTipTrigger.OnEnterTrigger -= InnerTip_OnEnterTrigger;
        outerTipTrigger.OnExitTrigger -= OuterTip_OnExitTrigger;
        base.OnDisabled();
    }

    /// <summary>One that a saved game brings back alone isn't missing: its station has made two new ones.</summary>
    protected override void OnStarted()
    {
        if (!pairedNeedle) Destroy(SceneObject);
    }

    private void Grabbed(GrabbableItem item, InteractionHandController hand)
    {
        AddHaptic(hand);
        bool isBareHand = Rig.IsUsingHandTracking;
        autoOrient.LocalPosition = isBareHand ? autoOrientHandTracking.LocalPosition : autoOrientDefaultLocalPosition;
    }

    private void Released(GrabbableItem item, InteractionHandController hand) => hand.HapticsController.RemoveHaptic(contactHaptic);

    private void AddHaptic(InteractionHandController hand)
    {
        if (!hand.HapticsController.ContainsHaptic(contactHaptic)) hand.HapticsController.AddNewHaptic(contactHaptic);
    }

    // ---- tip to tip ----
    private bool IsPartnersTip(Collider other) => pairedNeedle && other.SceneObject == pairedNeedle.innerTipTrigger.SceneObject;

    private void InnerTip_OnEnterTrigger(Collider other)
    {
        if (isInContact || !IsPartnersTip(other) || Time.Now - contactBeginTime <= contactCooldown) return;
        if (TeleportManager.Instance is { IsTeleporting: true }) return; // on the way, hands are wherever they come to be

        (isInContact, contactBeginTime) = (true, Time.Now);
        if (GrabbableItem.CurrInteractableHand.Alive is { } hand) AddHaptic(hand);
        OnContactBegin?.Invoke(this, pairedNeedle, 0f);
        if (isInContact) Start(ReportContact());
    }

    private void OuterTip_OnExitTrigger(Collider other)
    {
        if (IsPartnersTip(other)) StopContact();
    }

    private IEnumerator ReportContact()
    {
        float began = contactBeginTime;
        yield return null;
        while (isInContact && contactBeginTime == began)
        {
            OnContactUpdate?.Invoke(this, pairedNeedle, Time.Now - contactBeginTime);
            yield return null;
        }
    }

    public void StopContact()
    {
        if (!isInContact) return;

        isInContact = false;
        if (GrabbableItem.CurrInteractableHand.Alive is { } hand) hand.HapticsController.RemoveHaptic(contactHaptic);
        OnContactEnd?.Invoke(this, pairedNeedle, Time.Now - contactBeginTime);
    }

    // ---- dropped ----
    protected override void OnContactBegan(Contact contact)
    {
        if (GrabbableItem.IsCurrInHand) return;

        var hit = contact.OtherBody?.Get<WorldItem>() ?? contact.Other.Get<WorldItem>();
        if (hit == null || Array.IndexOf(ignoredWorldItemDatas, hit.Data) < 0) OnCollidedOutOfHand(this, contact);
    }
}
