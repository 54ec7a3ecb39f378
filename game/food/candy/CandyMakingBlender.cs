/*
 * Turns what falls into a zone into boxes of candies. Entering items queue in blenderContents, and
 * the first of them starts Run, which spins up, calls Blend for up to two items at a time until
 * the queue is empty, and slows down. Run changes pace, and OnFrame turns the blade by it. The
 * flag blenderRunning keeps a second Run from starting beside the first.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Spins one or two things at a time down to nothing, and hands out a box of candies that taste of them.</summary>
public class CandyMakingBlender : Component
{
    private const float FramesPerSecond = 90f;

    [Authored] private CandyBoxController candyBoxPrefab;
    [Authored] private PickupableItemCollectionZone blenderCollectionZone;
    [Authored] private Transform killLocation, candyBoxSpawnLocation;

    // Seconds.
    [Authored] private float timeToSpinUp = 1f, timeToBlend = 2f;

    /// <summary>Degrees, ninety times a second.</summary>
    [Authored] private float spinSpeed = 9f;
    [Authored] private ParticleSystem blendParticles;
    [Authored] private Transform blendBladeTransform;
    [Authored] private AudioSourceHelper motor;
    [Authored] private SoundClip doneSound;

    private readonly List<PickupableItem> blenderContents = [];
    private bool blenderRunning;
    private float pace;

    protected override void OnEnabled()
    {
        blenderCollectionZone.OnPropertyItemEntered += Zone_OnItemEntered;
        blenderCollectionZone.OnPropertyItemExited += Zone_OnItemExited;
        // Built anew from the zone, because comings and goings were not heard while this was
        // disabled.
        blenderContents.Clear();
        foreach (var item in blenderCollectionZone.CollectionList) Zone_OnItemEntered(item);
    }

    protected override void OnDisabled()
    {
        blenderCollectionZone.OnPropertyItemEntered -= Zone_OnItemEntered;
        blenderCollectionZone.OnPropertyItemExited -= Zone_OnItemExited;
    }

    protected override void OnFrame()
    {
        // At full pace, 9 degrees times 90 makes 810 degrees a second, whatever the frame rate.
        if (pace > 0f) blendBladeTransform.LocalRotation *= Quaternion.AngleAxis(spinSpeed * pace * FramesPerSecond * Time.Delta, Vector3.Up);
    }

    private void Zone_OnItemEntered(PickupableItem item)
    {
        if (LivingThingController.HasLivingThingInChildren(item.PhysicsItem)) return; // nobody grinds what lives

        blenderContents.Add(item);
        if (!blenderRunning) Start(Run());
    }

    private void Zone_OnItemExited(PickupableItem item) => blenderContents.Remove(item);

    private IEnumerator Run()
    {
        blenderRunning = true;
        if (motor != null) motor.Play();
        try
        {
            // An item that enters during the slowing finds blenderRunning still true and starts
            // nothing, so this outer loop has to look again and spin up once more.
            while (blenderContents.Count > 0) // what falls in while it slows down is next
            {
                yield return ChangePace(from: 0f, to: 1f, timeToSpinUp);

                while (blenderContents.Count > 0) yield return Blend([.. blenderContents.Take(2)]);

                yield return ChangePace(from: 1f, to: 0f, timeToSpinUp / 2f);
            }
        }
        finally
        {
            // Without this reset no later item could start Run.
            blenderRunning = false;
            pace = 0f;
            if (motor != null) motor.Stop();
        }
    }

    private IEnumerator ChangePace(float from, float to, float seconds)
    {
        yield return Wait.Over(seconds, way => pace = Maths.Lerp(from, to, way));
    }

    /// <summary>
    /// Takes one or two items: Run calls it only while the queue has some, and takes two at most.
    /// </summary>
    private IEnumerator Blend(PickupableItem[] items)
    {
        // Colours and name are read now, for the box is made after the things are destroyed.
        var things = Array.ConvertAll(items, static i => i.WorldItem);
        var colors = Array.ConvertAll(things, static i => i.Data.OverallColor);
        string name = NameOf(things);
        blendParticles.Color = colors.Length == 1 ? colors[0] : Color.Lerp(colors[0], colors[1], 0.5f);
        var starts = Array.ConvertAll(things, static i => i.Transform.Position);
        bool isDone = false;
        try
        {
            foreach (var item in items)
            {
                // Were it still in the queue, Run would take the same item again. The array is a
                // copy, so the removal does not disturb this loop.
                item.Enabled = false; // it leaves the list of what waits
                if (item.PhysicsItem.HasRigidbody) item.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
            }
            blendParticles.Play();
            // A quarter of the way through, a thing has gone a quarter of its path and has scale
            // 0.75. The scale stops at 0.01 and does not reach zero.
            yield return Wait.Over(timeToBlend, way =>
            {
                for (int i = 0; i < things.Length; i++)
                {
                    if (!things[i]) continue;

                    things[i].Transform.Position = Vector3.Lerp(starts[i], killLocation.Position, way);
                    things[i].Transform.LocalScale = Vector3.One * MathF.Max(1f - way, 0.01f);
                }
            });
            // Tells the finally block whether to destroy the things or to put them back into the
            // world.
            isDone = true;
        }
        finally
        {
            blendParticles.Stop();
            foreach (var thing in things)
            {
                if (!isDone) thing.PutIntoWorld(); // the guest has left
                else if (thing) Destroy(thing.SceneObject);
            }
        }
        // Reached only after a full blend, so things that were put back yield no box.
        var box = SpawnUtils.SpawnFromTemplate(candyBoxPrefab, candyBoxSpawnLocation.Position, candyBoxSpawnLocation.Rotation, this.GetTransientSceneRoot());
        box.AssignMultipleCandyType(colors, name);
        box.Get<PhysicsItem>().GoBesideOthers();
        if (doneSound != null) AudioManager.Instance?.Play(doneSound, candyBoxSpawnLocation.Position);
    }

    /// <summary>
    /// The order matters: two of one kind must be caught before the last case, which joins two
    /// names, as in "A &amp; B".
    /// </summary>
    private static string NameOf(WorldItem[] things) => things switch
    {
        [var only] => only.ItemName,
        [var one, var other] when one.Data == other.Data => $"Extra {one.Data.ItemFullName}",
        _ => $"{things[0].ItemName} & {things[1].ItemName}",
    };
}
