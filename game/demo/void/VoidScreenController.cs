/*
 * Changes the picture on a screen by darkening it to black, swapping the texture and brightening
 * it again. One routine at a time does this, and a new request stops the one that is running. The
 * tint goes through a property block, apart from the texture on the material, and is remembered so
 * that a change can start from whatever brightness the screen has.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Shows pictures one after the other, each out of the dark.</summary>
public class VoidScreenController : BrainControlledModule
{
    [Authored] private Renderer screenRenderer;
    [Authored] private SoundClip[] changeSlideClips = [];

    private readonly PropertyBlock materialPropertyBlock = new();
    private Color tint = Color.White;
    private Routine transitionScreenRoutine;

    private bool IsChanging => transitionScreenRoutine is { IsRunning: true };

    /// <summary>
    /// Puts the screen back to full brightness, also after SetToBlack or a change that was cut
    /// short.
    /// </summary>
    protected override void OnDisabled() => Tint(Color.White);

    public void SetToBlack(BrainEffectInstance requestingEffect)
    {
        // Without this, a running change would paint over the black in its next frame. Its effect
        // is not completed.
        transitionScreenRoutine?.Stop();
        Tint(Color.Black);
        Complete(requestingEffect);
    }

    public void SetScreen(BrainEffectInstance requestingEffect, Texture texture) => TransitionScreen(requestingEffect, texture, 0f);

    /// <param name="requestingEffect">Completes when the picture is there, unless another takes its place.</param>
    /// <param name="texture">The next picture.</param>
    /// <param name="time">Seconds.</param>
    public void TransitionScreen(BrainEffectInstance requestingEffect, Texture texture, float time)
    {
        if (screenRenderer.Material.MainTexture == texture)
        {
            Complete(requestingEffect);
            return;
        }
        if (IsChanging)
        {
            Log.Info("Brains waiting on previous transition to finish won't finish!", this);
            transitionScreenRoutine.Stop();
        }
        transitionScreenRoutine = Start(Change(requestingEffect, texture, time));
    }

    private IEnumerator Change(BrainEffectInstance effect, Texture texture, float time)
    {
        var start = tint;
        this.PlayHere(MathUtils.Random(changeSlideClips));
        // The loop ends only when timer has passed time, so the last pass has a share above 1,
        // which the clamp below turns into full white.
        for (float timer = 0f; timer <= time;)
        {
            timer += Time.Delta;
            // A time of 0 counts as the end of the change: one pass swaps the picture and lights
            // it fully, and the break then leaves before any frame is waited for.
            float share = time > 0f ? timer / time : 1f;
            // At a share of 0.25 the tint is halfway from its start to black; at 0.75 the light is
            // back at 0.5.
            if (share < 0.5f) Tint(Color.Lerp(start, Color.Black, 2f * share));
            else
            {
                // The light starts from 0 at a share of 0.5, so the swap falls into the darkest
                // moment.
                screenRenderer.Material.MainTexture = texture;
                float light = Maths.Clamp01((share - 0.5f) * 2f);
                Tint(new Color(light, light, light));
            }
            if (time <= 0f) break;

            yield return null;
        }
        Complete(effect);
    }

    private void Tint(Color color)
    {
        tint = color;
        materialPropertyBlock.SetColor(PropertyName.Color, color);
        screenRenderer.SetPropertyBlock(materialPropertyBlock);
    }
}
