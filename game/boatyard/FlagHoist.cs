/*
 * Pulling the rope moves the flag between two heights. At the top it salutes and completes the
 * goal; back at the foot it takes the next colour. Height, isUp and color are the whole state, and
 * NormalizedAxisValue packs them into one number that Restore takes apart again.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A flag on an endless rope. Each time it comes down, another one is there to go up.</summary>
public class FlagHoist : Component, ISetByHand
{
    [Authored] private LoopingPullableController rope;
    [Authored] private Transform flag;

    /// <summary>Metres above this object, at the foot of the pole and at its top.</summary>
    [Authored] private float lowest = 1.2f, highest = 4f;
    [Authored] private Renderer cloth;
    [Authored] private Color[] colors = [];
    [Authored] private SoundClip fanfare, lowered;
    [Authored] private OneShotEffect salute;
    [Authored] private GoalData raised;

    private readonly PropertyBlock dye = new();
    private float height;
    /// <summary>
    /// Set at the top and cleared only at the foot, so it stays true on the way down.
    /// </summary>
    private bool isUp;
    private int color;

    /// <summary>How much of their way all flags have gone, each up and down.</summary>
    public float NormalizedAxisValue => (color + (Maths.InverseLerp(lowest, highest, height) / 2f)) / colors.Length;

    protected override void OnEnabled() => rope.OnPulledDistanceChanged += Pulled;
    protected override void OnDisabled() => rope.OnPulledDistanceChanged -= Pulled;

    protected override void OnStarted()
    {
        height = lowest;
        Place();
        Dress();
    }

    public void Restore(float normalizedValue)
    {
        // Rounding keeps a tiny error from cutting off a whole flag. With four colours, 0.375
        // gives 1.5: flag 1, and the half left over doubles to a share of 1, at the top.
        float flags = MathF.Round(normalizedValue * colors.Length, 3);
        color = (int)flags;
        float share = (flags - color) * 2f;
        (height, isUp) = (Maths.Lerp(lowest, highest, share), share == 1f);
        Place();
        Dress();
    }

    private void Pulled(LoopingPullableController pulled, float change)
    {
        height = Math.Clamp(height + change, lowest, highest);
        Place();
        // Goes on only at the top with isUp false, or at the foot with isUp true. Jiggling the
        // flag near the top therefore brings no second salute.
        if (isUp == (height == highest) || (isUp && height > lowest)) return;

        isUp = !isUp;
        if (isUp) Salute();
        else ChangeFlag();
    }

    private void Place() => flag.LocalPosition = MathUtils.SetY(flag.LocalPosition, height);

    private void Salute()
    {
        AudioManager.Instance?.Play(fanfare, flag);
        OneShotEffectManager.Instance?.PlayEffect(salute, flag.Position);
        if (raised) GoalManager.Instance?.CompleteGoal(raised);
    }

    private void ChangeFlag()
    {
        // After the last colour comes the first.
        color = (color + 1) % colors.Length;
        Dress();
        AudioManager.Instance?.Play(lowered, flag);
    }

    private void Dress()
    {
        // Dyes this renderer alone, leaving its material as it is.
        dye.SetColor(PropertyName.Color, colors[color]);
        cloth.SetPropertyBlock(dye);
    }
}
