using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A crab of the band: it sings its one note, or dances to those of others.</summary>
public class CoconutCrab : Component
{
    [Authored] private Animator Anim;
    [Authored] private ParticleSystem SingPart;
    [Authored] private AudioSourceHelper Source;
    [Authored] private ColorableItem Colorer;
    [Authored] private Color Col = Color.White;

    protected override void OnStarted()
    {
        Hide();
        UpdateColor(Col);
    }

    /// <summary>The same hue, but more of it, and then paler: bright enough to be seen from afar.</summary>
    public static Color Brighten(Color color)
    {
        var (hue, saturation, value) = color.ToHsv();
        var strong = Color.FromHsv(hue, saturation + 0.2f, value + 0.5f);
        return Color.LerpUnclamped(strong, Color.White, 0.35f);
    }

    public void UpdateColor(Color color) => Colorer.ChangeColor(Brighten(color));
    public void Hide() => Anim.SetBool("Hidden", true);
    public void Reveal() => Anim.SetBool("Hidden", false);
    public void Beat() => Anim.SetTrigger("Beat");
    public void Clap() => Anim.SetTrigger("Clap");
    public void DelayedClap(float seconds) => TimeManager.Invoke(Clap, seconds);

    public void Sing(SoundClip clip, float pitch)
    {
        if (Source != null) Source.PitchScale = pitch;
        if (IsActive) Start(SingAsync(clip));
    }

    private IEnumerator SingAsync(SoundClip clip)
    {
        yield return null;
        Anim.SetTrigger("Sing");
        yield return Wait.Seconds(0.05f);
        if (SingPart != null) SingPart.Play();
        if (Source != null) Source.Play(clip);
    }
}
