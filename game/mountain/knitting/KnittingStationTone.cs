using System.Collections;

/// <summary>One tone of a knitting pattern. It fills while the needles touch.</summary>
public class KnittingStationTone : Component
{
    private const float FlashTime = 0.4f;

    /// <summary>Seconds; none for a short tone.</summary>
    [Authored] private float requiredTimeHeld;
    [Authored] private SpriteRenderer spriteRenderer;
    [Authored] private Transform scaleRoot;
    [Authored] private bool onlyScaleOnX;

    /// <summary>Metres along the row.</summary>
    [Authored] private float width = 0.1f;

    private Routine flash;

    public float RequiredTimeHeld => requiredTimeHeld;
    public float TimeHeld { get; private set; }
    public float Width => width;
    public bool IsLong => requiredTimeHeld > 0f;

    protected override void OnEnabled() => Reset();

    public void Reset()
    {
        StopFlash();
        TimeHeld = 0f;
        Fill(0f);
    }

    public void SetComplete()
    {
        TimeHeld = requiredTimeHeld;
        Fill(1f);
    }

    /// <summary>For one more frame. True once it was long enough.</summary>
    public bool Hold()
    {
        StopFlash();
        TimeHeld += Time.Delta;
        Fill(IsLong ? Maths.Clamp01(TimeHeld / requiredTimeHeld) : 1f);
        return TimeHeld >= requiredTimeHeld;
    }

    /// <summary>It was let go too early.</summary>
    public void FlashRed()
    {
        StopFlash();
        flash = Start(Flash());
    }

    private IEnumerator Flash()
    {
        spriteRenderer.Color = Color.Red;
        Fill(1f);
        yield return Wait.Seconds(FlashTime);

        Reset();
    }

    private void StopFlash()
    {
        Stop(flash);
        flash = null;
        spriteRenderer.Color = Color.Green;
    }

    private void Fill(float share) => scaleRoot.LocalScale = onlyScaleOnX ? new Vector3(share, 1f, 1f) : Vector3.One * share;
}
