using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>A waffle iron for everything: whatever lies on its plate when the lid closes is a waffle when it opens. A waffle is baked once more.</summary>
public class WaffleMaker : CookingStation
{
    /// <summary>The lid; it is shut at its upper end.</summary>
    [Authored] private GrabbableHinge topHinge;
    [Authored] private AttachPoint itemAttach;
    [Authored] private AttachItemSizeNormalizer sizeNormalizer;

    /// <summary>What the closing lid leaves of the size of things on the plate.</summary>
    [Authored] private Curve waffleScaleCurve = new();
    [Authored] private ParticleSystem cookPFX;
    [Authored] private SoundClip cookClip, finishClip;
    [Authored] private WaffleItem voxelWafflePrefab;
    [Authored] private SandwichSplatItem splatPrefab;
    [Authored] private ParticleImpactZone splatParticleImpactZone;
    [Authored] private AttachRelationData[] waffleRelationDatas = [];

    private WaffleItem spawnedWaffle;

    private Routine waffling;

    public event Action<WaffleMaker, WaffleItem> OnCreatedWaffle;

    protected override void OnCreated()
    {
        ItemPhotographer.InitializeWaffleCam();
        VoxelWaffler.PreInitializeAsyncTaskSetup();
    }

    protected override void OnEnabled()
    {
        topHinge.OnUpperLocked += TopHinge_OnUpperLocked;
        topHinge.OnUpperUnlocked += TopHinge_OnUpperUnlocked;
        topHinge.OnUnlockedUpdate += RefreshPlateScale;
        splatParticleImpactZone.OnSpecificParticleAppliedUpdate += SplatParticleApplied;
        if (waffling is not null) Start(WatchOver()); // it went on while the place slept
    }

    protected override void OnDisabled()
    {
        topHinge.OnUpperLocked -= TopHinge_OnUpperLocked;
        topHinge.OnUpperUnlocked -= TopHinge_OnUpperUnlocked;
        topHinge.OnUnlockedUpdate -= RefreshPlateScale;
        splatParticleImpactZone.OnSpecificParticleAppliedUpdate -= SplatParticleApplied;
    }

    private void RefreshPlateScale() =>
        itemAttach.Transform.LocalScale = Vector3.One * (waffleScaleCurve.Evaluate(topHinge.NormalizedAxisValue) * sizeNormalizer.TargetScale);

    // ---- the lid ----
    private void TopHinge_OnUpperLocked(GrabbableHinge hinge, bool isInitial)
    {
        RefreshPlateScale();
        itemAttach.Enabled = false;
        if (isInitial || itemAttach.FirstAttachedItem is not { } item) return; // it was baked before the game was saved

        // A waffle that has become a shrub is something else again.
        if (item.WorldItem.GetPropertyItem<WaffleItem>() == null || item.WorldItem.GetPropertyItem<ShrubItem>() != null) Waffle(item.WorldItem);
        else if (item.WorldItem.GetPropertyItem<CookableItem>() is { } food)
        {
            if (food.IsCooked) food.IsBurned = true;
            else food.IsCooked = true;
        }
    }

    private void Waffle(WorldItem item)
    {
        var lid = topHinge.Get<GrabbableItem>();
        if (lid.IsCurrInHand) lid.CurrInteractableHand.TryRelease(applyReleaseForces: false, forced: false);
        lid.Enabled = false;
        cookPFX.Play();
        Play(cookClip, 1f);
        spawnedWaffle = SpawnUtils.SpawnFromTemplate(voxelWafflePrefab, item.Transform.Position, item.Transform.Rotation, item.GetTransientSceneRoot());
        spawnedWaffle.SceneObject.SetActive(false);
        spawnedWaffle.OnFinishedCreatingWaffle += Waffle_OnFinished;
        waffling = spawnedWaffle.RenderItemToWaffle(item, instant: false);
        if (waffling.IsRunning) item.PutAside(); // a game that is saved before the waffle is ready has the thing itself
        Start(WatchOver());
        AnalyticsManager.CustomEvent("Waffle_Item", "Item_Name", item.ItemName);
        itemAttach.Enabled = true;
    }

    /// <summary>If it goes wrong, the guest gets the thing back, and the lid opens again.</summary>
    private IEnumerator WatchOver()
    {
        while (waffling.IsRunning) yield return null;

        waffling = null;
        if (topHinge.Get<GrabbableItem>().Enabled) yield break;

        topHinge.Get<GrabbableItem>().Enabled = true;
        cookPFX.Stop();
        spawnedWaffle = null;
    }

    private void Waffle_OnFinished(WaffleItem waffle)
    {
        waffle.OnFinishedCreatingWaffle -= Waffle_OnFinished;
        topHinge.Get<GrabbableItem>().Enabled = true;
        itemAttach.ForceDetachChildren(playEffects: false);
        waffle.Get<AttachItem>().ForceAttachTo(itemAttach, playEffects: true, mute: false);
        cookPFX.Stop();
        Play(finishClip, 0.2f);
        OnCreatedWaffle?.Invoke(this, waffle);
        ReportMade(waffle.WorldItem);
    }

    private void TopHinge_OnUpperUnlocked(GrabbableHinge hinge)
    {
        itemAttach.Enabled = true;
        if (spawnedWaffle != null) spawnedWaffle.SceneObject.SetActive(true);
        spawnedWaffle = null;
    }

    private void Play(SoundClip clip, float volume)
    {
        if (clip != null) this.PlayHere(clip, volume);
    }

    // ---- batter ----
    private void SplatParticleApplied(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 position)
    {
        if (itemAttach.HasChildren) return;

        var splat = SpawnUtils.SpawnFromTemplate(splatPrefab, itemAttach.Transform.Position);
        splat.Init(fluid, 0f, 0, -1);
        splat.Spread(immediate: false);
        if (AttachItemAssimilator.Assimilate(splat.WorldItem, waffleRelationDatas, AttachItemAssimilationMode.NeedsAnyRelation) is { } point)
            point.ForceAttachTo(itemAttach, playEffects: true, mute: false);
    }
}
