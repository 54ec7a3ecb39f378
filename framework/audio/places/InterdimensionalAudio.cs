using System.Collections;
using QuillfenVR.Teleportation;

namespace QuillfenVR.Audio;

/// <summary>Lets the player hear in one place what sounds around another: a tube leads from there to the zone where the player stands.</summary>
public class InterdimensionalAudioTube : Component
{
    [Authored] private UniqueObjectData inputData;
    [Authored] private UniqueObjectData outputZoneData;

    /// <summary>How much farther sounds carry through the tube.</summary>
    [Authored] private float distanceScale = 1f;

    /// <summary>None leaves each sound in its own group.</summary>
    [Authored] private MixerGroup mixerGroup;

    public UniqueObjectData InputData => inputData;
    public UniqueObjectData OutputZoneData => outputZoneData;
    public float DistanceScale => distanceScale;
    public MixerGroup MixerGroup => mixerGroup;
    public Transform Input => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Transform>(inputData);
    public Transform Output => UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Transform>(outputZoneData);

    protected override void OnEnabled() => InterdimensionalAudioManager.Instance.RegisterTube(this);

    protected override void OnDisabled()
    {
        if (InterdimensionalAudioManager.NoCreateInstance.Alive is { } manager) manager.UnregisterTube(this);
    }
}

/// <summary>Knows which tube ends where the player stands.</summary>
public class InterdimensionalAudioManager : Component
{
    private static readonly PerWorld<InterdimensionalAudioManager> Registered = new();

    private readonly Dictionary<UniqueObjectData, InterdimensionalAudioTube> tubesByOutputZoneData = [];
    private readonly List<InterdimensionalAudioSource> sources = [];
    private InterdimensionalAudioTube currentTube;

    /// <summary>Made when somebody first needs it.</summary>
    public static InterdimensionalAudioManager Instance =>
        Registered.Value != null ? Registered.Value : Registered.Value = new SceneObject("_InterdimensionalAudioManager").Add<InterdimensionalAudioManager>();
    public static InterdimensionalAudioManager NoCreateInstance => Registered.Value;

    // Tubes come into scenes that still load, and whoever made it may go before them.
    protected override void OnCreated() => World.Current.Scenes.Keep(SceneObject);

    protected override void OnEnabled()
    {
        SetZone(TeleportManager.Instance.CurrentZone);
        TeleportManager.Instance.OnTeleport += OnTeleport;
    }

    protected override void OnDisabled() => TeleportManager.Instance?.OnTeleport -= OnTeleport;

    public void RegisterSource(InterdimensionalAudioSource source)
    {
        sources.Add(source);
        if (currentTube != null) source.SetTube(currentTube);
    }

    public void UnregisterSource(InterdimensionalAudioSource source) => sources.Remove(source);

    public void RegisterTube(InterdimensionalAudioTube tube)
    {
        tubesByOutputZoneData[tube.OutputZoneData] = tube;
        SetZone(TeleportManager.Instance.CurrentZone); // who listens may be there already
    }

    public void UnregisterTube(InterdimensionalAudioTube tube)
    {
        if (tubesByOutputZoneData.GetValueOrDefault(tube.OutputZoneData) == tube) tubesByOutputZoneData.Remove(tube.OutputZoneData);
        if (currentTube == tube) SetTube(null);
    }

    private void OnTeleport(TeleportZone to, TeleportZone from) => SetZone(to);
    private void SetZone(TeleportZone zone) => SetTube(zone == null ? null : tubesByOutputZoneData.GetValueOrDefault(zone.TeleportZoneData));

    private void SetTube(InterdimensionalAudioTube tube)
    {
        foreach (var source in sources) source.SetTube(tube);
        currentTube = tube;
    }
}

/// <summary>Has a copy of its sound played at the other end of the tube, as far from there as the source is from the tube's beginning.</summary>
public class InterdimensionalAudioSource : Component
{
    [Authored] private AudioSourceHelper source;

    private AudioSourceHelper target;
    private MimicTransform mimic;
    private InterdimensionalAudioTube tube;
    private Routine waitForStopCoroutine;

    protected override void OnCreated()
    {
        var copy = new SceneObject($"InterdimensionalAudioSource_{Name}");
        World.Current.Scenes.Keep(copy); // a hand may carry the source into another scene
        copy.SetActive(false);
        copy.Add<SoundSource>().SpatialBlend = 1f;
        target = copy.Add<AudioSourceHelper>();
        target.SetUseEnablingOptimization(false);
        mimic = copy.Add<MimicTransform>();
        mimic.SetSource(Transform);
    }

    protected override void OnEnabled()
    {
        InterdimensionalAudioManager.Instance.RegisterSource(this);
        source.OnPlayStarted += Source_OnPlayStarted;
    }

    protected override void OnDisabled()
    {
        SetTube(null);
        if (InterdimensionalAudioManager.NoCreateInstance.Alive is { } manager) manager.UnregisterSource(this);
        source.OnPlayStarted -= Source_OnPlayStarted;
    }

    protected override void OnDestroyed()
    {
        if (target != null) Destroy(target.SceneObject);
    }

    /// <param name="newTube">None while the player isn't at the end of any.</param>
    public void SetTube(InterdimensionalAudioTube newTube)
    {
        if (newTube == tube) return;

        tube = newTube;
        Stop(waitForStopCoroutine);
        target.SceneObject.SetActive(tube != null);
        if (tube == null) return;

        mimic.SetRoots(tube.Input, tube.Output);
        if (source.IsPlaying) PlayTarget(source.Clip);
    }

    private void Source_OnPlayStarted(AudioSourceHelper started, SoundClip clip)
    {
        if (SceneObject.ActiveSelf && target.SceneObject.ActiveSelf) PlayTarget(clip);
    }

    private void PlayTarget(SoundClip clip)
    {
        Stop(waitForStopCoroutine);
        if (clip == null)
        {
            target.Stop();
            return;
        }
        target.Preset = source;
        target.PlayOnEnable = false; // it has nothing to say once the source is silent
        SoundSource from = source.EngineAudioSource, to = target.EngineAudioSource;
        to.Output = tube.MixerGroup != null ? tube.MixerGroup : from.Output;
        to.MaxDistance = from.MaxDistance * tube.DistanceScale;
        to.MinDistance = from.MinDistance * tube.DistanceScale;
        to.Doppler = from.Doppler / tube.DistanceScale;
        target.Play(clip);
        target.Time = MathF.Min(clip.Length, source.Time);
        waitForStopCoroutine = Start(WaitForStop());
    }

    private IEnumerator WaitForStop()
    {
        do yield return null;
        while (source.IsPlaying || source.Paused);
        target.Stop();
    }
}
