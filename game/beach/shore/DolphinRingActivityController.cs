/*
 * Rewards a ring thrown into the water zone: an idle dolphin is sent along its path, and the ring
 * is held in the air until the dolphin gets to it. ItemLanded picks the dolphin and stores the
 * ring; OnFrame then steers each stored ring and calls Score, which clears the entry, plays the
 * effects and destroys the ring. seaCreatures and rings share one index, which PathOf also turns
 * into a path. When a path is done, Dive hides the dolphin until it is chosen again.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Calls a dolphin for each ring that is thrown over the water, and holds the ring up for it.</summary>
public class DolphinRingActivityController : Component
{
    private const float HalfWay = 0.5f, Passed = 0.6f, Reach = 1f;                     // of a path, and metres
    private const float Drift = 0.5f, TurnRate = 30f, Rise = 0.3f, RiseRate = 2.3f;    // a second
    private const float FastestRing = 6f, Braking = 0.88f, Growth = 2.5f;

    [Authored] private PhysicsItemCollectionZone itemHitZone;
    [Authored] private BaseTemplateSpawner[] creatureSpawners = [];

    /// <summary>Ways from the water, through the air, and back.</summary>
    [Authored] private SplinePath[] splinePaths = [];
    [Authored] private WorldItemData RingData;
    [Authored] private ParticleSystem RingVFX;

    /// <summary>Higher with each ring of a run.</summary>
    [Authored] private SoundClip[] RingSounds = [];
    [Authored] private SoundClip poofSound;
    [Authored] private SoundClip[] dolphinStartSounds = [], dolphinSuccessSounds = [];
    [Authored] private AudioSourceHelper sfxAudioPreset;

    /// <summary>Seconds without a ring that end a run.</summary>
    [Authored] private float resetScoreDur = 5f;

    private SeaCreature[] seaCreatures = [];

    /// <summary>The one that each dolphin is after.</summary>
    private PhysicsItem[] rings = [];
    private int[] order = [];
    private ElementSequence<SoundClip> dolphinStartSequence, dolphinSuccessSequence;
    private int consecutiveScore;
    private float lastScoreTime;

    protected override void OnCreated()
    {
        // The spawners must have spawned before this runs, since their last objects are read once
        // and kept.
        seaCreatures = Array.ConvertAll(creatureSpawners, static s => s.LastSpawnedObject.Get<SeaCreature>());
        foreach (var dolphin in seaCreatures) dolphin.SceneObject.SetActive(false);
        rings = new PhysicsItem[seaCreatures.Length];
        order = [.. Enumerable.Range(0, seaCreatures.Length)];
        (dolphinStartSequence, dolphinSuccessSequence) = (new(dolphinStartSounds), new(dolphinSuccessSounds));
    }

    protected override void OnEnabled()
    {
        itemHitZone.OnPropertyItemEntered += ItemLanded;
        foreach (var dolphin in seaCreatures) dolphin.OnFinishedSpline += Dive;
    }

    protected override void OnDisabled()
    {
        itemHitZone.OnPropertyItemEntered -= ItemLanded;
        foreach (var dolphin in seaCreatures) dolphin.OnFinishedSpline -= Dive;
    }

    private static void Dive(SeaCreature dolphin) => dolphin.SceneObject.SetActive(false);
    /// <summary>
    /// Dolphins share paths when there are more of them: with three paths, dolphin 4 takes 4 % 3 =
    /// 1. At least one path is needed, or the remainder divides by zero.
    /// </summary>
    private SplinePath PathOf(int dolphin) => splinePaths[dolphin % splinePaths.Length];

    private void ItemLanded(PhysicsItem item)
    {
        if (item.WorldItem.Data != RingData) return;

        MathUtils.Shuffle(order);
        // FindIndex gives a place in the shuffled order, not a dolphin. With order 2, 0, 1 and
        // dolphin 2 busy it gives 1, and order[1] is dolphin 0. If all are busy it gives -1, and
        // the ring is left alone.
        int chosen = Array.FindIndex(order, i => !seaCreatures[i].IsMovingAlongSpline);
        if (chosen < 0) return;

        chosen = order[chosen];
        var (dolphin, path) = (seaCreatures[chosen], PathOf(chosen));
        rings[chosen] = item;
        dolphin.SceneObject.SetActive(true);
        dolphin.Position = path.GetOptimizedPath().GetPoint(0f);
        dolphin.MoveAlongPath(path, forceToStartPoint: true);
        Say(dolphinStartSequence, dolphin);
    }

    private static void Say(ElementSequence<SoundClip> sounds, SeaCreature dolphin) =>
        AudioManager.Instance.Play(sounds.GetNext(), dolphin.Transform, 1f, SharedRandom.Range(0.8f, 1.1f));

    protected override void OnFrame()
    {
        if (Time.Now - lastScoreTime > resetScoreDur) consecutiveScore = 0;
        for (int i = 0; i < rings.Length; i++)
        {
            if (!rings[i]) continue;

            if (rings[i].HasRigidbody) HoldUp(rings[i], PathOf(i).GetOptimizedPath());
            // Passing 60 percent of the path also counts, so a ring that is out of reach is still
            // taken.
            if (seaCreatures[i].DistanceAlongSpline > Passed || Vector3.Distance(seaCreatures[i].Position, rings[i].Transform.Position) < Reach) Score(i);
        }
    }

    private static void HoldUp(PhysicsItem ring, SplinePathOptimized path)
    {
        var body = ring.PrimaryRigidbody;
        // A share of what is left, not a fixed step: a frame of 0.02 seconds closes 0.02 * 0.5 = 1
        // percent of the gap, so the ring slows as it nears the middle of the path.
        body.Position = Vector3.Lerp(body.Position, path.GetPoint(HalfWay), Time.Delta * Drift);
        var facing = Quaternion.LookRotation(Vector3.ProjectOnPlane(path.GetForward(HalfWay), Vector3.Up), ring.Transform.Up);
        body.Rotation = Quaternion.RotateTowards(body.Rotation, facing, Time.Delta * TurnRate);
        // Only y is changed: a ring falling at 2 metres a second needs one second of this to rise
        // at 0.3, and keeps its speed along x and z.
        if (body.Velocity.y < Rise) body.Velocity = Vector3.MoveTowards(body.Velocity, body.Velocity with { y = Rise }, Time.Delta * RiseRate);
        // Works over several frames: 10 becomes 8.8, 7.7, 6.8 and then just under 6, where it
        // stops.
        if (body.Velocity.Length > FastestRing) body.Velocity *= Braking;
        var look = ring.Transform.Children[0];
        look.LocalScale = Vector3.Lerp(look.LocalScale, Vector3.One, Time.Delta * Growth);
    }

    private void Score(int place)
    {
        var (dolphin, ring) = (seaCreatures[place], rings[place]);
        // Cleared first, so that OnFrame does not score this ring again; the local keeps it for
        // the effects below.
        rings[place] = null;
        if (dolphin.GetBelow<DolphinController>() is { } swimmer) swimmer.Spin();
        RingVFX.Transform.MatchPositionAndRotation(ring.Transform);
        RingVFX.Play();
        consecutiveScore++;
        lastScoreTime = Time.Now;
        Start(PlayOnce(RingSounds[consecutiveScore % RingSounds.Length], ring.Transform.Position));
        AudioManager.Instance.Play(poofSound, sfxAudioPreset, ring.Transform.Position);
        Say(dolphinSuccessSequence, dolphin);
        Destroy(ring.SceneObject);
        WorldEventsManager.Instance.EventOccurredSingleItem(RingData, WorldEvents.USED);
    }

    /// <summary>These are many, and rarely heard: none is kept.</summary>
    private IEnumerator PlayOnce(SoundClip clip, Vector3 place)
    {
        clip.Load();
        try
        {
            while (clip.State == SoundClipState.Loading) yield return null;

            var source = AudioManager.Instance.PlayLooping(clip, sfxAudioPreset, place);
            if (source == null) yield break;

            source.Loop = false;
            while (source.IsPlaying && source.Clip == clip) yield return null;
        }
        finally
        {
            // Also reached when no source was given, so that the load above still gets its unload.
            clip.Unload();
        }
    }
}
