/*
 * Keeps a list of payloads and lets one of them at a time stand on the stage. ShowPayload records
 * the wanted index, and then either SwitchPayloads lowers the old payload and raises the new one,
 * or PutUpAtOnce swaps them without any movement. Payloads are locked before they move or vanish
 * and unlocked once they stand, and their events tell this to whatever is mounted on them.
 * Payloads are addressed by their place in the list, so the order in which they are added matters.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Brings props up onto the stage, one at a time, and takes them away again.</summary>
public class TheaterTrackController : Component
{
    private const float PauseSeconds = 0.25f;

    // Set in the scene.
    [Authored] private int initialPayloadIndex = -1;
    [Authored] private float deployDuration = 2f;
    [Authored] private Transform payloadParent;
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip deployAnimClip;
    [Authored] private AudioSourceHelper motionAudioSource;

    private readonly List<TheaterTrackPayload> payloads = [];
    private Routine switchPayloads;
    private ClipState deployState;
    /// <summary>
    /// The index last asked for. CurrentPayloadIndex follows it, and lags behind while a switch is
    /// under way.
    /// </summary>
    private int targetPayloadIndex = -1;

    /// <summary>What stands there at first; -1 for none.</summary>
    public int InitialPayloadIndex { get => initialPayloadIndex; set => initialPayloadIndex = value; }

    public TheaterController Theater { get; private set; }
    public int NumPayloads => payloads.Count;
    public int CurrentPayloadIndex { get; private set; } = -1;
    public TheaterTrackPayload CurrentPayload => CurrentPayloadIndex < 0 ? null : payloads[CurrentPayloadIndex];

    internal void _SetTheater(TheaterController theater) => Theater = theater;

    public TheaterTrackPayload GetPayload(int index)
    {
        // Searches here too, so that a payload can be had before OnCreated has run. The index must
        // lie within the list; -1 is not accepted here.
        FindPayloads();
        return payloads[index];
    }

    protected override void OnCreated()
    {
        FindPayloads();
        // The clip doesn't play by itself: at speed 0 and full weight it holds the pose of its
        // NormalizedTime, 0 for down and 1 for up.
        deployState = anim.AddClip(deployAnimClip);
        (deployState.Speed, deployState.Enabled, deployState.Weight) = (0f, true, 1f);
    }

    private void FindPayloads()
    {
        // Spawned payloads are put below payloadParent as well, so a second search would list them
        // twice.
        if (payloads.Count > 0) return;

        foreach (var child in payloadParent.Children)
            if (child.TryGet(out TheaterTrackPayload payload)) Take(payload);
    }

    /// <summary>A further one, turned by so many degrees.</summary>
    public TheaterTrackPayload AddPayload(TheaterTrackPayload payloadPrefab, float angle)
    {
        var payload = SpawnUtils.SpawnFromTemplate(payloadPrefab, payloadParent.Position, payloadParent.Rotation * Quaternion.Euler(0f, angle, 0f), payloadParent);
        Take(payload);
        return payload;
    }

    private void Take(TheaterTrackPayload payload)
    {
        payload._SetTrack(this);
        payloads.Add(payload);
        payload.SceneObject.SetActive(false);
    }

    protected override void OnStarted() => ShowPayload(initialPayloadIndex, immediate: true);

    protected override void OnDisabled()
    {
        // A switch cut short is completed at once, so that no payload is left locked halfway.
        if (switchPayloads is { IsRunning: true }) PutUpAtOnce();
    }

    /// <param name="payloadIndex">-1 for none.</param>
    public void ShowPayload(int payloadIndex, bool immediate)
    {
        // Asking again for the same payload does nothing, even with immediate set while it is
        // still on its way.
        if (payloadIndex == targetPayloadIndex) return;

        targetPayloadIndex = payloadIndex;
        if (immediate || !IsActive) PutUpAtOnce();
        else StartOnce(ref switchPayloads, SwitchPayloads());
    }

    private void PutUpAtOnce()
    {
        Stop(switchPayloads);
        if (CurrentPayload is { } old)
        {
            // After an interrupted rise, old is already the wanted payload; it is then locked,
            // hidden, shown again and unlocked.
            old._Lock();
            old.SceneObject.SetActive(false);
        }
        CurrentPayloadIndex = targetPayloadIndex;
        (deployState.Speed, deployState.NormalizedTime) = (0f, CurrentPayloadIndex < 0 ? 0f : 1f);
        if (CurrentPayload is not { } payload) return;

        payload.SceneObject.SetActive(true);
        // Comes after the activation, since listeners that subscribe on waking would otherwise
        // miss it.
        payload._Unlock();
    }

    private IEnumerator SwitchPayloads()
    {
        // The target may change during a move. If 1 is asked for and then 2 while 0 is sinking, 2
        // comes up next and 1 is never shown; if 2 is asked for while 1 is rising, the loop goes
        // round again and takes 1 down first.
        while (CurrentPayloadIndex != targetPayloadIndex)
        {
            if (CurrentPayload is { } old)
            {
                old._Lock();
                yield return Move(isUp: false);
                old.SceneObject.SetActive(false);
            }
            yield return Wait.Seconds(PauseSeconds);

            CurrentPayloadIndex = targetPayloadIndex;
            if (CurrentPayload is not { } payload) continue;

            payload.SceneObject.SetActive(true);
            // A payload that has never been up starts out unlocked, so it has to be locked before
            // it moves.
            payload._Lock();
            yield return Move(isUp: true);
            payload._Unlock();
        }
    }

    private IEnumerator Move(bool isUp)
    {
        deployState.NormalizedTime = isUp ? 0f : 1f;
        // Covers the whole clip in deployDuration: a clip of 4 seconds with a duration of 2 runs
        // at speed 2, or at -2 from its end on the way down.
        deployState.Speed = (isUp ? 1f : -1f) * deployState.Length / deployDuration;
        if (motionAudioSource != null)
        {
            motionAudioSource.Play();
            motionAudioSource.FadeOutAndStop(new Curve([new CurveKey(0f, motionAudioSource.VolumeScale), new CurveKey(0.5f, 1f), new CurveKey(1f, 0f)]), deployDuration);
        }
        var lift = payloadParent.Get<Body>();
        // The finally block takes the flag back even if the iterator is disposed during the second
        // wait.
        try
        {
            yield return Wait.Seconds(deployDuration / 2f);

            // Its top comes near the boards now. What lies there must not be pressed through them.
            lift.SparesLoose = !isUp;
            yield return Wait.Seconds(deployDuration / 2f);
        }
        finally
        {
            lift.Alive?.SparesLoose = false;
        }
        // Waits end on a frame and not at the exact moment, so the pose is set to the very end of
        // the clip.
        deployState.Speed = 0f;
        deployState.NormalizedTime = isUp ? 1f : 0f;
    }
}

/// <summary>Something that a track brings. While it moves it is locked, and nothing on it can be used.</summary>
public class TheaterTrackPayload : Component, IStandsInTheWay
{
    public event Action<TheaterTrackPayload> OnLocked = delegate { };
    public event Action<TheaterTrackPayload> OnUnlocked = delegate { };

    public TheaterTrackController Track { get; private set; }
    public bool IsLocked { get; private set; }

    internal void _SetTrack(TheaterTrackController track) => Track = track;

    internal void _Lock()
    {
        // Set before the event is raised, because handlers such as the podium's read IsLocked. The
        // event also comes when the payload was locked already, so handlers must bear repeats.
        IsLocked = true;
        OnLocked(this);
    }

    internal void _Unlock()
    {
        IsLocked = false;
        OnUnlocked(this);
    }
}
