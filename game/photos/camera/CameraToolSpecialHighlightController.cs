/*
 * Each frame, places a highlight part relative to its parent: turned towards the selecting hand,
 * raised or lowered with it, and pushed back when that hand comes close. The item's events only
 * choose the hand; OnFrame does the moving, and without a hand the part keeps its last pose.
 */
using QuillfenVR;

/// <summary>A part of a highlight that turns to the hand that reaches for the item, and makes way for it.</summary>
public class CameraToolSpecialHighlightController : Component
{
    [Authored] private InteractableItem interactItem;

    /// <summary>How far it may go up and down from its place.</summary>
    [Authored] private FloatRange verticalRange;
    [Authored] private float handVerticalOffset, handednessAngleFudge = 2f, maxDistForShove = 0.15f;

    private InteractionHandController currentHandToFace;
    private float originalLocalY;

    protected override void OnCreated() => originalLocalY = Transform.LocalPosition.y;

    protected override void OnEnabled()
    {
        interactItem.OnHandBeganSelectingItem += Face;
        interactItem.OnHandStoppedSelectingItem += FaceAnother;
        // Events raised while this was disabled were missed, so the hand is chosen afresh here;
        // null will do because FaceAnother ignores that argument.
        FaceAnother(interactItem, null);
    }

    protected override void OnDisabled()
    {
        interactItem.OnHandBeganSelectingItem -= Face;
        interactItem.OnHandStoppedSelectingItem -= FaceAnother;
    }

    private void Face(InteractableItem item, InteractionHandController hand) => currentHandToFace = hand;
    private void FaceAnother(InteractableItem item, InteractionHandController hand) =>
        currentHandToFace = item.IsSelected ? item.CurrSelectingInteractionHandControllers[0] : null;

    protected override void OnFrame()
    {
        if (currentHandToFace == null) return;

        var (parent, hand) = (Transform.Parent, currentHandToFace.Transform.Position);
        var local = parent.ToLocalPoint(hand);
        var way = MathUtils.SetY(hand - parent.Position, 0f);
        // Only a hand in front of the parent pushes. With the limit at 0.15, a hand 0.05 away
        // horizontally pushes the part back by 0.10, and one at 0.15 or beyond by nothing.
        float shove = local.z >= 0f ? MathF.Max(maxDistForShove - way.Length, 0f) : 0f;
        float fudge = currentHandToFace.HandController.Handedness == Handedness.Left ? -handednessAngleFudge : handednessAngleFudge;
        Transform.Rotation = Quaternion.Euler(0f, (MathF.Atan2(way.x, way.z) * Maths.ToDegrees) + fudge, 0f);
        float height = Math.Clamp(local.y + handVerticalOffset, originalLocalY + verticalRange.min, originalLocalY + verticalRange.max);
        Transform.LocalPosition = new Vector3(0f, height, -shove);
    }
}
