using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Beside whatever players make music with. Other music makes room for it, and comes back some seconds after the last note.</summary>
public class LiveMusic : Component, IPlayedWith
{
    private const float Low = 0.05f, LongestRest = 2f; // seconds

    private static readonly PerWorld<Action<LiveMusic>> Listeners = new(static () => delegate { });

    [Authored] private float secondsToResumeMusic = 5f;

    /// <summary>Notes that rise from it, one by one.</summary>
    [Authored] private ParticleSystem risingNotes;

    private Routine making;
    private float lastHeard = float.NegativeInfinity;

    bool IPlayedWith.IsPlayed => Time.Now < lastHeard + LongestRest;

    /// <summary>A new note, wherever somebody plays. For whoever dances or cheers.</summary>
    public static event Action<LiveMusic> OnNote
    {
        add => Listeners.Value += value;
        remove => Listeners.Value -= value;
    }

    public void PlayNote()
    {
        Sound();
        if (risingNotes)
        {
            risingNotes.Transform.Rotation = Quaternion.Identity; // however the instrument is held
            risingNotes.Emit(1);
        }
        Listeners.Value(this);
    }

    /// <summary>A long note goes on.</summary>
    public void Sound()
    {
        lastHeard = Time.Now;
        StartOnce(ref making, MakeRoom());
    }

    private IEnumerator MakeRoom()
    {
        var request = new LensRequest<float>(this, Low);
        MusicManager.Instance.volumeModifierLens.AddRequest(request);
        try
        {
            while (Time.Now < lastHeard + secondsToResumeMusic) yield return null;
        }
        finally
        {
            MusicManager.Instance?.volumeModifierLens.RemoveRequest(request);
        }
    }
}
