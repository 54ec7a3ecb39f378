/*
 * Shows by sparks and a pulsing face that the bot is gazed at and may be waved to.
 * UpdateAttentionStateBasedOnInteractionPossibility makes that decision and calls
 * AttentionActivate or AttentionDeactivate, which may be called repeatedly because hasAttention
 * and importanceOfLastAttention remember what is already in force. The sparks end by a timer, the
 * pulse only when attention does.
 */
using System.Collections;
using QuillfenVR;

// A bot that can be talked to shows it: sparks, and a face that pulses.
public partial class Bot
{
    private static readonly Color PlainHighlight = new(0.5f, 0.5f, 0.5f);

    // Set in the template.
    [Authored] private ParticleSystem attentionPfx;
    [Authored] private float turnOffAttentionPFXDelay = 1.5f;
    [Authored] private Curve glowAnimationCurve = CommonCurves.Ease;
    [Authored] private float glowAnimationTime = 1.4f;
    [Authored] private Renderer screenGlowRenderer;

    private InteractionImportance importanceOfLastAttention = InteractionImportance.None;
    private bool hasAttention;
    private Routine facePulse;

    private void SetUpAttention()
    {
        if (attentionPfx != null) attentionPfx.SceneObject.SetActive(false);
    }

    public void UpdateAttentionStateBasedOnInteractionPossibility()
    {
        if (isBeingGazedAt && IsWavePermitted()) AttentionActivate();
        else AttentionDeactivate();
    }

    public void AttentionActivate()
    {
        var importance = GetHighestImportanceOfPendingInteractions();
        // Keeps a repeated call from restarting the pulse; a changed importance goes on and starts
        // afresh.
        if (hasAttention && importance == importanceOfLastAttention) return;

        // Ends the old pulse before facePulse is overwritten, or it could no longer be stopped.
        AttentionDeactivate();
        if (!IsWavePermitted()) return;

        (hasAttention, importanceOfLastAttention) = (true, importance);
        // The state is recorded before this, so a silent interaction counts as attention without
        // being shown.
        if (importance <= InteractionImportance.Silent || !IsActive) return;

        PlayAttentionPFX();
        facePulse = Start(PulseFace());
    }

    public void AttentionDeactivate()
    {
        if (!hasAttention) return;

        (hasAttention, importanceOfLastAttention) = (false, InteractionImportance.None);
        // Stopped before the colours are reset, so that the pulse can't paint over them. Sparks
        // are left to their own timer.
        Stop(facePulse);
        SetFaceColorBasedOnCostume();
    }

    public void PlayAttentionPFX()
    {
        if (attentionPfx == null) return;

        // Without this, sparks restarted after 1 second would be cut off by the earlier call half
        // a second later, at the default delay of 1.5.
        TimeManager.CancelInvoke(TurnOffAttentionPFX);
        attentionPfx.Stop(clears: true);
        attentionPfx.SceneObject.SetActive(true);
        attentionPfx.Play();
        TimeManager.Invoke(TurnOffAttentionPFX, turnOffAttentionPFXDelay);
    }

    public void TurnOffAttentionPFX()
    {
        attentionPfx.Stop(clears: true);
        attentionPfx.SceneObject.SetActive(false);
    }

    private IEnumerator PulseFace()
    {
        var (top, bottom) = CostumeData == null ? (Color.White, Color.White) : (CostumeData.TopScreenColor, CostumeData.BottomScreenColor);
        var (brightTop, brightBottom) = CostumeData == null
            ? (PlainHighlight, PlainHighlight)
            : (CostumeData.ScreenHighlightColorTop, CostumeData.ScreenHighlightColorBottom);
        // Time counts half pulses: with 1.4 seconds, it gains 1 in 0.7 seconds as the face
        // brightens, and the next 0.7 bring it back. The loop has no end of its own.
        for (float time = 0f; ; time += Time.Delta / (glowAnimationTime * 0.5f))
        {
            float brightness = Maths.Clamp01(glowAnimationCurve.Evaluate(Maths.PingPong(time, 1f)));
            SetFaceColor(Color.Lerp(top, brightTop, brightness), Color.Lerp(bottom, brightBottom, brightness));
            yield return null;
        }
    }

    public void SetFaceColor(Color top, Color bottom) => Skin.SetFaceColor(top, bottom);

    public void SetFaceColorBasedOnCostume()
    {
        if (CostumeData != null) SetFaceColor(CostumeData.TopScreenColor, CostumeData.BottomScreenColor);
    }
}
