/*
 * Runs a firework as a state machine with one coroutine for each ExplosiveState. Power lights it,
 * Lit and Reacting count their timers up frame by frame and choose the next state, and Exploded
 * does the blast and destroys the object. Water during either count leads back to Unlit. The
 * timers are fields and not locals, so a burn that was cut off by disabling goes on where it
 * stopped. Subclasses hook in through OnStateChange, the two ticks and SpawnExplosion, and each
 * state calls OnStateChange before its own work.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

public enum ExplosiveState { Unlit, Lit, Reacting, Exploded }

/// <summary>Lit by electricity, it burns down, reacts and blows up, and lights what it touches meanwhile. Water puts it out.</summary>
public class ExplosiveObject : Component, IWorksAtTip
{
    private const float SootFade = 0.75f, SootHold = 2f, SoundFade = 0.3f;

    [Authored] private GrabbableItem grabbableItem;
    [Authored] private ConductiveObject conductiveObject;

    // Seconds.
    [Authored] private float litDuration, reactionDuration;
    [Authored] private AudioSourceHelper audioSourceHelper, explosionPreset;
    [Authored] private SoundClip[] reactionAudioClips = [], explosionAudioClips = [];
    /// <summary>
    /// Protected because Firework swaps it whenever its ring is turned; SpawnExplosion reads it
    /// only at the blast.
    /// </summary>
    [Authored] protected SceneObject explosionPrefab;

    /// <summary>A hand that still holds it then gets black fingers.</summary>
    [Authored] private bool coverHandInSuteOnReaction;
    [Authored] private float blastForceStrength = 100f;
    [Authored] private PhysicsItemCollectionZone blastForceZone;
    [Authored] private AttachItem attachItem;
    [Authored] private float hapticsAmountWhenCountingDown = 650f;
    [Authored] private Color sootCoveredHandColor = new(0.2f, 0.2f, 0.2f);

    private readonly SimpleStateMachine<ExplosiveState> stateMachine;
    /// <summary>
    /// Unlit does not reset it, so one that is lit again burns only for the rest: of 5 seconds with
    /// 2 burnt, 3 remain.
    /// </summary>
    private float litTimer;

    public ExplosiveObject()
    {
        stateMachine = new(this)
        {
            [ExplosiveState.Unlit] = Unlit,
            [ExplosiveState.Lit] = Lit,
            [ExplosiveState.Reacting] = Reacting,
            [ExplosiveState.Exploded] = Exploded,
        };
    }

    public event Action<ExplosiveObject> OnExplosion;

    public ExplosiveState State => stateMachine.CurrentState;
    public virtual Ray Tip => conductiveObject.End;
    protected GrabbableItem Grabbable => grabbableItem;
    protected HoldHaptic Trembling { get; private set; }
    /// <summary>
    /// Nothing in this class sets it back. Firework does so in Unlit, and also reads it to tell how
    /// long it has been flying.
    /// </summary>
    protected float ReactionTimer { get; set; }
    public bool isInWater => BuoyancyBodyController.IsAnyPercentageUnderWaterByWorldItem(grabbableItem.WorldItem);

    // ---- life ----
    protected override void OnCreated() => Trembling = new(grabbableItem, hapticsAmountWhenCountingDown);

    protected override void OnEnabled()
    {
        conductiveObject.OnPoweredStateChanged += PowerStateChanged;
        grabbableItem.OnGrabbed += GrabbableItem_OnGrabbed;
        if (State is ExplosiveState.Lit or ExplosiveState.Reacting) stateMachine.ChangeState(State); // out of the backpack, it burns on
        stateMachine.Run();
    }

    protected override void OnDisabled()
    {
        stateMachine.Stop();
        conductiveObject.OnPoweredStateChanged -= PowerStateChanged;
        grabbableItem.OnGrabbed -= GrabbableItem_OnGrabbed;
        Trembling.End();
    }

    // ---- what happens to it ----
    private void PowerStateChanged(ConductiveObject conductive, bool isPowered)
    {
        // Only a dry, unlit one takes fire, so power that comes again while it burns cannot
        // restart the count.
        if (!isPowered || State != ExplosiveState.Unlit || isInWater) return;

        stateMachine.ChangeState(ExplosiveState.Lit);
        grabbableItem.WorldItem.Report(WorldEvents.USED);
    }

    private void GrabbableItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        // Covers a hand that takes it when it already burns. Sparkler's LitTick also calls Begin,
        // for one that was lit in the hand.
        if (State == ExplosiveState.Lit) Trembling.Begin();
    }

    public void ExplodeImmediately()
    {
        // The test keeps Exploded from being entered a second time, which would repeat the blast
        // and the event.
        if (State != ExplosiveState.Exploded) stateMachine.ChangeState(ExplosiveState.Exploded);
    }

    // ---- states ----
    protected virtual void OnStateChange(ExplosiveState newState) { }

    /// <param name="progress">From 0 to 1, or a little more at the end.</param>
    protected virtual void LitTick(float progress) { }

    /// <inheritdoc cref="LitTick"/>
    protected virtual void ReactionTick(float progress) { }

    private IEnumerator Unlit()
    {
        OnStateChange(ExplosiveState.Unlit);
        // Takes back what Reacting switched on, so that one put out by water no longer lights its
        // neighbours.
        conductiveObject.SetIsSource(false);
        audioSourceHelper.Stop();
        Trembling.End();
        yield break;
    }

    private IEnumerator Lit()
    {
        OnStateChange(ExplosiveState.Lit);
        // The timer grows before the tick, so the last progress can pass 1: 4.99 of 5 seconds plus
        // a frame of 0.02 gives 1.002. A duration of 0 skips the loop, and with it the division.
        while (litTimer < litDuration && !isInWater)
        {
            litTimer += Time.Delta;
            LitTick(litTimer / litDuration);
            yield return null;
        }
        // Water is asked again here and wins, even if the time ran out in the same frame.
        stateMachine.ChangeState(isInWater ? ExplosiveState.Unlit : ExplosiveState.Reacting);
    }

    private IEnumerator Reacting()
    {
        OnStateChange(ExplosiveState.Reacting);
        // From here on it is a source of power itself, which is how fire passes to other
        // explosives that it touches.
        conductiveObject.SetIsSource(true);
        if (coverHandInSuteOnReaction && grabbableItem.IsCurrInHand) BlackenHand(grabbableItem.CurrInteractableHand);
        if (attachItem != null && attachItem.HasParent) attachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        audioSourceHelper.Pitch = SharedRandom.Range(0.8f, 1.2f);
        if (reactionAudioClips.Length > 0) audioSourceHelper.Play(MathUtils.Random(reactionAudioClips));
        while (ReactionTimer < reactionDuration && !isInWater)
        {
            ReactionTimer += Time.Delta;
            ReactionTick(ReactionTimer / reactionDuration);
            yield return null;
        }
        stateMachine.ChangeState(isInWater ? ExplosiveState.Unlit : ExplosiveState.Exploded);
    }

    private void BlackenHand(InteractionHandController hand)
    {
        // The colour comes first, while the hand still holds it; then the forced release makes it
        // let go.
        hand.GetBelow<ColorableItem>()?.PingPongColor(sootCoveredHandColor, SootFade, SootHold);
        hand.TryRelease(applyReleaseForces: true, forced: true);
    }

    private IEnumerator Exploded()
    {
        // This must come before LeaveHand: Sparkler's override still needs the holding hand, to
        // put the burnt stick into it.
        OnStateChange(ExplosiveState.Exploded);
        OnExplosion?.Invoke(this);
        // Repeated from Reacting, because ExplodeImmediately can come here straight from Unlit or
        // Lit.
        conductiveObject.SetIsSource(true);
        grabbableItem.LeaveHand();
        audioSourceHelper.ApplyVolumeCurve(CommonCurves.InverseEase, SoundFade);
        // The blast, the effect and the sound all take their place from Transform, so they come
        // before Destroy.
        if (blastForceZone != null) Blast.Hit(blastForceZone, Transform.Position, blastForceStrength);
        SpawnExplosion();
        grabbableItem.WorldItem.Report(WorldEvents.ACTIVATED);
        if (explosionAudioClips.Length > 0) AudioManager.Instance.Play(MathUtils.Random(explosionAudioClips), explosionPreset, Transform.Position);
        Destroy(SceneObject);
        yield break;
    }

    protected virtual void SpawnExplosion()
    {
        if (explosionPrefab != null) SpawnUtils.SpawnFromTemplate(explosionPrefab, Transform.Position, Transform.Rotation, this.GetTransientSceneRoot());
    }
}
