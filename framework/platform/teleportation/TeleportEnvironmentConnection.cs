/*
 * Follows the player between two linked zones and turns the focus of the far one into a highlight
 * and an opening. TryToInit finds both zones, checks that a link joins them and subscribes to
 * their events. From then on entering or leaving a zone re-aims the pointers, the start of a focus
 * shows the highlight and opens, and its end hides the highlight and closes. If a teleport is
 * running when the focus ends, closing is left to FinishedTeleport. hasInit and areEventsAttached
 * are kept apart because disabling detaches the handlers but keeps the zones that were found.
 */
using System.Collections;

namespace QuillfenVR.Teleportation;

/// <summary>A door, gate or portal between two zones: the player aims through it at the far one, and it opens meanwhile.</summary>
public partial class TeleportEnvironmentConnection : TeleportScenery
{
    public enum DirectionalBehaviour { BothDirections, AtoBOnly, BtoAOnly }

    public enum AnimationBehaviour
    {
        /// <summary>Closes behind the player.</summary>
        Default,

        /// <summary>Is closed at once, and silently.</summary>
        SnapToGazeEndedState,
    }

    [Authored] private TeleportZoneData connectedZoneA, connectedZoneB;
    [Authored] private DirectionalBehaviour directionalBehaviour;

    /// <summary>The highlight spreads piece by piece, with so many seconds for each.</summary>
    [Authored] private bool staggeredHighlightActivation;
    [Authored] private float highlightDelayPerStep = 0.1f;

    // For headsets on which the usual ones are hard to see.
    [Authored] private Material invalidMaterialCustom, validMaterialCustom;

    private TeleportZone zoneA, zoneB;
    /// <summary>
    /// The full set of parts, in the order in which a reveal from zone A shows them. A reveal cuts
    /// the model down to some of them, so this copy is what OnDisabled restores. Empty without a
    /// highlight model.
    /// </summary>
    private MeshRenderer[] originalHighlightModelFilters = [];
    private Routine highlightRevealCoroutine;
    private bool hasInit, areEventsAttached, isWaitingForTeleportToFinish;

    /// <summary>Raised at every step of a spreading highlight.</summary>
    public event Action<TeleportEnvironmentConnection> OnHighlightBegan;
    /// <summary>
    /// A spreading highlight is hidden before each new step, so from the second step on this is
    /// raised too while the player still aims.
    /// </summary>
    public event Action<TeleportEnvironmentConnection> OnHighlightEnded;

    public TeleportZoneData ConnectedZoneA => connectedZoneA;
    public TeleportZoneData ConnectedZoneB => connectedZoneB;
    /// <summary>
    /// Zone B for a player in A, zone A for one in B, and null where the direction forbids it or
    /// the player is in neither.
    /// </summary>
    public override TeleportZone Target => ValidateTeleport(zoneB) ? zoneB : ValidateTeleport(zoneA) ? zoneA : null;

    /// <summary>Whatever isn't zone A counts as B.</summary>
    private bool IsSeenFromA => IsPlayerIn(zoneA);
    private static bool IsPlayerIn(TeleportZone zone) => TeleportManager.Instance.CurrentZone == zone;
    private bool IsBetweenTheZones(TeleportZone from, TeleportZone to) => (from == zoneA && to == zoneB) || (from == zoneB && to == zoneA);

    public void ManuallySetZonesAndInit(TeleportZoneData a, TeleportZoneData b)
    {
        // Has to run while zoneA and zoneB still hold the old zones, or the handlers would stay on
        // them.
        UnregisterEvents();
        (connectedZoneA, connectedZoneB, hasInit) = (a, b, false);
        TryToInit();
    }

    public override void TryToInit()
    {
        if (!hasInit)
        {
            (zoneA, zoneB) = (Find(connectedZoneA), Find(connectedZoneB));
            // hasInit stays false, so the next call looks both zones up again.
            if (zoneA == null || zoneB == null) return;

            if (!TeleportManager.Instance.DoesLinkExistBetweenZones(zoneA, zoneB))
            {
                Log.Error($"{Name} is set to listen to a TeleportLink between {connectedZoneA.UniqueName} and {connectedZoneB.UniqueName}, but no such link exists!", SceneObject);
                Enabled = false;
                return;
            }
            hasInit = true;
            PointTo(null);
        }
        if (IsPlayerIn(zoneA)) PointTo(zoneB);
        else if (IsPlayerIn(zoneB)) PointTo(zoneA);
        RegisterEvents();
    }

