/*
 * Counts down once after power arrives and then explodes; nothing here puts it out.
 * PowerStateChanged sets the saved IsLit and starts the CountDown coroutine, which slides the fuse
 * and ends in Explode. GoOn starts that coroutine again for one that is lit but has not exploded,
 * both when it is enabled and after loading. Explode is virtual: here it destroys the object,
 * while RomanCandleController begins to shoot instead.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Once power reaches it, it counts down and explodes, even under water.</summary>
public class ExplosiveObject_Legacy : PropertyItem, IWorksAtTip
{
    [Authored] private GrabbableItem grabbableItem;
    [Authored] private ConductiveObject conductiveObject;
    [Authored] private SceneObject detonationEffectPrefab;
    [Authored] private PhysicsItemCollectionZone optionalBlastForceZone;

    /// <summary>Slides along as time runs out: a fuse.</summary>
    [Authored] private Transform moveWithDetonationCountdown;
    [Authored] private SceneObject[] activateWhenCountingDown = [];
    [Authored] private bool deactiveWhenCountDownComplete;
    [Authored] private ClipPlayer explosionAnimation;
    [Authored] private AnimationClip explosionClip;
    [Authored] private float timeToDetonation = 5f;
    [Authored] private float hapticsAmountWhenCountingDown = 650f;
    [Authored] private Vector3 localPosWhenReadyToDetonate;
    [Authored] private float optionalBlastForceAmount = 100f;

    private Vector3 startPosition;
    /// <summary>
    /// Seconds burnt so far. As a field it outlives disabling, so a new CountDown goes on from here
    /// and not from 0.
    /// </summary>
    private float countDown;

    public event Action<ExplosiveObject_Legacy> OnExplosion;

    public Ray Tip => conductiveObject.End;
    /// <summary>
    /// Not marked for saving. RomanCandleController works it out from its saved shots before it
    /// calls the base DeserializationCompleted.
    /// </summary>
    protected bool HasExploded { get; set; }
    protected HoldHaptic Trembling { get; private set; }
    protected virtual bool IsBurning => IsLit && !HasExploded;

    /// <summary>It goes on, out of the backpack and the next day.</summary>
    [SaveAndLoad] public bool IsLit { get; set; }

    // ---- life ----
    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        activateWhenCountingDown.SetActive(false);
        Trembling = new(grabbableItem, hapticsAmountWhenCountingDown);
        // Must be read before any countdown moves the fuse, since MoveFuse measures each step from
        // this place.
        if (moveWithDetonationCountdown != null) startPosition = moveWithDetonationCountdown.LocalPosition;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        conductiveObject.OnPoweredStateChanged += PowerStateChanged;
        grabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        WorldItem.OnPropertyItemChangedState += WorldItem_OnPropertyItemChangedState;
        GoOn();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // No countdown will run for this one any more, so its fuse is put straight at the end.
        if (HasExploded) MoveFuse(1f);
        // An inactive one is left alone here; OnEnabled calls GoOn when it wakes.
        if (IsActive) GoOn();
    }

    private void GoOn()
    {
        if (IsLit && !HasExploded) Start(CountDown());
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        conductiveObject.OnPoweredStateChanged -= PowerStateChanged;
        grabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        WorldItem.OnPropertyItemChangedState -= WorldItem_OnPropertyItemChangedState;
        Trembling.End();
    }

    private void WorldItem_OnPropertyItemChangedState(PropertyItem behaviour)
    {
        // Water is only logged, and the countdown takes no notice of it.
        if (BuoyancyBodyController.IsAnyPercentageUnderWaterByWorldItem(WorldItem)) Log.Info("Explosive Entered Water!", this);
    }

    private void PowerStateChanged(ConductiveObject conductive, bool isPowered)
    {
        // IsLit is not cleared again in this class, so only the first power counts.
        if (!isPowered || IsLit) return;

        IsLit = true;
        StateChanged();
        // Called here and not in GoOn, so the use is reported when it is lit, but not again when a
        // countdown is resumed.
        BeginCountdown();
        Start(CountDown());
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (IsBurning) Trembling.Begin();
    }

    // ---- counting down ----
    protected virtual void BeginCountdown() => grabbableItem.WorldItem.Report(WorldEvents.USED);

    private IEnumerator CountDown()
    {
        conductiveObject.SetIsSource(true);
        activateWhenCountingDown.SetActive(true);
        if (explosionAnimation != null) explosionAnimation.Play(explosionClip.Name);
        if (timeToDetonation > 0f) Trembling.Begin();
        // The fuse moves before the time is added, so its way runs from 0 to at most 1: with 5
        // seconds, 2.5 puts it halfway. A time of 0 or less skips the loop and the division.
        while (timeToDetonation > 0f && countDown <= timeToDetonation)
        {
            MoveFuse(countDown / timeToDetonation);
            countDown += Time.Delta;
            yield return null;
        }
        // Even without any countdown, at least one frame passes between lighting and explosion.
        yield return null;

        if (deactiveWhenCountDownComplete) activateWhenCountingDown.SetActive(false);
        Explode();
    }

    private void MoveFuse(float way)
    {
        if (moveWithDetonationCountdown != null) moveWithDetonationCountdown.LocalPosition = Vector3.Lerp(startPosition, localPosWhenReadyToDetonate, way);
    }

    public void ForceExplodeImmediately()
    {
        if (HasExploded) return;

        // CountDown may not have run yet, so it is made a source here as well.
        conductiveObject.SetIsSource(true);
        Explode();
    }

    protected virtual void Explode()
    {
        // Set before the event, so a listener that calls ForceExplodeImmediately on it returns at
        // once instead of exploding it again.
        HasExploded = true;
        OnExplosion?.Invoke(this);
        grabbableItem.LeaveHand();
        grabbableItem.Enabled = false;
        if (detonationEffectPrefab != null)
            SpawnUtils.SpawnFromTemplate(detonationEffectPrefab, Transform.Position, Transform.Rotation, this.GetTransientSceneRoot());
        if (optionalBlastForceZone != null) Blast.Hit(optionalBlastForceZone, Transform.Position, optionalBlastForceAmount);
        Destroy(SceneObject); // and so comes off what it hangs on
    }
}
