/*
 * Adds pictures to a show: a segment sets the sprite, then its sound plays for the clip's length.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A show with pictures.</summary>
public abstract class SegmentedVirodidevContentController : ShowVirodidevContentController
{
    [Authored] private SpriteRenderer spriteRenderer;

    protected void Show(Sprite picture) => spriteRenderer.Sprite = picture;

    /// <summary>
    /// No iterator itself, so the picture changes at the call, before the returned routine runs.
    /// </summary>
    protected IEnumerator Play(ShowSegment segment)
    {
        Show(segment.Sprite);
        return Play(segment.AudioClip);
    }

    protected IEnumerator PlayAnyOf(ShowSegment[] segments) => Play(MathUtils.Random(segments));
}