    protected override void OnCreated()
    {
        // The base fetches HighlightModel, so its parts can't be read before this call.
        base.OnCreated();
        if (HighlightModel != null) originalHighlightModelFilters = HighlightModel.MeshFilters;
    }

    protected override void OnEnabled()
    {
        // Focus events were missed while the handlers were detached, so a focus that began
        // meanwhile is caught up with here. Before the first successful init there are no zones to
        // ask.
        if (hasInit) ForFocusedZones(FocusBegan);
        base.OnEnabled();
    }

    protected override void OnDisabled()
    {
        // A reveal that is cut short leaves the model with only some of its parts, so the whole
        // set is put back.
        if (highlightRevealCoroutine is { IsRunning: true })
        {
            Stop(highlightRevealCoroutine);
            Highlight(originalHighlightModelFilters);
        }
        if (!hasInit) return;

        UnregisterEvents();
        // The zones' events no longer arrive after detaching, so the end of a focus is played by
        // hand; otherwise the highlight would stay.
        ForFocusedZones(FocusEnded);
        ForceGazeEndedClipFinished();
    }

    private void ForFocusedZones(TeleportZone.FocusHandler act)
    {
        if (zoneA != null && zoneA.IsFocused) act(zoneA, zoneA.IsFocusLinkActive);
        if (zoneB != null && zoneB.IsFocused) act(zoneB, zoneB.IsFocusLinkActive);
    }

    private void RegisterEvents()
    {
        // TryToInit runs on creation, enabling and start. Without this guard each handler would be
        // added again and run several times per event.
        if (areEventsAttached) return;

        areEventsAttached = true;
        zoneA.OnPlayerEntered += PlayerEnteredZoneA;
        zoneB.OnPlayerEntered += PlayerEnteredZoneB;
        foreach (var zone in new[] { zoneA, zoneB })
        {
            zone.OnPlayerExited += PlayerLeftZone;
            zone.OnFocusStarted += FocusBegan;
            zone.OnFocusStopped += FocusEnded;
        }
        TeleportManager.Instance.OnTeleport += FinishedTeleport;
    }

    private void UnregisterEvents()
    {
        if (!areEventsAttached) return;

        areEventsAttached = false;
        zoneA.OnPlayerEntered -= PlayerEnteredZoneA;
        zoneB.OnPlayerEntered -= PlayerEnteredZoneB;
        foreach (var zone in new[] { zoneA, zoneB })
        {
            zone.OnPlayerExited -= PlayerLeftZone;
            zone.OnFocusStarted -= FocusBegan;
            zone.OnFocusStopped -= FocusEnded;
        }
        TeleportManager.Instance?.OnTeleport -= FinishedTeleport;
    }

    // ---- where it leads ----
    private void PlayerEnteredZoneA(TeleportZone zone, TeleportZone from) => PointTo(directionalBehaviour == DirectionalBehaviour.BtoAOnly ? null : zoneB);
    private void PlayerEnteredZoneB(TeleportZone zone, TeleportZone from) => PointTo(directionalBehaviour == DirectionalBehaviour.AtoBOnly ? null : zoneA);
    /// <summary>
    /// Expects the exit from one zone to be raised before the entry into the other, or it would
    /// switch off pointers that the entry has just aimed.
    /// </summary>
    private void PlayerLeftZone(TeleportZone zone, TeleportZone to) => PointTo(null);

    /// <summary>
    /// With AtoBOnly, a player in A may aim at B, but one in B gets false for A. The zone where the
    /// player already stands is refused as well.
    /// </summary>
    private bool ValidateTeleport(TeleportZone target) =>
        (IsPlayerIn(zoneA) && target == zoneB && directionalBehaviour != DirectionalBehaviour.BtoAOnly)
        || (IsPlayerIn(zoneB) && target == zoneA && directionalBehaviour != DirectionalBehaviour.AtoBOnly);

