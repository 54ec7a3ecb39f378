/*
 * Works out how much static and sound the television gives. The tilt of each aerial goes through
 * its curve to an intensity, which SetStatic rounds, writes to the screen's material and passes on
 * to UpdateVolume, where it is mixed with the volume from the dial. The same class keeps a request
 * with the music manager to quieten the music, and shows short texts on the screen.
 * PrepareReception has to run before the rest, as it creates that request.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// How well one sees and hears it: aerials, volume, and the music of the place, which makes room.
public partial class TVController
{
    private const float MUSICVOLUMEDUCKED = 0.01f;

    // What the shader calls them.
    private static readonly PropertyName BlackStatic = new("_BlackStaticIntensity"), WhiteStatic = new("_WhiteStaticIntensity");

    [Authored] private TVAntennaController leftAntenna, rightAntenna;
    [Authored] private float initialLeftAntennaTilt = 0.5f, initialRightAntennaTilt = 0.5f;

    /// <summary>How much static there is at each tilt, both from 0 to 1. One gives the dark, one the bright flakes.</summary>
    [Authored] private Curve leftAntennaSignalCurve, rightAntennaSignalCurve;

    /// <summary>Loudspeakers for the layers of a content's sound.</summary>
    [Authored] private AudioSourceHelper[] contentAudioSources = [];
    [Authored] private AudioSourceHelper blackStaticAudioSource, whiteStaticAudioSource;
    [Authored] private GrabbableHinge volumeDial;
    [Authored] private Text channelText, volumeText;
    [Authored] private float channelTextDuration = 2f, volumeTextDuration = 2f;
    [Authored] private int maxVolumeTextTicks = 12;

    /// <summary>
    /// One request for the television's whole life: DuckMusic changes its value, and ReleaseMusic
    /// takes it out.
    /// </summary>
    private LensRequest<float> musicManagerVolumeHandle;
    private Routine showChannelTextCoroutine, showVolumeTextCoroutine;
    private float blackStaticIntensity, whiteStaticIntensity;

    /// <summary>0 to 1.</summary>
    public float Volume { get; private set; }

    /// <summary>
    /// Called after OnCreated has made its own copy of screenOnMat, since ApplySignals writes to
    /// that material.
    /// </summary>
    private void PrepareReception()
    {
        ApplySignals();
        MusicManager.Instance.volumeModifierLens.AddRequest(musicManagerVolumeHandle = new(this, 1f));
    }

    private void StartReception()
    {
        leftAntenna.SetNormalizedTilt(initialLeftAntennaTilt);
        rightAntenna.SetNormalizedTilt(initialRightAntennaTilt);
        ApplySignals();
        SetVolume(volumeDial.NormalizedAxisValue);
    }

    /// <summary>
    /// Paired with IgnoreReception in OnEnabled and OnDisabled; a handler added here must be
    /// removed there, or it would run twice after the next enabling.
    /// </summary>
    private void ListenToReception()
    {
        volumeDial.Grabbable.OnGrabbedUpdate += VolumeTurned;
        leftAntenna.GrabbableItem.OnGrabbedUpdate += AntennaTilted;
        rightAntenna.GrabbableItem.OnGrabbedUpdate += AntennaTilted;
    }

    private void IgnoreReception()
    {
        volumeDial.Grabbable.OnGrabbedUpdate -= VolumeTurned;
        leftAntenna.GrabbableItem.OnGrabbedUpdate -= AntennaTilted;
        rightAntenna.GrabbableItem.OnGrabbedUpdate -= AntennaTilted;
    }

    // ---- aerials ----
    private void AntennaTilted(GrabbableItem item, InteractionHandController hand) => ApplySignals();

    private void ApplySignals() =>
        SetStatic(leftAntennaSignalCurve.Evaluate(leftAntenna.NormalizedTilt), rightAntennaSignalCurve.Evaluate(rightAntenna.NormalizedTilt));

    private void SetStatic(float black, float white)
    {
        SetWhiteStaticIntensity(white);
        SetBlackStaticIntensity(black);
    }

    public void SetBlackStaticIntensity(float intensity) => SetStatic(ref blackStaticIntensity, BlackStatic, intensity);
    public void SetWhiteStaticIntensity(float intensity) => SetStatic(ref whiteStaticIntensity, WhiteStatic, intensity);

    private void SetStatic(ref float present, PropertyName property, float intensity)
    {
        // Rounded to tenths, so a tilt that is nearly right gives a clear picture: 0.04 becomes 0,
        // 0.44 becomes 0.4. The field is set before UpdateVolume, which reads it.
        present = MathF.Round(intensity * 10f) / 10f;
        screenOnMat.SetFloat(property, present);
        UpdateVolume();
    }

    /// <summary>Out while there is something to receive.</summary>
    private void RefreshAntennae()
    {
        leftAntenna.SetExtended(IsOn && !IsShowingGame);
        rightAntenna.SetExtended(IsOn && !IsShowingGame);
        // A tape or a game begins with the static set to 0, and the aerials would bring it back
        // here.
        if (!IsShowingGame && !IsShowingTape) ApplySignals();
        GameConsoleManager.Instance?.ShowsGame(screenRenderer.Transform, IsOn && IsShowingGame);
    }

    // ---- volume ----
    private void VolumeTurned(GrabbableItem item, InteractionHandController hand) => SetVolume(volumeDial.NormalizedAxisValue);

    public void SetVolume(float volume)
    {
        Volume = Maths.Clamp01(volume);
        UpdateVolume();
        // When the turn came from the dial, both agree and it is left alone. Otherwise it follows
        // silently, as the volume is already set.
        if (volumeDial.NormalizedAxisValue != Volume) volumeDial.SetNormalizedAxisValue(Volume, suppressEvents: true, suppressSounds: true);
        // With 12 ticks, a volume of 0.5 gives six bars. The cast cuts off fractions, so 0.05
        // gives 0.6 and no bar, while MUTE is kept for 0.
        volumeText.Value = Volume > 0f ? $"VOL {new string('|', (int)(maxVolumeTextTicks * Volume))}" : "MUTE";
        Show(volumeText, volumeTextDuration, ref showVolumeTextCoroutine);
    }

    /// <summary>Static drowns the sound, and is heard itself.</summary>
    public void UpdateVolume()
    {
        // At volume 0.8 with static of 0.4 and 0.2, the content plays at 0.8 * (1 - 0.3) = 0.56
        // and the static at 0.16 and 0.08. Both at 1 silence the content.
        foreach (var speaker in contentAudioSources) speaker.Volume = Volume * (1f - (0.5f * (blackStaticIntensity + whiteStaticIntensity)));
        blackStaticAudioSource.Volume = blackStaticIntensity * Volume * 0.5f;
        whiteStaticAudioSource.Volume = whiteStaticIntensity * Volume * 0.5f;
    }

    private void DuckMusic(bool ducks)
    {
        if (!MusicManager.Instance) return;

        // The request stays where it is with a new value, so the lens has to be evaluated again.
        musicManagerVolumeHandle.value = ducks ? MUSICVOLUMEDUCKED : 1f;
        MusicManager.Instance.volumeModifierLens.Evaluate();
    }

    /// <summary>
    /// Without this the request would outlast the television.
    /// </summary>
    private void ReleaseMusic()
    {
        MusicManager.Instance?.volumeModifierLens.RemoveRequest(musicManagerVolumeHandle);
    }

    // ---- words on the screen ----
    private void ShowOnScreen(string channel)
    {
        channelText.Value = channel;
        Show(channelText, channelTextDuration, ref showChannelTextCoroutine);
    }

    private void Show(Text text, float seconds, ref Routine running)
    {
        // An earlier ShowFor hides the text when its time is up, and would cut the new words short
        // if it went on.
        Stop(running);
        if (IsActive) running = Start(ShowFor(text, seconds));
    }

    private static IEnumerator ShowFor(Text text, float seconds)
    {
        text.SceneObject.SetActive(true);
        try
        {
            yield return Wait.Seconds(seconds);
        }
        finally
        {
            // In a finally block, so that the text is also hidden when the routine is disposed of
            // before its time is up.
            text.SceneObject.SetActive(false);
        }
    }
}
