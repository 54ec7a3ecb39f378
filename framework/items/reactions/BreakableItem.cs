/*
 * Turns hard contacts into a break: the item leaves the hand, comes off what it is attached to,
 * swaps its visible parts, spawns pieces and, if so set, destroys itself. Contacts arrive from the
 * object itself or from one chosen collider, and HandleCollision filters them by protection time,
 * hand, attachment and speed. What passes waits in a routine until the end of the frame and then
 * goes through Break to PerformBreak. Direct calls of Break skip those filters. The broken flag is
 * saved, and loading it runs PerformBreak again without effects.
 */
using System.Collections;
using QuillfenVR.Audio;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Breaks when it is hit hard enough, or when somebody says so.</summary>
public class BreakableItem : PropertyItem
{
    /// <summary>Seconds after it has appeared or come off something, when things still settle.</summary>
    private const float BREAK_PROTECTION_DURATION = 0.25f;
    /// <summary>
    /// The first is compared with the threshold, not with a blow, to decide CracksInHand. The
    /// second caps the speed of a hand led by a pointer.
    /// </summary>
    private const float LIGHT_KNOCK = 1.5f, HARDEST_BY_POINTER = 4f; // metres a second

    [Authored] private SceneObject[] objectsToDisableOnBreak = [];
    [Authored] private SceneObject[] objectsToEnableOnBreak = [];
    [Authored] private SceneObject[] TemplatesToSpawnOnBreak = [];
    [Authored] private OneShotEffect effectToPlayOnBreak;
    [Authored] private bool useWorldItemColorOnBreakEffect;
    [Authored] private SoundClip[] breakSoundEffects = [];
    [Authored] private AttachItem attachItem;

    /// <summary>Metres a second.</summary>
    [Authored] private float breakThreshold = 8f;
    [Authored] private bool breaksFromCollision = true, breakableWhileAttached = true, detachOnBreak = true, destroyOnBreak = true;
    [Authored] private List<WorldItemData> objectsToIgnoreCollisionWith = [];

    /// <summary>With one of these, blows elsewhere do no harm.</summary>
    [Authored] private CollisionEvents specificColliderToListenTo;
    [Authored] private Transform spawnedTemplateGodParent;
    [Authored] private bool breakableWhileInHand = true;

    /// <summary>For what the player takes to the head: there the blow itself makes no sound.</summary>
    [Authored] private bool onlySoundOnPlayerHit;
    [Authored] private float breakSoundMinVolume = 1f, breakSoundMaxVolume = 1f, breakSoundMinPitch = 1f, breakSoundMaxPitch = 1f;
    [Authored] private AudioSourceHelper audioPreset;
    [Authored] private bool canBreakMultipleTimes, onlyBreakOnFirstImpact;

    [SaveAndLoad] private bool hasDoneFirstImpact;
    [SaveAndLoad] private bool broken;
    /// <summary>
    /// Runs parallel to TemplatesToSpawnOnBreak: slot i holds the piece from template i. The same
    /// array goes to the listeners at each break and is filled anew by the next one.
    /// </summary>
    private SceneObject[] templatesSpawnedOnBreak;
    private float breakProtectionEndTime, breakProtectionPauseTime;
    /// <summary>
    /// Set from the moment a blow is accepted until the frame ends, so further contacts in between
    /// do not start a second break.
    /// </summary>
    private Routine waitForFrameThenBreakRoutine;

    public event Action<BreakableItem> OnBreak;

    /// <summary>With the pieces, by template.</summary>
    public event Action<BreakableItem, SceneObject[]> OnBreakAndSpawnItems;
    public event Action<BreakableItem, WorldItem> OnBreakAgainstWorldItem;

    public float BreakThreshold => breakThreshold;
    public IReadOnlyList<SceneObject> Pieces => TemplatesToSpawnOnBreak;

    /// <summary>A light knock is enough to have what is in it.</summary>
    public bool CracksInHand =>
        Enabled
        && !broken
        && breaksFromCollision
        && breakableWhileInHand
        && breakThreshold < LIGHT_KNOCK
        && TemplatesToSpawnOnBreak.Length > 0;

    public bool Broken => broken;
    public void SetBreakThreshold(float value) => breakThreshold = value;
    public void SetBreakSoundEffects(SoundClip[] clips) => breakSoundEffects = clips;
    /// <summary>
    /// Both arrays change together, because SpawnPieces writes by the templates' index and would
    /// run past the end of a shorter one.
    /// </summary>
    public void SetTemplatesToSpawnOnBreak(SceneObject[] templates) =>
        (TemplatesToSpawnOnBreak, templatesSpawnedOnBreak) = (templates, new SceneObject[templates.Length]);

