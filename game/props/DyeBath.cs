using QuillfenVR;

public class ColorableItemCollectionZone : GenericPropertyItemCollectionZone<ColorableItem>;

/// <summary>Dyes what is dipped into it: the longer, the stronger. Colours mix as paints do.</summary>
public class DyeBath : Component
{
    // Set in the template.
    [Authored] private ColorableItemCollectionZone zone;
    [Authored] private Color dye;

    /// <summary>Time in which half of the old colour goes.</summary>
    [Authored] private float seconds = 0.5f;
    [Authored] private ParticleSystem splash;
    [Authored] private SoundSource splashSound;

    private readonly CombinedColorBuilder mix = new();

    protected override void OnEnabled() => zone.OnPropertyItemEntered += Splash;
    protected override void OnDisabled() => zone.OnPropertyItemEntered -= Splash;

    protected override void OnFrame()
    {
        float kept = MathF.Pow(0.5f, Time.Delta / seconds);
        foreach (var item in zone.CollectionList)
        {
            mix.Clear();
            mix.AddColor(item.CurrentColor, kept, 1f);
            mix.AddColor(dye, 1f - kept, 1f);
            var color = mix.GetCombinedResult();
            if (!IsAlike(color, item.CurrentColor)) item.ChangeColor(color);
        }
    }

    private static bool IsAlike(Color a, Color b)
    {
        const float step = 0.0005f;
        return MathF.Abs(a.r - b.r) < step && MathF.Abs(a.g - b.g) < step && MathF.Abs(a.b - b.b) < step;
    }

    private void Splash(ColorableItem item)
    {
        splash.Play();
        splashSound.Play();
    }
}
