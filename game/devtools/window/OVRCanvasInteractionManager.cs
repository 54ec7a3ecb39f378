/*
 * Checks each frame which of the rig's hands are inside a box before the panel, and acts only when
 * a hand enters or leaves it. CheckHands compares the box with _interactingHands, then shows or
 * hides the hand's pointer. Once active, an OVRCanvasPointer does its own aiming and pressing.
 */
using QuillfenVR;

namespace QuillfenVRTools;

/// <summary>Gives each hand that comes near a panel its own pointer on it.</summary>
public class OVRCanvasInteractionManager : Component
{
    [Authored] private Panel _windowCanvas;
    [Authored] private OVRCanvasPointer _pointerPrefab;

    // Metres before the panel.
    [Authored] private float _interactionMinDist = 0.1f, _interactionMaxDist = 0.3f;

    private readonly List<HandController> _interactingHands = [];
    /// <summary>
    /// Outlives a hand's stay in the box: its pointer is only switched off when it leaves, and is
    /// used again when it comes back.
    /// </summary>
    private readonly Dictionary<HandController, OVRCanvasPointer> _handToPointer = [];

    protected override void OnFrame() => CheckHands();

    protected override void OnDisabled()
    {
        foreach (var hand in _interactingHands) RemovePointerFromHand(hand);
        // Forgotten as well as hidden, so that a hand still before the panel counts as newly
        // arrived when this is enabled again.
        _interactingHands.Clear();
    }

    public void CheckHands()
    {
        foreach (var hand in Rig.Hands)
        {
            bool isInside = PositionInsideInteractionArea(ApproximatePalmCenterForHand(hand));
            // Both true or both false means that nothing has changed, so a pointer is set up once
            // per entry and not in each frame.
            if (isInside == _interactingHands.Contains(hand)) continue;

            if (isInside)
            {
                _interactingHands.Add(hand);
                SetupPointerForHand(hand);
            }
            else
            {
                _interactingHands.Remove(hand);
                RemovePointerFromHand(hand);
            }
        }
    }

    public static Vector3 ApproximatePalmCenterForHand(HandController hand) => hand.Transform.Position;

    public bool PositionInsideInteractionArea(Vector3 position) =>
        _windowCanvas != null && GetInteractionAreaLocalBounds().Contains(_windowCanvas.Transform.ToLocalPoint(position));

    /// <summary>On the viewer's side.</summary>
    public Bounds GetInteractionAreaLocalBounds()
    {
        // The box is given by its centre and half its size. With distances of 0.1 and 0.3 the
        // centre is at z = -0.2 and the half depth is 0.1, so it reaches from -0.3 to -0.1.
        var half = _windowCanvas.SizeInMetres * 0.5f;
        return new Bounds(
            new Vector3(0f, 0f, (_interactionMinDist + _interactionMaxDist) * -0.5f),
            new Vector3(half.x, half.y, (_interactionMaxDist - _interactionMinDist) * 0.5f));
    }

    private void SetupPointerForHand(HandController hand)
    {
        if (!_handToPointer.TryGetValue(hand, out var pointer)) _handToPointer[hand] = pointer = _pointerPrefab.Copy(Transform);
        // Set up before it is switched on, so that the pointer knows its hand and panel from its
        // first frame.
        pointer.SetupPointer(hand, _windowCanvas);
        pointer.SceneObject.SetActive(true);
    }

    private void RemovePointerFromHand(HandController hand)
    {
        if (_handToPointer.TryGetValue(hand, out var pointer) && pointer) pointer.SceneObject.SetActive(false);
    }
}
