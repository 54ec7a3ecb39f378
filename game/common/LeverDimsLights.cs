using QuillfenVR;

/// <summary>Lamps that shine the brighter the farther a lever or dial is turned.</summary>
public class LeverDimsLights : Component
{
    private static readonly PropertyName EmissionColor = new("_EmissionColor");

    [Authored] private LimitedIndirectGrabbableController lever;

    /// <summary>The lower end is the bright one, as on a dial that turns against its axis.</summary>
    [Authored] private bool isReversed;
    [Authored] private Renderer[] shades = [];
    [Authored] private Light[] lights = [];

    [Authored] private SpriteRenderer[] halos = [];

    /// <summary>The colour of the shades at their brightest.</summary>
    [Authored] private Color glow = Color.White;

    private readonly PropertyBlock look = new();
    private float[] fullIntensities = [], fullHalos = [];

    protected override void OnCreated()
    {
        fullIntensities = Array.ConvertAll(lights, static l => l.Intensity);
        fullHalos = Array.ConvertAll(halos, static h => h.Color.a);
    }

    protected override void OnEnabled() => lever.OnAxisValueChanged += Lever_OnAxisValueChanged;
    protected override void OnDisabled() => lever.OnAxisValueChanged -= Lever_OnAxisValueChanged;
    protected override void OnStarted() => Lever_OnAxisValueChanged(lever);

    private void Lever_OnAxisValueChanged(LimitedIndirectGrabbableController lever)
    {
        float share = Maths.Clamp01(isReversed ? 1f - lever.NormalizedAxisValue : lever.NormalizedAxisValue);
        look.SetColor(EmissionColor, glow * share);
        foreach (var shade in shades) shade.SetPropertyBlock(look);
        for (int i = 0; i < lights.Length; i++) lights[i].Intensity = fullIntensities[i] * share;
        for (int i = 0; i < halos.Length; i++) halos[i].Color = halos[i].Color with { a = fullHalos[i] * share };
    }
}
