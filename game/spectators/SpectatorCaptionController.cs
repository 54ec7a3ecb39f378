/*
 * Keeps a stack of caption boxes in the onlookers' picture in step with the active captions. The
 * caption manager's events add and remove single boxes, while a change of the view or of the
 * captions setting clears the stack and builds it anew from the captions still active. Boxes are
 * borrowed from a pool, and each change ends in RefreshCaptions, which restacks them and leaves
 * the component enabled only while there are any.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Writes what is said into the onlookers' picture, the newest on top. In the player's own window it can be read anyway.</summary>
public class SpectatorCaptionController : Component
{
    private const int BoxesReady = 2;

    // Set in the template.
    [Authored] private ExternalCameraController cam;
    [Authored] private CaptionBoxController captionBoxTemplate;
    [Authored] private float gap = 0.004f;

    private readonly List<CaptionBoxController> activeCaptionBoxes = [];
    private ObjectPool<CaptionBoxController> captionBoxPool;
    private Vector3 place;
    private float placedForWidth;
    private bool areShown = true;

    /// <summary>
    /// Subscriptions last until destruction, not just while enabled: the component switches itself
    /// off when the stack is empty and must still hear of the next caption.
    /// </summary>
    protected override void OnStarted()
    {
        (place, placedForWidth) = (Transform.LocalPosition, HalfWidthOfView);
        captionBoxPool = new ObjectPool<CaptionBoxController>(captionBoxTemplate, BoxesReady, Transform);
        SpectatorViewManager.Instance.ViewActiveChanged += Views_ViewActiveChanged;
        SpectatorViewManager.Instance.OnSpectateCaptionsChanged += Views_OnSpectateCaptionsChanged;
        CaptionManager.Instance.OnCaptionAdded += CaptionAdded;
        CaptionManager.Instance.OnCaptionRemoved += RemoveCaption;
        Enabled = false;
    }

    protected override void OnDestroyed()
    {
        SpectatorViewManager.Instance?.ViewActiveChanged -= Views_ViewActiveChanged;
        SpectatorViewManager.Instance?.OnSpectateCaptionsChanged -= Views_OnSpectateCaptionsChanged;
        CaptionManager.Instance?.OnCaptionAdded -= CaptionAdded;
        CaptionManager.Instance?.OnCaptionRemoved -= RemoveCaption;
    }

    /// <summary>
    /// Tangent of half the field of view, so half the view's extent at distance 1. Placed at 70
    /// degrees (0.70) and now at 90 (1.00), the captions move to 0.70 of their distance.
    /// </summary>
    private float HalfWidthOfView => MathF.Tan(cam.Camera.FieldOfView * 0.5f * Maths.ToRadians);

    /// <summary>A lens that sees wide has them nearer, so that they stay as large.</summary>
    protected override void OnFrame() => Transform.LocalPosition = MathUtils.SetZ(place, place.z * placedForWidth / HalfWidthOfView);

    private void Views_ViewActiveChanged(bool isActive)
    {
        RemoveAllCaptions();
        if (!isActive) return;

        foreach (var caption in CaptionManager.Instance.GetActiveCaptions()) CaptionAdded(caption);
    }

    private void Views_OnSpectateCaptionsChanged(bool shown)
    {
        // Set before the rebuild, because CaptionAdded reads it; when false, the stack stays
        // empty.
        areShown = shown;
        Views_ViewActiveChanged(SpectatorViewManager.Instance.ViewActive);
    }

    private void CaptionAdded(Caption caption)
    {
        if (!areShown || !SpectatorViewManager.Instance.ViewActive || SpectatorInterfaceController.Instance.IsInWindow) return;

        var box = captionBoxPool.Fetch();
        box.SetCaption(caption);
        box.SetFocused(true, instant: true);
        box.Open(instant: true);
        activeCaptionBoxes.Add(box);
        RefreshCaptions();
    }

    private void RemoveCaption(Caption caption)
    {
        // Captions that came while none were shown have no box, so finding nothing is normal.
        int index = activeCaptionBoxes.FindIndex(b => b.Caption == caption);
        if (index < 0) return;

        captionBoxPool.Release(activeCaptionBoxes[index]);
        activeCaptionBoxes.RemoveAt(index);
        RefreshCaptions();
    }

    public void RemoveAllCaptions()
    {
        foreach (var box in activeCaptionBoxes) captionBoxPool.Release(box);
        activeCaptionBoxes.Clear();
        RefreshCaptions();
    }

    private void RefreshCaptions()
    {
        Enabled = activeCaptionBoxes.Count > 0;
        float height = 0f;
        foreach (var box in activeCaptionBoxes)
        {
            // A box is placed by its middle: heights 0.05 and 0.03 with a gap of 0.004 give 0.025
            // and 0.069.
            box.Transform.LocalPosition = Vector3.Up * (height + (box.Height * 0.5f));
            height += box.Height + gap;
        }
    }
}
