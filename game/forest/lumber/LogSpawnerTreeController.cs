/*
 * Counts axe strikes on a tree and, after enough of them, rustles and spawns a log. The zone
 * reports what enters it; only the axe, moving fast enough, adds to hitCounter, and the strike
 * that fills it starts DropLog. isDropping outlasts a disabled component, so that OnEnabled can
 * begin an interrupted drop again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A tree that lets go of a log when it is struck often enough with an axe.</summary>
public class LogSpawnerTreeController : Component
{
    private const float SecondsOfRustling = 1f;

    [Authored] private SceneObjectTemplateSpawner logSpawner;

    /// <summary>Around its trunk.</summary>
    [Authored] private BaseCollectionZone triggerZone;
    [Authored] private WorldItemData axeWorldItem;
    [Authored] private int hitTillSpawn = 3;

    /// <summary>Metres a second.</summary>
    [Authored] private float hitVelocityMagnitudeThreshold = 0.7f;
    [Authored] private ParticleSystem hitPFX, logSpawnPFX;
    [Authored] private SoundClip treeRustleSound, dropTreeSound;

    private int hitCounter;
    private bool isDropping; // also for who left while it rustled

    protected override void OnEnabled()
    {
        triggerZone.OnItemEnterTrigger += TriggerZone_OnItemEntered;
        if (isDropping) Start(DropLog());
    }

    protected override void OnDisabled() => triggerZone.OnItemEnterTrigger -= TriggerZone_OnItemEntered;

    private void TriggerZone_OnItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        if (item.WorldItem.Data != axeWorldItem || !item.HasRigidbody) return;

        float speed = item.PrimaryRigidbody.Velocity.Length;
        Log.Info($"{speed}", this);
        if (speed < hitVelocityMagnitudeThreshold) return;

        if (hitPFX) hitPFX.Play();
        // With hitTillSpawn at 3, the first two strikes end here; the third goes on, sets the
        // count back and drops the log.
        if (++hitCounter < hitTillSpawn) return;

        hitCounter = 0;
        Start(DropLog());
    }

    private IEnumerator DropLog()
    {
        isDropping = true;
        this.PlayHere(treeRustleSound);
        yield return Wait.Seconds(SecondsOfRustling);

        if (logSpawnPFX) logSpawnPFX.Play();
        this.PlayHere(dropTreeSound);
        logSpawner.SpawnObject();
        // Cleared only once the log is out: a drop broken off during the rustling is still owed,
        // and starts from its beginning.
        isDropping = false;
    }
}
