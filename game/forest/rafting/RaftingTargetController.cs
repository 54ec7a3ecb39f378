using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A target, or a rock, that floats down the river. It breaks when the paddle strikes it.</summary>
public class RaftingTargetController : Component
{
    private const float LongestWaitForBeat = 0.15f, SecondsOfBreaking = 1.5f;

    /// <summary>A rock: better not struck.</summary>
    [Authored] private bool isObstacle;

    /// <summary>These have the colour of the target's side: left, right.</summary>
    [Authored] private Renderer[] coloredMeshRenderers = [];
    [Authored] private Material[] meshColorMaterials = [];

    /// <summary>What is seen and can be struck.</summary>
    [Authored] private SceneObject targetParent;
    [Authored] private ParticleSystem travelPfx, breakPfx;
    [Authored] private SoundClip[] missClips = [], clearClips = [];
    [Authored] private AudioSourceHelper soundSource;

    /// <summary>Heard while it floats; none for what drifts silently.</summary>
    [Authored] private AudioSourceHelper travelAudio;

    private RaftingStationController raftingStation;
    private Routine breakCoroutine;

    public RideEvent RideEvent { get; private set; }
    public bool IsObstacle => isObstacle;
    public bool IsCleared { get; private set; }
    public bool IsBroken { get; private set; }

    /// <param name="colorIndex">0 on the left, 1 on the right; rocks have no colour.</param>
    public void Initialize(RideEvent rideEvent, int colorIndex, float waterHeight, RaftingStationController station)
    {
        (RideEvent, raftingStation, IsCleared, IsBroken) = (rideEvent, station, false, false);
        foreach (var painted in coloredMeshRenderers) painted.Materials = [meshColorMaterials[colorIndex]];
        if (meshColorMaterials.Length > 0) breakPfx.Color = meshColorMaterials[colorIndex].Color; // its bits show whose it was
        travelPfx.Transform.LocalPosition = Vector3.Up * waterHeight;
        travelPfx.Play();
        travelAudio?.Play();
        targetParent.SetActive(true);
    }

    /// <param name="correct">Whoever struck it meant to.</param>
    public void Hit(bool correct)
    {
        IsCleared = correct && !isObstacle;
        Break();
    }

    public void Break()
    {
        if (IsBroken) Log.Error($"Tried to break a rafting target but it was already broken: {this}", this);
        else breakCoroutine = Start(BreakToBits());
    }

    public void CleanUp()
    {
        Stop(breakCoroutine);
        targetParent.SetActive(false);
        StopTravelling();
        RideEvent = null;
        IsBroken = false;
    }

    private void StopTravelling()
    {
        travelPfx.Stop();
        travelAudio?.Stop();
    }

    private IEnumerator BreakToBits()
    {
        IsBroken = true;
        targetParent.SetActive(false);
        StopTravelling();
        breakPfx.Play();
        if (isObstacle)
        {
            if (raftingStation.AddStrike(hitObstacle: true)) yield break; // the ride is over, and this is back in its pool
        }
        else raftingStation.TargetBroke();

        if (IsCleared)
        {
            float toBeat = (1f - Maths.Repeat(raftingStation.RhythmicTime, 1f)) * RideScript.BeatDuration;
            if (toBeat <= LongestWaitForBeat) yield return Wait.Seconds(toBeat);
            Play(clearClips, 1f, 0.1f);
        }
        else Play(missClips, 0.5f, 0.2f);
        yield return Wait.Seconds(SecondsOfBreaking);

        raftingStation.Return(this);
    }

    private void Play(SoundClip[] clips, float volume, float detune)
    {
        if (clips.Length == 0) return;

        (soundSource.Volume, soundSource.Pitch) = (volume, SharedRandom.Range(1f - detune, 1f + detune));
        soundSource.Play(MathUtils.Random(clips));
    }
}
