using QuillfenVR.Brain;

/// <summary>Scrolls a picture upwards, a page at a time.</summary>
public class BrainControlledModule_UVScroll : BrainControlledModule
{
    [Authored] private Renderer scrollRenderer;
    [Authored] private float scrollPageTime = 0.2f;

    /// <summary>Scrolls on and on, or finishes the page and stops. The brain waits for neither.</summary>
    public void SetAllowScrollY(BrainEffectInstance effect, bool allowScroll)
    {
        scrollRenderer.StopTweens();
        var material = scrollRenderer.Material;
        var start = material.GetTextureOffset(PropertyName.MainTexture);
        start.y %= 1f;
        float end = allowScroll ? start.y + 1f : MathF.Ceiling(start.y);
        if (end > start.y)
        {
            var scroll = Tweens.Number(scrollRenderer, start.y, end, (end - start.y) * scrollPageTime, y => material.SetTextureOffset(PropertyName.MainTexture, new(start.x, y)));
            if (allowScroll) scroll.RepeatForever();
        }
        Complete(effect);
    }
}
