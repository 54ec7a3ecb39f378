/*
 * Copies a prefab to the place and rotation of spawnLocation whenever the hinge reports its
 * activation while this is enabled.
 */
using QuillfenVR;

/// <summary>Makes a new thing each time that a lever is pulled.</summary>
public class OnLeverPrefabSpawner : Component
{
    [Authored] private SceneObject prefabToSpawn;
    [Authored] private Transform spawnLocation;
    [Authored] private OneShotEffect spawnEffect;
    [Authored] private GrabbableHinge lever;

    protected override void OnEnabled() => lever.OnHingeActivated += Spawn;
    protected override void OnDisabled() => lever.OnHingeActivated -= Spawn;

    private void Spawn(GrabbableHinge hinge)
    {
        prefabToSpawn.Copy(spawnLocation.Position, spawnLocation.Rotation);
        // The effect is optional: without one, or without its manager, the copy is made all the
        // same.
        if (spawnEffect) OneShotEffectManager.Instance?.PlayEffect(spawnEffect, spawnLocation.Position, spawnLocation.Rotation);
    }
}
