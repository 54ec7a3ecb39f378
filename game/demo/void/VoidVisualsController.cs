/*
 * Fades a sphere and a grid between a black and a white look. One number, the whiteness from 0 to
 * 1, picks the colours of both from two gradients, which by default run in opposite directions.
 * SetVoidMode starts the fade as a routine, which completes the effect at its end. The field
 * inBlackMode holds the mode last asked for, even while the fade is under way, so that OnEnabled
 * can show its end state.
 */
using System.Collections;
using QuillfenVR.Brain;

/// <summary>An empty space that is black, or white and full of specks.</summary>
public class VoidVisualsController : BrainControlledModule
{
    private static readonly PropertyName backgroundColorPropID = "_BackgroundColor";

    [Authored] private MeshRenderer voidSphere, voidGrid;
    [Authored] private ParticleSystem voidPFX;

    // From black to white.
    [Authored] private Gradient voidSphereGradient = new(Color.Black, Color.White), voidGridGradient = new(Color.White, Color.Black);

    /// <summary>Seconds.</summary>
    [Authored] private float transitionVoidTime = 1f;

    /// <summary>
    /// Serves both renderers in turn, so Show has to apply it to the sphere before it writes the
    /// grid's colour into it.
    /// </summary>
    private readonly PropertyBlock materialPropertyBlock = new();
    private bool inBlackMode = true;
    private Routine transitionVoidRoutine;

    protected override void OnCreated()
    {
        base.OnCreated();
        Show(0f);
        voidPFX.IsEmissionOn = false;
    }

    /// <summary>Whoever left in the middle finds the fade done.</summary>
    protected override void OnEnabled() => Show(inBlackMode ? 0f : 1f);

    public void SetVoidMode(BrainEffectInstance requestingEffect, bool blackMode, bool instant)
    {
        if (transitionVoidRoutine is { IsRunning: true })
        {
            Log.Warning("This should never happen!", this);
            transitionVoidRoutine.Stop();
        }
        transitionVoidRoutine = Start(Fade(requestingEffect, blackMode, instant));
    }

    /// <summary>
    /// Passes null for the effect, as no brain waits for this fade.
    /// </summary>
    public void ForceWhiteVoidMode() => SetVoidMode(null, blackMode: false, instant: false);

    private IEnumerator Fade(BrainEffectInstance effect, bool blackMode, bool instant)
    {
        // The start has to be read before the next line overwrites the mode. Asking for the mode
        // already set gives equal ends: nothing visible changes, but the effect still takes the
        // full time.
        float start = inBlackMode ? 0f : 1f, end = blackMode ? 0f : 1f;
        inBlackMode = blackMode;
        // The specks start or stop with the beginning of the fade, not with its end.
        voidPFX.IsEmissionOn = !blackMode;
        // An instant change sets the timer to its end, so the first step of time carries it
        // beyond, the clamp gives the end value, and the loop finishes without waiting for a
        // frame.
        for (float timer = instant ? transitionVoidTime : 0f; timer <= transitionVoidTime;)
        {
            timer += Time.Delta;
            // With a time of 1 second, a timer of 0.25 gives a whiteness of 0.25 on the way to
            // white and 0.75 on the way to black.
            Show(Maths.Lerp(start, end, Maths.Clamp01(timer / transitionVoidTime)));
            if (timer <= transitionVoidTime) yield return null;
        }
        Complete(effect);
    }

    private void Show(float whiteness)
    {
        var background = voidSphereGradient.Evaluate(whiteness);
        materialPropertyBlock.SetColor(PropertyName.Color, background);
        voidSphere.SetPropertyBlock(materialPropertyBlock);
        materialPropertyBlock.SetColor(PropertyName.Color, voidGridGradient.Evaluate(whiteness));
        // The grid gets the sphere's colour as well, so that its background changes in step with
        // the sphere.
        materialPropertyBlock.SetColor(backgroundColorPropID, background);
        voidGrid.SetPropertyBlock(materialPropertyBlock);
    }
}
