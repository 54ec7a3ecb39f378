using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A paper tongue that shoots out with a toot while somebody blows, and rolls up again.</summary>
public class PartyBlower_Controller : Component, IPlayedAtLips
{
    /// <summary>Seconds: the tongue is out a little before its toot is over.</summary>
    private const float OutBeforeEnd = 0.2f;
    private const float FadeIn = 0.2f, FadeOut = 0.1f, EndPitch = 0.8f;

    private const float Flutter = 0.04f, FlutterSpeed = 44f; // of its length, and radians a second: all the way out, its end flutters

    private static readonly PropertyName Extension = "_Extend";

    // Set in the template.
    [Authored] private BlowableItem Blower;
    [Authored] private GrabbableItem GrabItem;
    [Authored] private MeshRenderer tongue;

    /// <summary>Looks at the lips.</summary>
    [Authored] private Transform mouthpiece;
    [Authored] private AudioSourceHelper audioHelperLoop, audioHelperNonLoop;
    [Authored] private SoundClip ExtendClip, LoopClip, RetractClip;

    private readonly PropertyBlock values = new();
    private float pace; // shares of its length a second; below 0 on its way back
    private bool isBlown;

    /// <summary>0 rolled up, 1 all the way out.</summary>
    public float Extend { get; private set; }

    Transform IPlayedAtLips.Mouthpiece => mouthpiece;

    protected override void OnEnabled()
    {
        Blower.OnBlowBegin += BlowBegin;
        Blower.OnBlowEnd += BlowEnd;
        (isBlown, pace, Extend) = (false, 0f, 0f);
        Show(0f);
    }

    protected override void OnDisabled()
    {
        Blower.OnBlowBegin -= BlowBegin;
        Blower.OnBlowEnd -= BlowEnd;
        audioHelperLoop.Stop();
    }

    private void BlowBegin(BlowableItem item, Transform mouth)
    {
        isBlown = true;
        pace = 1f / (ExtendClip.Length - OutBeforeEnd);
        PlayOnce(ExtendClip);
        Buzz(150f, 0.05f);
    }

    private void BlowEnd(BlowableItem item, Transform mouth)
    {
        isBlown = false;
        pace = -Extend / RetractClip.Length; // it takes its time, however far it has come
        audioHelperLoop.ApplyPitchFadeToValue(EndPitch, FadeOut);
        audioHelperLoop.FadeOutAndStop(FadeOut);
        if (Extend > 0f) PlayOnce(RetractClip);
        Buzz(250f, 0.05f);
    }

    protected override void OnFrame()
    {
        if (isBlown && Extend == 1f)
        {
            Buzz(150f, Time.Delta);
            Show(1f - (Flutter * MathF.Abs(MathF.Sin(Time.Now * FlutterSpeed))));
        }
        if (pace == 0f) return;

        Extend = Maths.Clamp01(Extend + (pace * Time.Delta));
        Show(Extend);
        if (Extend is > 0f and < 1f) return;

        pace = 0f;
        if (isBlown) KeepTooting();
    }

    private void PlayOnce(SoundClip clip)
    {
        audioHelperNonLoop.VolumeScale = 1f; // the last one may have faded
        audioHelperNonLoop.Play(clip);
    }

    private void KeepTooting()
    {
        audioHelperNonLoop.FadeOutAndStop(FadeIn);
        (audioHelperLoop.VolumeScale, audioHelperLoop.PitchScale) = (0f, 1f);
        audioHelperLoop.Play(LoopClip);
        audioHelperLoop.ApplyVolumeFadeToValue(1f, FadeIn);
    }

    private void Show(float extension)
    {
        tongue.GetPropertyBlock(values);
        values.SetFloat(Extension, extension);
        tongue.SetPropertyBlock(values);
    }

    private void Buzz(float pulseRate, float seconds)
    {
        if (GrabItem.IsCurrInHand) GrabItem.CurrInteractableHand.HapticsController.BeginBasicHaptic(pulseRate, seconds);
    }
}
