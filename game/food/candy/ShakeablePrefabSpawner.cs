/*
 * Lets small things fall from a box while it is held, tipped and moved downwards. OnFrame checks
 * these conditions and the pause since the last batch, then Emit spawns a batch from random
 * templates at random spots. When the batches are used up, it disables itself and switches the
 * listed objects.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A box of small things: held upside down and shaken, it lets some of them out.</summary>
public class ShakeablePrefabSpawner : Component, ITipsOut
{
    [Authored] private Transform[] PrefabSpawnPositions = [];
    [Authored] private SceneObject[] prefabsToSpawn = [];

    /// <summary>So many fall out with each shake.</summary>
    [Authored] private int numberOfPrefabsToSpawn = 1;
    /// <summary>
    /// Counts down with each batch, and the end comes at exactly zero. A start of 1 allows one
    /// batch; a start of 0 goes to -1 and carries on.
    /// </summary>
    [Authored] private int numberOfTimesToSpawn = 1;
    [Authored] private float timeBetweenPrefabSpawns = 0.1f;
    [Authored] private SceneObject[] disableAfterAllPrefabsSpawned = [], enableAfterAllPrefabsSpawned = [];
    [Authored] private PickupableItem pickupable;

    /// <summary>Its forward has to point down, at least so much.</summary>
    [Authored] private Transform emitDirection;
    [Authored] private float amountPerpendicularToGroundBeforeEmit = 0.5f;

    /// <summary>Metres a second, downwards.</summary>
    [Authored] private float shakeForce = 0.6f;

    private readonly List<Transform> free = [];
    /// <summary>
    /// Holds the time from which the next batch may come, not that of the last one.
    /// </summary>
    private float prefabLastSpawned;

    public SceneObject[] PrefabsToSpawn => prefabsToSpawn;
    public Transform Opening => emitDirection;

    public void SetPrefabsToSpawn(SceneObject[] templates) => prefabsToSpawn = templates;

    protected override void OnFrame()
    {
        // The negated y is 0 when level and 1 straight down, so 0.5 asks for more than 30 degrees
        // below level.
        if (!pickupable.IsCurrInHand || Time.Now < prefabLastSpawned || -emitDirection.Forward.y <= amountPerpendicularToGroundBeforeEmit) return;

        var velocity = pickupable.Rigidbody.Velocity;
        // The speed counts in all directions, but some of it must be downward.
        if (velocity.Length <= shakeForce || velocity.y >= 0f) return;

        prefabLastSpawned = Time.Now + timeBetweenPrefabSpawns;
        Emit();
    }

    private void Emit()
    {
        free.Clear();
        for (int i = 0; i < numberOfPrefabsToSpawn; i++)
        {
            // Refilled at one spot left: of three spots, the first two picks differ and the third
            // may repeat one.
            if (free.Count <= 1)
            {
                free.Clear();
                free.AddRange(PrefabSpawnPositions);
            }
            var spot = MathUtils.Random(free);
            free.Remove(spot);
            SpawnUtils.SpawnFromTemplate(MathUtils.Random(prefabsToSpawn), spot.Position, SharedRandom.Rotation, this.GetTransientSceneRoot()).SetActive(true);
        }
        if (--numberOfTimesToSpawn != 0) return;

        Enabled = false;
        foreach (var thing in disableAfterAllPrefabsSpawned) thing.SetActive(false);
        foreach (var thing in enableAfterAllPrefabsSpawned) thing.SetActive(true);
    }
}
