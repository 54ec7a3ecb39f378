/*
 * Writes lighting presets into the SceneLook and SkyboxRenderer beside it, either one preset for
 * day or night, or a mix of two through ShowBetween. OnCreated first keeps the look and sky that
 * the scene came with, for presets that name none. While enabled, it is the TimeOfDayManager's
 * active controller.
 */
using QuillfenVR.Environment;

/// <summary>Gives its place the light of the day or of the night.</summary>
[Needs(typeof(SceneLook)), Needs(typeof(SkyboxRenderer))]
public class SceneTimeOfDayController : TimeOfDayListener
{
    // A day without a preset is the look that the scene was made with.
    [Authored] private LightingPreset dayLightingPreset = new(), nightLightingPreset = new();

    private readonly SceneLook ownLook = new();
    private readonly SkyboxRenderer ownSky = new();
    private LightingPreset currentPreset;
    private SceneLook look;
    private SkyboxRenderer sky;

    public LightingPreset DayLightingPreset => dayLightingPreset;
    public LightingPreset NightLightingPreset => nightLightingPreset;

    protected override void OnCreated()
    {
        (look, sky) = (Get<SceneLook>(), Get<SkyboxRenderer>());
        // Blending a thing with itself makes a copy. It is needed because later blends write into
        // look and sky themselves.
        ownLook.Blend(look, look, 0f);
        ownSky.Blend(sky, sky, 0f);
    }

    protected override void OnEnabled()
    {
        TimeOfDayManager.Instance._SetActiveSceneVariantController(this);
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // Another controller may have registered since; only its own entry may be cleared.
        if (TimeOfDayManager.Instance && TimeOfDayManager.Instance.ActiveSceneTimeOfDayController == this)
            TimeOfDayManager.Instance._SetActiveSceneVariantController(null);
    }

    public void ApplyLightingPreset(LightingPreset preset)
    {
        if (preset == currentPreset) return;

        currentPreset = preset;
        Show(preset, preset, 0f);
        // Comes after the blend, so that the preset's colour has the last word.
        if (preset.AmbientLightColor != Color.Black) look.Ambient = preset.AmbientLightColor;
    }

    /// <summary>Light somewhere between two times, as while the sun sets.</summary>
    public void ShowBetween(LightingPreset from, LightingPreset to, float share)
    {
        // A mix is no single preset. Without this, going back to the preset applied before it
        // would be skipped as already shown.
        currentPreset = null;
        Show(from, to, share);
    }

    protected override void Apply(TimeOfDay timeOfDay) => ApplyLightingPreset(timeOfDay == TimeOfDay.Day ? dayLightingPreset : nightLightingPreset);

    private void Show(LightingPreset from, LightingPreset to, float share)
    {
        look.Blend(LookOf(from), LookOf(to), share);
        sky.Blend(SkyOf(from), SkyOf(to), share);
    }

    private SceneLook LookOf(LightingPreset preset) => preset.Look == null ? ownLook : preset.Look;
    private SkyboxRenderer SkyOf(LightingPreset preset) => preset.Sky == null ? ownSky : preset.Sky;
}
