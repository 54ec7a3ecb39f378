/*
 * Keeps the list of hands whose controllers are ready and tells listeners when that may have
 * changed. Each ready change of a controller, and the start, runs RefreshHandAvailability, which
 * rebuilds the list at once and restarts a countdown in Announce. The properties therefore show
 * the new state some frames before OnAvailableHandsChanged reports it.
 */
using System.Collections;

namespace QuillfenVR;

/// <summary>Knows how many hands the player has at the moment: some play with one controller, or lose one.</summary>
public class OneHandManager : SingletonBehaviour<OneHandManager>
{
    private const int FramesUntilAnnounced = 5;

    private readonly List<HandController> availableHands = [];
    private Routine waitToFireAvailableHandsChangedEventCoroutine;

    /// <summary>With whether one hand has to do. Comes a little late, so that a quick series of changes is one.</summary>
    public event Action<bool> OnAvailableHandsChanged;

    /// <summary>
    /// True with no hand as well as with one: counts 0 and 1 give true, 2 gives false.
    /// </summary>
    public bool IsOneHandMode => availableHands.Count < 2;
    public HandController FirstAvailableHand => availableHands.Count > 0 ? availableHands[0] : null;
    public int NumAvailableHands => availableHands.Count;

    protected override void OnStarted()
    {
        if (Rig.Alive is { } rig)
            foreach (var hand in rig.Hands) hand.TrackedController.OnControllerReadyChanged += TrackedController_OnControllerReadyChanged;
        RefreshHandAvailability();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (Rig.Alive is not { } rig) return;

        // Hands or their controllers may be gone already while things are torn down, so both are
        // checked before unsubscribing.
        foreach (var hand in rig.Hands)
            if (hand != null && hand.TrackedController != null) hand.TrackedController.OnControllerReadyChanged -= TrackedController_OnControllerReadyChanged;
    }

    private void TrackedController_OnControllerReadyChanged(TrackedController controller, bool isReady) => RefreshHandAvailability();

    public void RefreshHandAvailability()
    {
        if (Rig.Alive is not { } rig) return;

        availableHands.Clear();
        foreach (var hand in rig.Hands)
            if (hand.TrackedController.IsControllerReady()) availableHands.Add(hand);
        // Dropping the pending countdown makes a second change at frame 3 wait its full five
        // frames again, so one event covers both.
        Stop(waitToFireAvailableHandsChangedEventCoroutine);
        waitToFireAvailableHandsChangedEventCoroutine = Start(Announce());
    }

    private IEnumerator Announce()
    {
        for (int i = 0; i < FramesUntilAnnounced; i++) yield return null;

        waitToFireAvailableHandsChangedEventCoroutine = null;
        // Read here and not when the countdown began, so listeners get the latest state, even if
        // it equals the last one announced.
        OnAvailableHandsChanged?.Invoke(IsOneHandMode);
    }
}
