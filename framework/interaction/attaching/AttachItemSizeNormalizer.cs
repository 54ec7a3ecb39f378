using System.Collections;
using QuillfenVR.Audio;

namespace QuillfenVR;

/// <summary>Shrinks whatever hangs on a point until it fits, and lets it grow back when it is taken off.</summary>
/// <remarks>It is the point that shrinks, and its child with it. On a pile each thing does by itself, or cheese on a hot dog would shrink the ketchup below it.</remarks>
public class AttachItemSizeNormalizer : Component
{
    [Authored] private AttachPoint parentPointToWatch;

    /// <summary>Metres along the point's own axes.</summary>
    [Authored] private Vector3 maxItemSize = Vector3.One * 0.1f;
    [Authored] private float animatedScaleDuration = 1f;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private SoundClip unscaledAttachClip, scaledAttachClip, unscaledDetachClip, scaledDetachClip;

    /// <summary>From this change of scale on, the sounds are those of scaling.</summary>
    [Authored] private float maxDeltaToConsiderScaled;
    [Authored] private WorldItemData[] unscaledWorldItemDatas = [];

    private Routine scaleParentPointCoroutine;

    public Vector3 MaxItemSize => maxItemSize;
    public float AnimatedScaleDuration => animatedScaleDuration;

    /// <summary>What the last item had to be multiplied by; never more than 1.</summary>
    public float TargetScale { get; private set; } = 1f;

    private Transform Point => parentPointToWatch.Transform;

    protected override void OnEnabled()
    {
        foreach (var attachment in parentPointToWatch.Attachments) Fit(attachment, immediate: true);
        parentPointToWatch.OnChildAttached += ParentPoint_OnChildAttached;
        parentPointToWatch.OnChildDetached += ParentPoint_OnChildDetached;
        parentPointToWatch.OnHighlightedAsParent += FitGhost;
    }

    protected override void OnDisabled()
    {
        parentPointToWatch.OnChildAttached -= ParentPoint_OnChildAttached;
        parentPointToWatch.OnChildDetached -= ParentPoint_OnChildDetached;
        parentPointToWatch.OnHighlightedAsParent -= FitGhost;
        if (scaleParentPointCoroutine != null) ScaleParentPoint(immediate: true);
    }

    private void ParentPoint_OnChildAttached(AttachPoint point, Attachment attachment) =>
        Fit(attachment, immediate: !attachment.WereEffectsPlayedOnAttach);

    private void Fit(Attachment attachment, bool immediate)
    {
        var item = attachment.ChildItem;
        if (IsNeverScaled(item)) return;

        var pile = parentPointToWatch.Get<AttachPointStackModifier>();
        if (pile != null) item.Transform.LocalScale = Vector3.One;
        if (attachment.FitScale > 0f) TargetScale = attachment.FitScale;
        else attachment.FitScale = CalculateTargetScale(item);
        if (pile == null) ScaleParentPoint(immediate);
        else
        {
            item.Transform.LocalScale = Vector3.One * TargetScale;
            pile.ForceRealignChildren();
        }
    }

    /// <summary>The ghost is as large as the item will be here.</summary>
    private void FitGhost(AttachPoint point)
    {
        if (point.HighlightedCandidate is not { } candidate || IsNeverScaled(candidate.ChildItem)) return;

        candidate._CalculateDesiredAttachingAlignmentOffsets();
        candidate.GetDesiredAttachingRelativeChildTransformations(out var position, out var rotation);
        var item = candidate.ChildItem.MeasureIn(candidate.ChildItem.Transform);
        Span<Vector3> corners = stackalloc Vector3[8];
        for (int i = 0; i < corners.Length; i++) corners[i] = position + (rotation * item.Corner(i));
        candidate.ShowGhostAt(ScaleToFit(Bounds.Around(corners)));
    }

    private bool IsNeverScaled(AttachItem item) => Array.IndexOf(unscaledWorldItemDatas, item.WorldItem.Data) >= 0;

    private void ParentPoint_OnChildDetached(AttachPoint point, Attachment attachment)
    {
        float before = Point.LocalScale.x;
        ResetParentPoint();
        if (attachment.ChildItem is not { IsBeingDestroyed: false } child) return;

        // It came off at full size; it is to grow back before the player's eyes.
        child.Transform.LocalScale = Vector3.One * before;
        ScaleChildItem(child, immediate: !attachment.WereEffectsPlayedOnDetach);
    }

    public float CalculateTargetScale(AttachItem item) => TargetScale = ScaleToFit(item.MeasureIn(Point));

    private float ScaleToFit(Bounds bounds)
    {
        float scale = 1f;
        for (int axis = 0; axis < 3; axis++)
        {
            float reach = MathF.Abs(bounds.center[axis]) + bounds.extents[axis];
            if (reach > 0f) scale = MathF.Min(scale, maxItemSize[axis] / (2f * reach));
        }
        return scale;
    }

    public void ResetParentPoint()
    {
        Stop(scaleParentPointCoroutine);
        scaleParentPointCoroutine = null;
        Point.LocalScale = Vector3.One;
    }

    public void ScaleParentPoint(bool immediate)
    {
        ResetParentPoint();
        if (immediate || !IsActive) FinishParentPoint(); // nobody sees it in a backpack that is just closing
        else scaleParentPointCoroutine = Start(ScaleParentPointAsync());
    }

    private IEnumerator ScaleParentPointAsync()
    {
        float start = Point.LocalScale.x;
        var sound = TargetScale - start < -maxDeltaToConsiderScaled ? scaledAttachClip : unscaledAttachClip;
        if (audioSource != null && sound != null) audioSource.Play(sound);
        yield return Wait.Over(animatedScaleDuration, way =>
            Point.LocalScale = Vector3.One * Maths.Lerp(start, TargetScale, CommonCurves.Deceleration.Evaluate(way)));
        FinishParentPoint();
    }

    private void FinishParentPoint()
    {
        Point.LocalScale = Vector3.One * TargetScale;
        if (parentPointToWatch.AttachItem is { PhysicsItem: { } body } && body) body.RecalculateCollidersSettingsChangeAndSendEvents();
        scaleParentPointCoroutine = null;
    }

    public void ScaleChildItem(AttachItem item, bool immediate)
    {
        if (immediate || !IsActive) item.Transform.LocalScale = Vector3.One;
        else Start(ScaleChildItemAsync(item));
    }

    private IEnumerator ScaleChildItemAsync(AttachItem item)
    {
        float start = item.Transform.LocalScale.x;
        var sound = maxDeltaToConsiderScaled < 1f - start ? scaledDetachClip : unscaledDetachClip;
        if (audioSource != null && sound != null) AudioManager.Instance?.Play(sound, item.Transform);
        try
        {
            for (float progress = 0f; progress < 1f && animatedScaleDuration > 0f && item != null && !item.HasParent;)
            {
                progress = MathF.Min(progress + (Time.Delta / animatedScaleDuration), 1f);
                item.Transform.LocalScale = Vector3.One * Maths.Lerp(start, 1f, CommonCurves.Overshoot.Evaluate(progress));
                yield return null;
            }
        }
        finally
        {
            // Also when this place is put away meanwhile, and when the item hangs somewhere else by now.
            if (item != null)
            {
                item.Transform.LocalScale = Vector3.One;
                if (item.HasParent) item.ParentPoint.ForceRealignChildren();
            }
        }
    }
}
