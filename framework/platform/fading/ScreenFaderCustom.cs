/*
 * Tints the view through a mesh that it attaches to the player's head, fading its material between
 * clear and a colour. There is one per world: the first registers itself in Current, and a later
 * one destroys its own object. FollowHead waits until the rig has a head, and Fade stops the fade
 * before it, so two never write the tint at once.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Tints what the player sees, by a mesh around their eyes. Photos and onlookers see nothing of it.</summary>
[Needs(typeof(MeshRenderer))]
public class ScreenFaderCustom : Component
{
    private static readonly PerWorld<ScreenFaderCustom> Current = new();

    private MeshRenderer m_renderer;
    private Material mat;
    private Routine fadeRoutine;

    public static ScreenFaderCustom Instance => Current.Value;

    protected override void OnCreated()
    {
        if (Instance != null)
        {
            Destroy(SceneObject);
            Log.Warning("Destroyed An Additional ScreenFaderCustom");
            return;
        }
        Current.Value = this;
        m_renderer = Get<MeshRenderer>();
        mat = m_renderer.Material; // its own copy
        Tint(Color.Clear);
    }

    protected override void OnStarted() => Start(FollowHead());

    private IEnumerator FollowHead()
    {
        while (Rig is not { Head: { } head } || !head) yield return null;

        Transform.SetParent(Rig.Head.Transform);
        Transform.LocalPosition = Vector3.Zero;
    }

    /// <param name="fadeInColor">From clear to the colour; otherwise the other way.</param>
    /// <param name="returnToClear">The colour doesn't stay.</param>
    public void Fade(float duration, Color targetColor, bool fadeInColor, bool returnToClear)
    {
        Stop(fadeRoutine);
        fadeRoutine = Start(FadeRoutine(duration, targetColor, fadeInColor, returnToClear));
    }

    private IEnumerator FadeRoutine(float duration, Color targetColor, bool fadeInColor, bool returnToClear)
    {
        // With frames of 0.02 s and a duration of 2, t runs -0.01, 0, 0.01, and the start colour
        // shows while t isn't positive. With a duration of 0 the division gives infinity, which
        // Min caps at 1, so the first pass is the last.
        for (float t = -Time.Delta; t < 1f;)
        {
            t = MathF.Min(t + (Time.Delta / duration), 1f);
            float share = MathF.Max(t, 0f);
            Tint(Color.Lerp(Color.Clear, targetColor, fadeInColor ? share : 1f - share));
            yield return null;
        }
        // With the loop's own wait, this keeps the final colour for two frames before it is
        // cleared.
        yield return null;

        if (returnToClear) Tint(Color.Clear);
    }

    private void Tint(Color color)
    {
        mat.Color = color;
        m_renderer.Enabled = color.a > 0f;
    }
}
