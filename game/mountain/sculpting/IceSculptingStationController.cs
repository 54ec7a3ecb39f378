/*
 * Runs a carving station where a block of ice is shattered, replaced, coloured and decorated.
 * Enabling subscribes to hinges, dial, drawer, bottle and model; disabling undoes this. A pull of
 * the reset hinge goes through Reset, which shatters the old ice while its cells can still be
 * read, and then BringNewBlock, which refills the hidden model and shows it after the animation.
 * Dial and bottle events meet in SetBottleColor, which works on the shared currentBottle.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>A block of ice on a turntable, to be carved after two pictures.</summary>
public partial class IceSculptingStationController : BrainControlledModule
{
    private const float SecondsToTurnBack = 0.25f, Middle = 0.5f;
    private const int Few = 8, Some = 32;

    [Authored] private VoxelModel sculptureModel;
    [Authored] private Body sculptureRigidbody;
    [Authored] private WorldItem worldItem;

    /// <summary>A new block at its upper end.</summary>
    [Authored] private GrabbableHinge resetHinge;

    /// <summary>The turntable.</summary>
    [Authored] private GrabbableHinge spinnerHinge;
    [Authored] private ClipPlayer resetAnimation;
    [Authored] private ParticleSystem resetPFX, breakAllPFX;
    [Authored] private SoundClip[] breakAllClips = [], breakSomeClips = [], breakFewClips = [];

    /// <summary>Added to the ice's colour.</summary>
    [Authored] private Color pfxColorOffset = new(0.5f, 0.5f, 0.5f);

    // What gives colour and decoration.
    [Authored] private AttachPoint bottleAttach;
    [Authored] private GrabbableHinge colorDial;
    [Authored] private MeshRenderer showColorRenderer;
    [Authored] private Material[] coloredMaterials = [];
    [Authored] private GrabbableSlider drawerSlider;
    [Authored] private AttachPoint[] decorSpawnAttaches = [];

    private readonly TimeManager.DelegateTimeComplete stopResetParticles, tryQueuedRebuildModel;
    private IceSculptingColorBottle currentBottle;

    public event Action OnReset = delegate { };

    /// <summary>
    /// Made here because a field initialiser can't use instance members. The lambda reads resetPFX
    /// only when it runs, so the field may still be unset now. Keeping the delegate lets Reset
    /// cancel the very one it scheduled.
    /// </summary>
    public IceSculptingStationController() => (stopResetParticles, tryQueuedRebuildModel) = (() => resetPFX.Stop(), TryQueuedRebuildModel);

    public VoxelModel Model => sculptureModel;
    public Body Rigidbody => sculptureRigidbody;
    public WorldItem WorldItem => worldItem;

    protected override void OnStarted()
    {
        currentBottle = bottleAttach.GetAttachedItem(0) is { } bottle ? bottle.Get<IceSculptingColorBottle>() : null;
        SetBottleColor();
        BeginWhereLeftOff();
    }

    protected override void OnEnabled()
    {
        judgementPull.OnLowerLocked += JudgementPull_OnLowerLocked;
        resetHinge.OnUpperLocked += ResetHinge_OnUpperLocked;
        sculptureModel.OnLiquidHit += Model_OnLiquidHit;
        colorDial.OnSnapIndexSelected += ColorDial_OnSnapIndexSelected;
        bottleAttach.OnChildAttached += BottleAttach_OnChildAttached;
        bottleAttach.OnRefilled += BottleAttach_OnRefilled;
        drawerSlider.OnLowerLocked += Drawer_OnLowerLocked;
        drawerSlider.OnLowerUnlocked += Drawer_OnLowerUnlocked;
        // OnDisabled cancels the delayed attempt but leaves the flag, so a rebuild that was still
        // queued is taken up again here.
        if (isModelRebuildQueued) TryRebuildModel();
    }

    protected override void OnDisabled()
    {
        judgementPull.OnLowerLocked -= JudgementPull_OnLowerLocked;
        resetHinge.OnUpperLocked -= ResetHinge_OnUpperLocked;
        sculptureModel.OnLiquidHit -= Model_OnLiquidHit;
        colorDial.OnSnapIndexSelected -= ColorDial_OnSnapIndexSelected;
        bottleAttach.OnChildAttached -= BottleAttach_OnChildAttached;
        bottleAttach.OnRefilled -= BottleAttach_OnRefilled;
        drawerSlider.OnLowerLocked -= Drawer_OnLowerLocked;
        drawerSlider.OnLowerUnlocked -= Drawer_OnLowerUnlocked;
        TimeManager.CancelInvoke(tryQueuedRebuildModel);
        HideCorrectness();
    }

    // ---- a new block ----

    /// <summary>As if the handle had been pulled.</summary>
    public void ResetIceSculpture() => ResetHinge_OnUpperLocked(resetHinge, isInitial: false);

    private void ResetHinge_OnUpperLocked(GrabbableHinge hinge, bool isInitial)
    {
        // Has to come before BringNewBlock: Shatter counts and reads the old cells, which
        // FillModel resets. With isInitial no effects play and no new block is brought.
        Reset(playEffects: !isInitial);
        resetHinge.Grabbable?.LeaveHand();
        if (!isInitial) Start(BringNewBlock());
    }

    /// <summary>The old one is in pieces; the new one comes when they have fallen.</summary>
    private IEnumerator BringNewBlock()
    {
        sculptureModel.SceneObject.SetActive(false);
        // The finally block also runs if filling throws or the iterator is disposed during the
        // wait, so the model is shown and the hinge turned back even then. Both are tested first,
        // as they may be gone by that time.
        try
        {
            FillModel();
            yield return Wait.Seconds(resetAnimation.Clip.Length);
        }
        finally
        {
            if (sculptureModel)
            {
                sculptureModel.SceneObject.SetActive(true);
                sculptureModel.Transform.LocalScale = Vector3.One;
            }
            if (resetHinge) resetHinge.TweenToNormalizedAxisValue(0f, SecondsToTurnBack);
        }
    }

    private void FillModel()
    {
        sculptureModel.Reset();
        ClearEdges();
        // Set before the call, so that the request is already on record when TryRebuildModel runs.
        isModelRebuildQueued = true;
        TryRebuildModel();
        spinnerHinge.TweenToNormalizedAxisValue(Middle, SecondsToTurnBack);
    }

    private void Reset(bool playEffects)
    {
        Stop(breakBlocksRoutine);
        Stop(growBlockRoutine);
        HideMarks();
        OnReset();
        if (!playEffects) return;

        if (sculptureModel.NumFilled() is var cubes and > 0) Shatter(cubes);
        resetAnimation.Play();
        resetPFX.Play();
        // A second reset must not be cut short by the timer of the first. With a clip of 2 seconds
        // and pulls at 0 and 1.5, the particles would otherwise stop at 2; now they stop at 3.5.
        TimeManager.CancelInvoke(stopResetParticles);
        TimeManager.Invoke(stopResetParticles, resetAnimation.Clip.Length);
    }

    private void Shatter(int cubes)
    {
        // Up to 7 cubes take a sound from breakFewClips, 8 to 31 from breakSomeClips, 32 or more
        // from breakAllClips. If shards of an earlier break are still playing, they are stopped
        // and no new sound is heard.
        if (breakAllPFX.IsPlaying) breakAllPFX.Stop();
        else
            AudioManager.Instance.Play(MathUtils.Random(cubes < Few ? breakFewClips : cubes < Some ? breakSomeClips : breakAllClips), sculptureModel.Transform.Position);

        // A shard where there was ice, in its colour.
        breakAllPFX.Clear();
        breakAllPFX.Play();
        // One step is simulated at once, so that the loop below finds freshly emitted particles.
        breakAllPFX.Simulate(Time.StepLength);
        // The loop variable is a reference, so the writes change the particle itself. A shard over
        // an empty cell gets no time left and vanishes.
        foreach (ref var shard in breakAllPFX.Particles)
        {
            sculptureModel.GetCellCoordsAtPosition(breakAllPFX.StaysInWorld ? shard.position : breakAllPFX.Transform.ToWorldPoint(shard.position), out int x, out int y, out int z);
            var cell = sculptureModel.GetCellData(x, y, z);
            if (cell.IsFilled) shard.color = cell.Color + pfxColorOffset;
            else shard.remaining = 0f;
        }
    }

    // ---- colour and decoration ----
    private void ColorDial_OnSnapIndexSelected(GrabbableHinge dial, int index)
    {
        if (MathUtils.IsIndexInRange(coloredMaterials, index)) showColorRenderer.SharedMaterial = coloredMaterials[index];
        SetBottleColor();
    }

    private void BottleAttach_OnChildAttached(AttachPoint point, Attachment attachment) => SetBottleColor();

    private void BottleAttach_OnRefilled(AttachPoint point, Attachment attachment)
    {
        // A refill brings another bottle, so the reference is replaced before colouring; otherwise
        // the dial would go on colouring the old one.
        currentBottle = attachment.ChildItem.Get<IceSculptingColorBottle>();
        SetBottleColor();
    }

    private void SetBottleColor()
    {
        if (currentBottle == null) return;

        int index = colorDial.CurrentSnapIndex;
        // A dial index outside the snap values falls back to the initial one: with 5 values, 3 is
        // passed on, but -1 or 5 is not.
        currentBottle.SetColorIndex(MathUtils.IsIndexInRange(colorDial.SnapValues, index) ? index : colorDial.InitialSnapIndex);
    }

    private void Drawer_OnLowerUnlocked(GrabbableSlider drawer) => OfferDecorations(true);
    private void Drawer_OnLowerLocked(GrabbableSlider drawer, bool isInitial) => OfferDecorations(false);

    private void OfferDecorations(bool isOpen)
    {
        foreach (var point in decorSpawnAttaches) point.SceneObject.SetActive(isOpen);
    }

    /// <summary>For developers: shows at once how decorations sit, on each face that can have one.</summary>
    /// <param name="index">Which one, unless each is drawn by lot.</param>
    public void Debug_SpawnDecosOnExposedFaces(bool useRandom, int index)
    {
        for (int z = 0; z < sculptureModel.ResolutionZ; z++)
            for (int y = 0; y < sculptureModel.ResolutionY; y++)
                for (int x = 0; x < sculptureModel.ResolutionX; x++)
                {
                    if (sculptureModel.GetCellData(x, y, z) is not { IsFilled: true } cell) continue;

                    foreach (var face in cell.AttachPoints)
                    {
                        if (face == null) continue;

                        // The index wraps round: with 3 places, 4 picks place 1.
                        var giver = useRandom ? MathUtils.Random(decorSpawnAttaches) : decorSpawnAttaches[index % decorSpawnAttaches.Length];
                        giver.ChildPrefabs[0].Copy().Get<AttachItem>().ForceAttachTo(face, playEffects: false, mute: true);
                    }
                }
    }
}
