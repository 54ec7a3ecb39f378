/*
 * Holds two independent behaviours that react to an item being selected. One follows a hand:
 * events set currentHandToFace, and OnFrame derives angle, height and push from it. The other
 * fades: events go through ManualSetState to SetState, which settles the target, and Fade carries
 * it out over several frames. Both record starting values in OnCreated that later calculations
 * build on.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A part of a highlight that turns to the hand that reaches for the item, and makes way for it.</summary>
public class CameraToolSpecialHighlightController : Component
{
    [Authored] private InteractableItem interactItem;

    /// <summary>How far it may go up and down from its place.</summary>
    [Authored] private FloatRange verticalRange;
    [Authored] private float handVerticalOffset, handednessAngleFudge = 2f, maxDistForShove = 0.15f;

    private InteractionHandController currentHandToFace;
    /// <summary>
    /// Base of the allowed height range; it has to be read before OnFrame first moves the part, or
    /// the range would move too.
    /// </summary>
    private float originalLocalY;

    protected override void OnCreated() => originalLocalY = Transform.LocalPosition.y;

    protected override void OnEnabled()
    {
        interactItem.OnHandBeganSelectingItem += Face;
        interactItem.OnHandStoppedSelectingItem += FaceAnother;
        FaceAnother(interactItem, null);
    }

    protected override void OnDisabled()
    {
        interactItem.OnHandBeganSelectingItem -= Face;
        interactItem.OnHandStoppedSelectingItem -= FaceAnother;
    }

    private void Face(InteractableItem item, InteractionHandController hand) => currentHandToFace = hand;
    /// <summary>
    /// When a hand lets go and the item is still selected, the first hand in the list takes over.
    /// Index 0 is read only then, since an empty list would throw.
    /// </summary>
    private void FaceAnother(InteractableItem item, InteractionHandController hand) => currentHandToFace = item.IsSelected ? item.CurrSelectingInteractionHandControllers[0] : null;

    protected override void OnFrame()
    {
        if (currentHandToFace == null) return;

        var (parent, hand) = (Transform.Parent, currentHandToFace.Transform.Position);
        var local = parent.ToLocalPoint(hand);
        var way = MathUtils.SetY(hand - parent.Position, 0f);
        float shove = local.z >= 0f ? MathF.Max(maxDistForShove - way.Length, 0f) : 0f;
        float fudge = currentHandToFace.HandController.Handedness == Handedness.Left ? -handednessAngleFudge : handednessAngleFudge;
        // Atan2 with x first measures from the world z axis: a hand straight along x gives 90
        // degrees, so 92 for a right hand and 88 for a left one at the default fudge of 2.
        Transform.Rotation = Quaternion.Euler(0f, (MathF.Atan2(way.x, way.z) * Maths.ToDegrees) + fudge, 0f);
        // The limits are offsets from the starting height: starting at 1 with a range of -0.2 to
        // 0.3, the part stays between 0.8 and 1.3 however far the hand goes.
        float height = Math.Clamp(local.y + handVerticalOffset, originalLocalY + verticalRange.min, originalLocalY + verticalRange.max);
        Transform.LocalPosition = new Vector3(0f, height, -shove);
    }
}

/// <summary>Shows renderers softly while a hand reaches for the item.</summary>
public class FadingGrabbableHighlight : Component
{
    private const float FADE_TIME = 0.15f;

    [Authored] private SceneObject[] activateObjects = [];
    [Authored] private Renderer[] fadingRenderers = [];

    private InteractableItem interactableItem;
    private float[] originalAlphaAmount;
    private bool currentTargetState;
    private Routine fadeRoutine;

    protected override void OnCreated()
    {
        interactableItem = Get<InteractableItem>();
        originalAlphaAmount = Array.ConvertAll(fadingRenderers, static r => r.SharedMaterial.Color.a);
        // Forced, because currentTargetState already starts as false and the call would otherwise
        // return before hiding anything.
        SetState(false, instant: true, force: true, includeObjects: true);
    }

    protected override void OnEnabled()
    {
        interactableItem.OnSelected += Show;
        interactableItem.OnDeselected += Hide;
    }

    protected override void OnDisabled()
    {
        interactableItem.OnSelected -= Show;
        interactableItem.OnDeselected -= Hide;
        SetState(false, instant: true, force: true, includeObjects: true);
    }

    private void Show(InteractableItem item) => ManualSetState(true, force: false, includeObjects: true);
    private void Hide(InteractableItem item) => ManualSetState(false, force: false, includeObjects: true);

    public void ManualSetState(bool state, bool force, bool includeObjects) => SetState(state, instant: false, force, includeObjects);

    public void SetState(bool state, bool instant, bool force, bool includeObjects)
    {
        state |= interactableItem.IsSelected;
        if (!includeObjects) SetObjects(false);
        if (state == currentTargetState && !force) return;

        // A fade still running would go on writing its alphas over the new state.
        fadeRoutine?.Stop();
        currentTargetState = state;
        if (!instant)
        {
            fadeRoutine = Start(Fade(state, includeObjects));
            return;
        }
        if (includeObjects) SetObjects(state);
        SetAlpha(state ? 1f : 0f);
    }

    private IEnumerator Fade(bool isOn, bool includeObjects)
    {
        if (isOn && includeObjects) SetObjects(true);
        for (float t = 0f; t < 1f; t += Time.Delta / FADE_TIME)
        {
            SetAlpha(isOn ? t : 1f - t);
            yield return null;
        }
        // The loop ends as soon as t reaches 1, without applying that value, so the exact end is
        // set here.
        SetAlpha(isOn ? 1f : 0f);
        if (!isOn && includeObjects) SetObjects(false);
    }

    private void SetObjects(bool isOn)
    {
        foreach (var thing in activateObjects) thing.SetActive(isOn);
    }

    private void SetAlpha(float fraction)
    {
        // Scales the alpha read at creation, not the current one, so repeated fades do not add up:
        // 0.4 at a fraction of 0.5 gives 0.2.
        for (int i = 0; i < fadingRenderers.Length; i++)
            fadingRenderers[i].Material.Color = MathUtils.SetA(fadingRenderers[i].Material.Color, originalAlphaAmount[i] * fraction);
    }
}