    /// <summary>
    /// An item that has no BreakableItem counts as not broken, since null does not match the
    /// pattern.
    /// </summary>
    public static bool IsBroken(WorldItem worldItem) => worldItem.GetPropertyItem<BreakableItem>() is { broken: true };

    // ---- life ----
    protected override void FlexibleAwake()
    {
        foreach (var piece in objectsToEnableOnBreak) piece.SetActive(false);
        templatesSpawnedOnBreak = new SceneObject[TemplatesToSpawnOnBreak.Length];
        if (specificColliderToListenTo != null) specificColliderToListenTo.OnEnterCollision += SpecificCollider_OnEnterCollision;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Resumes what was left of the protection, but gives at least 0.25 seconds. With an end at
        // 12 and a pause at 11, enabling at 50 protects until 51. With an end at 12 and a pause at
        // 20, the rest is negative and it protects until 50.25.
        Protect(MathF.Max(breakProtectionEndTime - breakProtectionPauseTime, BREAK_PROTECTION_DURATION)); // what was falling as its place fell asleep falls on
        if (attachItem != null) attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Freezes the rest of the protection: OnEnabled subtracts this time from the end time.
        breakProtectionPauseTime = Time.Now;
        if (attachItem is not null) attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (specificColliderToListenTo is not null) specificColliderToListenTo.OnEnterCollision -= SpecificCollider_OnEnterCollision;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Calls PerformBreak directly, because Break would turn away an item that is already
        // broken. Suppressing the visual effects also keeps the pieces from being spawned a second
        // time.
        if (broken) PerformBreak(null, surpressVisualEffects: true, surpressAudioEffects: true);
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment) => Protect();

    /// <summary>For a moment no blow does it any harm.</summary>
    public void Protect(float seconds = BREAK_PROTECTION_DURATION) =>
        (breakProtectionPauseTime, breakProtectionEndTime) = (Time.Now, Time.Now + seconds);

    // ---- blows ----
    protected override void OnContactBegan(Contact contact)
    {
        // With a chosen collider its own event brings the contact, and this path stays silent.
        if (specificColliderToListenTo == null) HandleCollision(contact);
    }

    private void SpecificCollider_OnEnterCollision(CollisionEvents events, Contact contact) => HandleCollision(contact);

    /// <summary>Breaks it if the blow is hard enough. What sticks to a wall has no body of its own, and hears of its blows from somebody else.</summary>
    public void HandleCollision(Contact contact)
    {
        // Contacts in the protected time are dropped whole, so they do not use up the first impact
        // either.
        if (!Enabled || (broken && !canBreakMultipleTimes) || !breaksFromCollision || Time.Now < breakProtectionEndTime) return;

        // Null unless the item is in a hand right now. The speed below depends on it as well as
        // the check that follows.
        var hand = GrabbableItem is { IsCurrInHand: true } held ? held.CurrInteractableHand : null;
        if (hand != null && !breakableWhileInHand) return;
        if (attachItem != null && attachItem.HasParent && !breakableWhileAttached) return;

        // Comes before the speed test, so even a gentle touch counts as the first impact. With a
        // threshold of 8, a touch at 1 metre a second breaks nothing and uses up the chance; the
        // next contact to get here turns the component off.
        if (onlyBreakOnFirstImpact)
        {
            if (hasDoneFirstImpact)
            {
                Enabled = false;
                return;
            }
            hasDoneFirstImpact = true;
            StateChanged();
        }

        // A held thing is as fast as the hand, whatever gives way in between.
        float speed = (hand != null ? hand.GetCurrentObjectReleaseVelocity() : contact.RelativeVelocity).Length;
        // With the default threshold of 8, a pointer swing at 12 counts as 4 and breaks nothing,
        // while an item with a threshold of 3 still breaks.
        if (hand is { IsLedByPointer: true }) speed = MathF.Min(speed, HARDEST_BY_POINTER); // who only looks elsewhere takes a plate along faster than any arm
        // A blow exactly at the threshold is enough.
        if (speed < breakThreshold || waitForFrameThenBreakRoutine != null) return;

        // The body's object is asked first and the collider's own object only if that has no item.
        // Against a bare wall both give nothing, and the break goes on with a null hitItem.
        var hitItem = contact.OtherBody != null ? contact.OtherBody.Get<WorldItem>() : null;
        if (hitItem == null) hitItem = contact.Other.Get<WorldItem>();
        if (hitItem != null && (objectsToIgnoreCollisionWith.Contains(hitItem.Data) || IsBeingTaken(hitItem))) return;

        waitForFrameThenBreakRoutine = Start(WaitForFrameThenBreak(hitItem));
    }

