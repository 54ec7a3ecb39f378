/*
 * Places sprites at the current teleport zone when the rig reports a recentering, then fades them
 * out. ShowMarker starts a countdown that OnFrame runs down, hiding the sprites at zero.
 */
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Shows for a moment where the player's place is, after the play space was moved there.</summary>
public class RecenterMarker : Component
{
    [Authored] private MasterHMDAndInputController rig;
    [Authored] private SpriteRenderer[] renderersToFade = [];
    [Authored] private float fadeTime = 2f;

    /// <summary>
    /// Authored alphas, index by index with renderersToFade; the array must keep its length and
    /// order after creation.
    /// </summary>
    private float[] alphaOfRenderers = [];
    private float currFadeTime;

    protected override void OnCreated()
    {
        alphaOfRenderers = Array.ConvertAll(renderersToFade, static r => r.Color.a);
        ToggleRenderers(false);
    }

    protected override void OnEnabled() => rig.OnRecentered += ShowMarker;
    protected override void OnDisabled() => rig.OnRecentered -= ShowMarker;

    public void ShowMarker()
    {
        // A further recentering during the fade starts it afresh. Without a current zone the
        // marker stays where it was.
        currFadeTime = fadeTime;
        if (TeleportManager.Instance?.CurrentZone.Alive is { } zone) Transform.Position = zone.Position;
        ToggleRenderers(true);
    }

    public void ToggleRenderers(bool on)
    {
        foreach (var renderer in renderersToFade) renderer.Enabled = on;
    }

    protected override void OnFrame()
    {
        if (currFadeTime <= 0f) return;

        for (int i = 0; i < renderersToFade.Length; i++)
        {
            var color = renderersToFade[i].Color;
            // Scales the authored alpha, not the current one, which would shrink faster each
            // frame. With 0.5 of 2 seconds left, 0.8 becomes 0.2.
            color.a = alphaOfRenderers[i] * Maths.Clamp01(currFadeTime / fadeTime);
            renderersToFade[i].Color = color;
        }
        currFadeTime -= Time.Delta;
        if (currFadeTime <= 0f) ToggleRenderers(false);
    }
}
