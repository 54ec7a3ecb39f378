/*
 * Picks one of three fogs by where an eye is and whether the campfire burns. At the river it picks
 * anew before each camera culls, so a camera under water and a head above it can differ within one
 * frame. Enabling, a teleport and a change of the campfire pick for the head, wherever the player
 * is. ChooseFor does the work and uses shown to skip a choice that stays the same.
 */
using QuillfenVR;
using QuillfenVR.Environment;
using QuillfenVR.Teleportation;

/// <summary>Whoever dips a camera, or the own head, into the river sees its murk; above it is the fog of the day, or of an evening at the fire.</summary>
public class RiverFogToggle : Component
{
    [Authored] private TeleportZoneData riverZoneData;
    [Authored] private EnvironmentFog riverFog, sceneFogDay, sceneFogNight;
    [Authored] private UniqueObjectData campfireLightingUOD;

    /// <summary>Metres from a camera's middle to where it gets wet.</summary>
    [Authored] private float yBias = -0.02f;

    private CampfireLightController lightController;
    private bool isAtRiver;
    private EnvironmentFog shown;

    protected override void OnEnabled()
    {
        // It may find none; then the fire counts as out and the night fog is not chosen.
        lightController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<CampfireLightController>(campfireLightingUOD);
        if (lightController) lightController.OnCampfireChangedState += LightController_OnCampfireChangedState;
        TeleportManager.Instance.OnTeleport += Instance_OnTeleport;
        isAtRiver = TeleportManager.Instance.CurrentZoneData == riverZoneData;
        // Forgetting the last choice makes ChooseFor set all three fogs again, even if the answer
        // is the same as before.
        shown = null;
        ChooseForHead();
    }

    protected override void OnDisabled()
    {
        if (lightController) lightController.OnCampfireChangedState -= LightController_OnCampfireChangedState;
        TeleportManager.Instance?.OnTeleport -= Instance_OnTeleport;
    }

    protected override void OnBeforeCull(Camera camera)
    {
        if (isAtRiver) ChooseFor(camera.Transform.Position);
    }

    private void Instance_OnTeleport(TeleportZone to, TeleportZone from)
    {
        isAtRiver = to && to.TeleportZoneData == riverZoneData;
        ChooseForHead();
    }

    private void LightController_OnCampfireChangedState(bool isLit) => ChooseForHead();

    private void ChooseForHead()
    {
        if (Rig.Alive is { } rig) ChooseFor(rig.HMDCamera.Transform.Position);
    }

    private void ChooseFor(Vector3 eye)
    {
        var water = riverFog.LocalizedFogBounds;
        // The bounds are relative to the fog's position, so that is subtracted first. With the fog
        // at height 2 and bounds up to 1, an eye at 3.01 gives 3.01 - 0.02 - 2 = 0.99 and is
        // already under water.
        var fog = water.Contains(eye + new Vector3(0f, yBias, 0f) - riverFog.Transform.Position) ? riverFog
            : lightController && lightController.IsCampfireOn ? sceneFogNight : sceneFogDay;
        if (fog == shown) return;

        shown = fog;
        riverFog.Enabled = fog == riverFog;
        sceneFogDay.Enabled = fog == sceneFogDay;
        sceneFogNight.Enabled = fog == sceneFogNight;
        fog.UpdateMaterialProperties(disabled: false);
    }
}