    /// <summary>It still turns into its place in the hand, and may sweep over its neighbours.</summary>
    private static bool IsBeingTaken(WorldItem item) =>
        item.PickupableItem is { IsCurrInHand: true } taken && Time.Now < taken.TimeOfLastGrab + BREAK_PROTECTION_DURATION;

    /// <summary>Breaks it once the physics step is over.</summary>
    private IEnumerator WaitForFrameThenBreak(WorldItem hitItem)
    {
        // The field is cleared even if the routine is disposed while it waits; a value left behind
        // would block later blows in HandleCollision. It is also cleared before Break, so an item
        // that breaks repeatedly can take the next blow.
        try
        {
            yield return Wait.EndOfFrame;
        }
        finally
        {
            waitForFrameThenBreakRoutine = null;
        }
        // A hit on something that is not an item leaves hitItem null, and the sound plays.
        Break(hitItem, surpressAudioEffects: onlySoundOnPlayerHit && hitItem != null && BodyPartItem.IsPlayerBodyPart(hitItem));
    }

    // ---- breaking ----
    public void Break(WorldItem hitItem = null, bool surpressVisualEffects = false, bool surpressAudioEffects = false)
    {
        // Neither protection, threshold nor Enabled matters here; only an earlier break can
        // refuse.
        if (!broken || canBreakMultipleTimes) PerformBreak(hitItem, surpressVisualEffects, surpressAudioEffects);
    }

    private void PerformBreak(WorldItem hitItem, bool surpressVisualEffects, bool surpressAudioEffects)
    {
        // The hand lets go first, before parts are hidden or the object is destroyed.
        GrabbableItem?.LeaveHand(applyReleaseForces: true);
        if (attachItem != null)
        {
            // Whether the item itself comes off depends on the setting; what is attached to it
            // comes off either way.
            if (detachOnBreak) attachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
            attachItem.ForceDetachChildren(playEffects: true);
        }
        Show(objectsToDisableOnBreak, false);
        Show(objectsToEnableOnBreak, true);
        if (!surpressAudioEffects && breakSoundEffects.Length > 0 && AudioManager.Instance)
        {
            AudioManager.Instance.Play(MathUtils.Random(breakSoundEffects), audioPreset, Transform.Position,
                SharedRandom.Range(breakSoundMinVolume, breakSoundMaxVolume), SharedRandom.Range(breakSoundMinPitch, breakSoundMaxPitch));
        }
        if (!surpressVisualEffects) SpawnPieces();

        // Set before OnBreak, so a listener that reads Broken gets true, and one that calls Break
        // starts no second round unless repeated breaks are allowed.
        broken = true;
        StateChanged();
        OnBreak?.Invoke(this);
        if (hitItem != null) OnBreakAgainstWorldItem?.Invoke(this, hitItem);
        if (!destroyOnBreak) return;

        // Reported while the item still exists, ahead of its destruction.
        WorldItem.Report(WorldEvents.DESTROYED);
        Destroy(SceneObject);
    }

    private void SpawnPieces()
    {
        // The chosen parent is used only when the item destroys itself. One that stays puts its
        // pieces under the transient root.
        var parent = destroyOnBreak && spawnedTemplateGodParent != null ? spawnedTemplateGodParent : this.GetTransientSceneRoot();
        for (int i = 0; i < TemplatesToSpawnOnBreak.Length; i++)
            templatesSpawnedOnBreak[i] = SpawnUtils.SpawnFromTemplateWithCreator(TemplatesToSpawnOnBreak[i], WorldItem, Transform.Position, Transform.Rotation, parent);
        if (effectToPlayOnBreak != null && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(effectToPlayOnBreak, Transform.Position, Transform.Rotation, useWorldItemColorOnBreakEffect ? WorldItem.OverallColor : null);
        // Comes ahead of OnBreak, and on a first break Broken is still false here. It is raised
        // even with no templates, with an empty array.
        OnBreakAndSpawnItems?.Invoke(this, templatesSpawnedOnBreak);
    }

    /// <summary>Makes one whole again that has outlived its breaking.</summary>
    public void Fix()
    {
        // An item that destroys itself on breaking has nothing left to mend, so it is refused.
        if (!broken || destroyOnBreak) return;

        // Reverses the swap made by PerformBreak. Pieces already spawned stay where they are.
        Show(objectsToDisableOnBreak, true);
        Show(objectsToEnableOnBreak, false);
        broken = false;
        StateChanged();
    }

    private static void Show(SceneObject[] things, bool isShown)
    {
        // Empty entries are passed over, so one missing object does not stop the others from being
        // switched.
        foreach (var thing in things)
            if (thing != null) thing.SetActive(isShown);
    }
}
