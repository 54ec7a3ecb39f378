/*
 * Sends hidden creatures swimming out of a bush when an item or a body part enters one of its
 * zones. OnCreated takes the creatures that the spawners have already made and puts them to sleep,
 * so the spawning has to come first. Hit starts MoveSeaCreatures, which plays the effects and
 * wakes the creatures one by one; Hide puts each to sleep again at the end of its path, ready for
 * the next touch.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Touched, it rustles, and whoever hid in it flees.</summary>
public class SeaCreatureBush : Component
{
    private static readonly FloatRange Pause = new(0.1f, 0.4f); // seconds from one to the next

    [Authored] private PickupableItemCollectionZone itemHitZone;
    [Authored] private BodyPartItemCollectionZone bodyHitZone;
    [Authored] private ClipPlayer hitAnimation;
    [Authored] private SoundClip hitSound;
    [Authored] private ParticleSystem hitPFX;
    [Authored] private BaseTemplateSpawner[] creatureSpawners = [];

    /// <summary>The ways out, taken in turn.</summary>
    [Authored] private SplinePath[] splinePaths = [];

    private SeaCreature[] seaCreatures = [];

    protected override void OnCreated()
    {
        seaCreatures = Array.ConvertAll(creatureSpawners, static s => s.LastSpawnedObject.Get<SeaCreature>());
        foreach (var creature in seaCreatures) creature.SceneObject.SetActive(false);
    }

    protected override void OnEnabled()
    {
        itemHitZone.OnPropertyItemEntered += Hit;
        bodyHitZone.OnAnyPartEntered += Hit;
        foreach (var creature in seaCreatures) creature.OnFinishedSpline += Hide;
    }

    protected override void OnDisabled()
    {
        itemHitZone.OnPropertyItemEntered -= Hit;
        bodyHitZone.OnAnyPartEntered -= Hit;
        foreach (var creature in seaCreatures) creature.OnFinishedSpline -= Hide;
    }

    private static void Hide(SeaCreature creature) => creature.SceneObject.SetActive(false);

    private void Hit(PropertyItem what)
    {
        // A new touch cuts short the round still running and begins again with the first creature.
        // Those already on their way are passed over below and swim on.
        StopRoutines();
        Start(MoveSeaCreatures());
    }

    private IEnumerator MoveSeaCreatures()
    {
        hitAnimation.Play();
        AudioManager.Instance.Play(hitSound, itemHitZone.Transform.Position);
        hitPFX.Play();
        for (int i = 0; i < seaCreatures.Length; i++)
        {
            if (!seaCreatures[i].IsMovingAlongSpline)
            {
                seaCreatures[i].SceneObject.SetActive(true);
                // With 5 creatures and 2 paths, the paths go 0, 1, 0, 1, 0.
                seaCreatures[i].MoveAlongPath(splinePaths[i % splinePaths.Length], forceToStartPoint: true);
            }
            // The wait follows a creature that was passed over too.
            yield return Wait.Seconds(Pause.Random());
        }
    }
}