    // ---- aiming ----
    private void FocusBegan(TeleportZone zone, bool linkIsEnabled)
    {
        // Both zones report every focus, from whatever side it comes. With the player in a third
        // zone this is false, and the door stays as it is.
        if (!ValidateTeleport(zone)) return;

        Stop(delayAfterTeleportCoroutine);
        if (!IsBeingHighlighted && HighlightModel != null && (linkIsEnabled || DO_HIGHLIGHT_IF_LINK_INACTIVE))
        {
            if (!linkIsEnabled) TeleportManager.Instance.PlayInvalidTeleportLinkSound();
            Stop(highlightRevealCoroutine);
            if (staggeredHighlightActivation) highlightRevealCoroutine = Start(HighlightRevealAsync(linkIsEnabled, reverse: IsPlayerIn(zoneB)));
            else ShowHighlight(linkIsEnabled);
        }
        Open(linkIsEnabled);
    }

    private void FocusEnded(TeleportZone zone, bool linkIsEnabled)
    {
        // Stopped before hiding, or the next step of the reveal would light the highlight again.
        Stop(highlightRevealCoroutine);
        HideHighlight();
        if (!TeleportManager.Instance) return;

        // Who goes through it finds it open until they have arrived.
        if (TeleportManager.Instance.IsTeleporting) isWaitingForTeleportToFinish = true;
        else if (linkIsEnabled && IsBetweenTheZones(TeleportManager.Instance.CurrentZone, zone)) Close(TeleportManager.Instance.CurrentZone, isSilent: false);
    }

    private void FinishedTeleport(TeleportZone to, TeleportZone from)
    {
        // OnTeleport tells of teleports between other zones too; only one during which a focus
        // here ended matters.
        if (!isWaitingForTeleportToFinish) return;

        isWaitingForTeleportToFinish = false;
        // The flag alone doesn't prove that the player came through here: a teleport from a third
        // zone C to A sets it too, but C and A aren't this pair. Arriving in A takes the behaviour
        // for B to A, arriving in B the other.
        if (IsBetweenTheZones(from, to)) CloseBehind(from, to == zoneA ? animBehaviourBToA : animBehaviourAToB);
    }

    // ---- highlight ----
    private protected override void ShowHighlight(bool linkIsEnabled)
    {
        base.ShowHighlight(linkIsEnabled);
        // The two headsets form one pattern, so on either of them both materials must be set;
        // otherwise the one that the base chose stays. The base has to run first, as it creates
        // the highlight.
        if (FenPlatformManager.CurrentHardware is HardwareType.Pico4 or HardwareType.PicoNeo3 && validMaterialCustom != null && invalidMaterialCustom != null)
            highlight.SetMaterial(linkIsEnabled ? validMaterialCustom : invalidMaterialCustom);
        OnHighlightBegan?.Invoke(this);
    }

    private protected override void HideHighlight()
    {
        // FocusEnded calls this whether or not anything is lit; the guard keeps OnHighlightEnded
        // from being raised without a highlight.
        if (!IsBeingHighlighted) return;

        base.HideHighlight();
        OnHighlightEnded?.Invoke(this);
    }

    /// <summary>
    /// With four parts, a player in A sees part 1, then 1 and 2, and so on; in reverse it is part
    /// 4, then 3 and 4. At 0.1 seconds per step all are lit about 0.3 seconds after the first. An
    /// empty set shows nothing.
    /// </summary>
    private IEnumerator HighlightRevealAsync(bool linkIsEnabled, bool reverse)
    {
        for (int shown = 1; shown <= originalHighlightModelFilters.Length; shown++)
        {
            // ShowHighlight overwrites the reference to the current highlight, so the old one must
            // be hidden first or nothing could hide it later.
            HideHighlight();
            Highlight(reverse ? originalHighlightModelFilters[^shown..] : originalHighlightModelFilters[..shown]);
            ShowHighlight(linkIsEnabled);
            yield return Wait.Seconds(highlightDelayPerStep);
        }
    }

    private void Highlight(MeshRenderer[] parts)
    {
        HighlightModel.SetMeshFilters(parts);
        HighlightModel.Refresh();
    }
}

/// <summary>Says which zones a connection joins that is made from a template.</summary>
public class TeleportEnvironmentConnectionPrefabIniter : ComponentTemplateIniter<TeleportEnvironmentConnection>
{
    [Authored] private TeleportZoneData zoneA, zoneB;

    /// <summary>
    /// The copy may already have set itself up with the zones of its template; this call detaches
    /// it from those and starts over.
    /// </summary>
    protected override void Init(TeleportEnvironmentConnection copy) => copy.ManuallySetZonesAndInit(zoneA, zoneB);
}
