/*
 * Runs a bath: the tap fills it, the drain empties it, and surface, floating and underwater look
 * follow the amount in fluidContainer. Events from the container and from the particle zone all
 * lead to UpdateSurfaceLevel, which derives everything visible from that one amount. The tap's
 * hinge starts and stops PourAsync. A party fills the bath and its end empties it, while leaving a
 * certain teleport zone shuts the tap. OnCreated must measure the fog space before the first
 * update shrinks it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Environment;
using QuillfenVR.Teleportation;

/// <summary>A bath with a tap, a drain, and water in which things float.</summary>
public partial class BathTubController : Component
{
    [Authored] private ParticleCollectionZone particleCollectionZone;
    [Authored] private FluidContainerController fluidContainer;

    /// <summary>Lies in the water's surface.</summary>
    [Authored] private Transform buoyancySurfacePlacer;
    [Authored] private BuoyancyFluidArea buoyancyArea;
    [Authored] private Renderer surfaceVisuals;

    /// <summary>A space as large as the full bath: how it looks for who puts their head under.</summary>
    [Authored] private EnvironmentSettingsMarker fogSettingsMarker;

    /// <summary>Off at its lower end.</summary>
    [Authored] private GrabbableHinge spoutHinge;
    [Authored] private GravityDispensingItem waterSpout;

    /// <summary>How much runs through the drain, and through the open tap.</summary>
    [Authored] private float maxDrainMLperSecond = 10000f;
    [Authored] private TeleportZoneData offWhenNotInZone;

    private Routine pouringRoutine;
    /// <summary>
    /// areVisualsOn begins as true so that the first update of an empty bath sees a difference and
    /// switches the surface off.
    /// </summary>
    private bool areVisualsOn = true, isFullForParty;
    private float fogStartingPositionY, fogStartingExtentsY;

    /// <summary>
    /// The measures of the full bath. Each later height is worked out from these and not from the
    /// last one, so no error adds up.
    /// </summary>
    protected override void OnCreated() =>
        (fogStartingPositionY, fogStartingExtentsY) = (fogSettingsMarker.Transform.LocalPosition.y, fogSettingsMarker.LocalizedFogExtents.y);

    protected override void OnEnabled()
    {
        spoutHinge.OnLowerUnlocked += WaterTurnedOn;
        spoutHinge.OnLowerLocked += WaterTurnedOff;
        ListenToDrain();
        fluidContainer.OnFluidEmptied += WaterChanged;
        fluidContainer.OnFluidPartiallyFilled += WaterChanged;
        particleCollectionZone.OnParticleIsCollecting += WaterIsComing;
        particleCollectionZone.OnParticlesBeingRemoved += WaterIsLeaving;
        TeleportManager.Instance.OnTeleport += Teleported;
        // The drain's state from before disabling is taken up again; nobody has to move the lever
        // or the plug.
        if (wasDraining) OpenDrain();
        // Leaves early where there are no parties. What each bath needs on enabling has to stand
        // above this.
        if (!PartyManager.Instance) return;

        PartyManager.Instance.OnChangedActive += PartyChanged;
        // Catches up on a party that began or ended while the bath was disabled. As the two differ
        // here, the negated flag passed below is the present state.
        if (PartyManager.Instance.IsPartyActive == isFullForParty) return;

        fluidContainer.AwakeIfNeeded();
        PartyChanged(!isFullForParty);
    }

    protected override void OnStarted()
    {
        waterSpout.Enabled = false;
        UpdateSurfaceLevel();
    }

    protected override void OnDisabled()
    {
        // Noted here because OnEnabled decides by it alone whether to open the drain again.
        wasDraining = IsDraining;
        spoutHinge.OnLowerUnlocked -= WaterTurnedOn;
        spoutHinge.OnLowerLocked -= WaterTurnedOff;
        StopListeningToDrain();
        fluidContainer.OnFluidEmptied -= WaterChanged;
        fluidContainer.OnFluidPartiallyFilled -= WaterChanged;
        particleCollectionZone.OnParticleIsCollecting -= WaterIsComing;
        particleCollectionZone.OnParticlesBeingRemoved -= WaterIsLeaving;
        TeleportManager.Instance?.OnTeleport -= Teleported;
        PartyManager.Instance?.OnChangedActive -= PartyChanged;
    }

    /// <summary>Who celebrates finds it full.</summary>
    private void PartyChanged(bool isOn)
    {
        isFullForParty = isOn;
        // Fills it whole, whatever was in it. The end of the party takes all the water away,
        // including what was there before.
        if (isOn) fluidContainer.FillToAmount(fluidContainer.StartingFluidData, 1f, TemperatureManager.ROOM_TEMPERATURE_CELSIUS);
        else fluidContainer.Empty();
        // Called directly, because the container is listened to only for emptied and partially
        // filled, not for full.
        UpdateSurfaceLevel();
    }

    // ---- tap ----
    private void WaterTurnedOn(GrabbableHinge tap)
    {
        Stop(pouringRoutine);
        pouringRoutine = Start(PourAsync());
    }

    private void WaterTurnedOff(GrabbableHinge tap, bool isInitial) => Stop(pouringRoutine);

    private IEnumerator PourAsync()
    {
        waterSpout.Enabled = true;
        try
        {
            while (true)
            {
                // Read each frame, so the flow follows the tap while it is being turned: at 0.25
                // of its way, 10000 mL a second become 2500.
                waterSpout.DispenseQuantityMLPerSecond = maxDrainMLperSecond * spoutHinge.NormalizedAxisValue;
                yield return null;
            }
        }
        finally
        {
            // The spout may have been destroyed by the time the routine ends.
            if (waterSpout) waterSpout.Enabled = false;
        }
    }

    private void Teleported(TeleportZone to, TeleportZone from)
    {
        // Looks at the zone that was left, not at the one arrived in; there may be none.
        if (from && from.TeleportZoneData == offWhenNotInZone) spoutHinge.LockLower();
    }

    // ---- surface ----
    private void WaterChanged(FluidContainerController container) => UpdateSurfaceLevel();
    private void WaterIsComing(ParticleCollectionZone zone, WorldItemData fluid, float quantity) => UpdateSurfaceLevel();
    private void WaterIsLeaving(ParticleCollectionZone zone) => UpdateSurfaceLevel();

    private void UpdateSurfaceLevel()
    {
        // A share from 0 to 1 in spite of the name: half full is 0.5.
        float share = Maths.Clamp01(fluidContainer.FluidFullPercent);
        bool isThere = share > 0f;
        if (isThere != areVisualsOn)
        {
            areVisualsOn = isThere;
            buoyancyArea.SceneObject.SetActive(isThere);
            surfaceVisuals.SceneObject.SetActive(isThere);
            // Water that comes while the drain is open starts the gurgling, and the last of it
            // ends the gurgling, though DrainAsync runs on.
            SetDrainingEffects(isThere && IsDraining);
        }
        buoyancySurfacePlacer.Position = fluidContainer.Bottom + (fluidContainer.Transform.Up * (fluidContainer.ContainerHeight * share));
        // Comes after the placer has moved, so that the plane is refreshed from the new height.
        buoyancyArea.ForceRefreshFluidPlane();
        SetNormalizedFogHeight(share);
    }

    /// <summary>Its bottom stays where it is.</summary>
    private void SetNormalizedFogHeight(float share)
    {
        var (place, extents) = (fogSettingsMarker.Transform.LocalPosition, fogSettingsMarker.LocalizedFogExtents);
        // Extents reach from the middle to the edge, so the middle has to sink as they shrink.
        // From a middle at 0.4 and an extent of 0.3, a half full bath gets 0.15 and a middle at
        // 0.25: the bottom stays at 0.1, and the depth is 0.3.
        float half = fogStartingExtentsY * share;
        fogSettingsMarker.Transform.LocalPosition = new(place.x, fogStartingPositionY - fogStartingExtentsY + half, place.z);
        fogSettingsMarker.LocalizedFogExtents = new(extents.x, half, extents.z);
        fogSettingsMarker.UnderwaterTintMaxDepth = 2f * half;
        fogSettingsMarker.InformManagerOfChanges();
    }
}
