/*
 * Holds the texts that a sport writes to and sets the stoplight materials: neutral at each
 * enabling, one light after another in the countdown, all together when ready.
 */
using QuillfenVR.Audio;

/// <summary>The board of a sport, with the lights that count down to its start.</summary>
public class WaterPoolSportScoreboard : Component
{
    public const int Lights = 3;

    [Authored] public Text sportNameText, timeText, scoreText, highScoreText;
    [Authored] public MusicSource musicSource;
    [Authored] private MeshRenderer[] stoplightRenderers = [];
    [Authored] private Material countdownLightMaterial, readyLightMaterial, neutralLightMaterial;

    protected override void OnEnabled() => Light(neutralLightMaterial);

    /// <summary>
    /// Needs an index within stoplightRenderers; the sport counts from 0 to Lights - 1.
    /// </summary>
    public void CountDown(int light) => stoplightRenderers[light].SharedMaterial = countdownLightMaterial;
    public void ShowReady() => Light(readyLightMaterial);

    private void Light(Material material)
    {
        foreach (var light in stoplightRenderers) light.SharedMaterial = material;
    }
}
