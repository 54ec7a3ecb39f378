/*
 * Puts a copy of an authored template where the spawner stands, either by itself or on request.
 * With spawnOnAwake the copy is made in OnCreated, with spawnOnStart in OnStarted, and in both
 * cases the spawner destroys itself in OnStarted. With neither flag it stays and makes a copy at
 * each SpawnObject call.
 */
namespace QuillfenVR;

/// <summary>Replaces itself with a copy of a template when it wakes or starts, or spawns copies when it is told to.</summary>
public class SceneObjectTemplateSpawner : BaseTemplateSpawner
{
    [Authored] private SceneObject template;
    [Authored] private bool spawnOnAwake = true;
    [Authored] private bool spawnOnStart;

    private bool hasSpawnedOnce;

    public override SceneObject Template => template;
    protected internal override bool SpawnsWhenCreated => spawnOnAwake;
    public override bool SpawnsByItself => spawnOnAwake || spawnOnStart;

    public void OverrideTemplate(SceneObject newTemplate) => template = newTemplate;

    public override SceneObject SpawnObject()
    {
        if (template == null)
        {
            Log.Error($"Tried to spawn a template that was null from {Name}. Engine will crash if that happens, so we return null instead. "
                + "Add a non-null template to the template field on this script or remove the template spawner ASAP!", this);
            return null;
        }
        // Only reports the extra call; a further copy is still made below.
        if ((spawnOnAwake || spawnOnStart) && hasSpawnedOnce)
        {
            Log.Error($"Template spawner ({Name}) was set to spawn on Awake/Start, but SpawnObject() was called >1 times. "
                + "Uncheck spawn on Awake/Start if you want to manually control spawn timing.", this);
        }
        hasSpawnedOnce = true;
        var copy = LastSpawnedObject = TemplateDeactivation.InstantiateDeactivated(template, Transform.Position, Transform.Rotation, Transform.Parent);
        // The copy is still inactive here, so it wakes with its final name, scale and sibling
        // place.
        Place(copy, NamingMode.UseTemplateName);
        if (template.ActiveSelf) Wake(copy);
        // Wake may have moved LastSpawnedObject on from a placeholder to what replaced it, so the
        // particles are sought there and not below copy.
        foreach (var particles in LastSpawnedObject.AllBelow<ParticleSystem>(includeInactive: true))
            if (!particles.TryGet<ParticleLifeTracking>(out _)) particles.Add<ParticleLifeTracking>();
        return LastSpawnedObject;
    }

    protected override void OnCreated()
    {
        if (!spawnOnAwake) return;

        // Keeps OnStarted from spawning a second copy when both flags are set.
        spawnOnStart = false;
        // Below an inactive parent, whoever copied this placeholder may have made it spawn already.
        if (!hasSpawnedOnce) SpawnObject();
    }

    protected override void OnStarted()
    {
        if (spawnOnStart) SpawnObject();
        // Waiting until now leaves LastSpawnedObject readable for whoever copied this placeholder.
        if (spawnOnAwake || spawnOnStart) Destroy(SceneObject);
    }
}
