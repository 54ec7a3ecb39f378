/// <summary>Shows the tones of one letter, which fill while two needles touch. After a tone of the wrong length the letter begins anew.</summary>
public class KnittingPatternStepController : Component
{
    public enum StepState
    {
        /// <summary>Waits for a first touch.</summary>
        Failed,
        Attempting,
        Complete,
    }

    private const float BeforeBar = -0.001f;

    // Metres along the row.
    [Authored] private float shortToneWidth = 0.01f, longToneWidth = 0.05f, toneSpacing = 0.01f;

    // Seconds of contact.
    [Authored] private float maxShortToneDuration = 0.5f, minLongToneDuration = 0.25f, maxLongToneDuration = 0.75f;

    /// <summary>Enough for any letter. Each has its fill below it, which grows from where that of the first long one lies.</summary>
    [Authored] private SpriteRenderer[] shortToneBars = [], longToneBars = [], shortToneFills = [], longToneFills = [];

    private readonly List<SpriteRenderer> targetToneFills = [];
    private string targetTones = "";
    private int numCorrectTones;
    private float longToneFillMinX;

    public StepState State { get; private set; }

    private bool IsLong => targetTones[numCorrectTones] == MorseCode.Long;

    protected override void OnCreated() => longToneFillMinX = longToneFills[0].Transform.LocalPosition.x;

    /// <param name="letter">A capital one.</param>
    public void SetMorseChar(char letter)
    {
        targetTones = MorseCode.Of(letter);
        ResetState();
    }

    public void ResetState()
    {
        (State, numCorrectTones) = (StepState.Failed, 0);
        targetToneFills.Clear();
        foreach (var sprite in (SpriteRenderer[])[.. shortToneBars, .. longToneBars, .. shortToneFills, .. longToneFills]) sprite.Enabled = false;

        int longs = targetTones.Count(static t => t == MorseCode.Long), shorts = targetTones.Length - longs;
        float x = -0.5f * ((longs * longToneWidth) + (shorts * shortToneWidth) + (toneSpacing * (targetTones.Length - 1)));
        (longs, shorts) = (0, 0);
        foreach (char tone in targetTones)
        {
            bool isLong = tone == MorseCode.Long;
            float width = isLong ? longToneWidth : shortToneWidth;
            var bar = isLong ? longToneBars[longs] : shortToneBars[shorts];
            targetToneFills.Add(isLong ? longToneFills[longs++] : shortToneFills[shorts++]);
            bar.Enabled = true;
            bar.Transform.LocalPosition = new Vector3(x + (width * 0.5f), 0f, 0f);
            x += width + toneSpacing;
        }
    }

    /// <param name="progress">From 0 to 1.</param>
    public void VisualizeCurrentToneProgress(float progress)
    {
        var fill = targetToneFills[numCorrectTones];
        fill.Enabled = progress > 0f;
        if (progress <= 0f || !IsLong) return;

        fill.Transform.LocalPosition = new Vector3((1f - progress) * longToneFillMinX, 0f, BeforeBar);
        fill.Transform.LocalScale = new Vector3(progress, 1f, 1f);
    }

    public void ProcessContactBegin()
    {
        if (State != StepState.Failed || targetTones.Length == 0) return;

        State = StepState.Attempting;
        if (!IsLong) SceneObject.SetActive(true); // it may have been put away until somebody begins
    }

    public void ProcessContactUpdate(float duration)
    {
        if (State != StepState.Attempting) return;

        if (duration > (IsLong ? maxLongToneDuration : maxShortToneDuration)) ResetState();
        else VisualizeCurrentToneProgress(IsLong ? Maths.Clamp01(duration / minLongToneDuration) : 1f);
    }

    public void ProcessContactEnd(float duration)
    {
        if (State != StepState.Attempting) return;

        if (IsLong && duration < minLongToneDuration) ResetState();
        else if (++numCorrectTones == targetTones.Length) State = StepState.Complete;
    }
}
