/*
 * Runs one show at a time, from the pull of a podium's lever to the podium's return.
 * StartPerformance sets ActivePerformance and starts a routine that prepares the stage, opens the
 * curtain, waits for the act to finish or be cancelled, and clears up; End then sets
 * ActivePerformance back to null. While it is set, further starts are ignored and the curtain
 * belongs to the show. The quit rope and teleports do not stop the routine, they only raise
 * performanceCanceled, which it polls. Between shows SetGuestOnStage keeps the curtain right for
 * wherever the guest is.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Teleportation;

/// <summary>Conducts the shows of a theater: props, curtain, public, teleprompter, and the act itself. Guests perform, or watch a host who does.</summary>
public partial class TheaterController : BrainControlledModule
{
    /// <summary>The podium on the stage, which stands there between the shows.</summary>
    private const int PODIUM_PAYLOAD_INDEX = 0;

    // Set in the scene. Acts come in the order of the podiums' dials.
    [Authored] private TheaterPerformanceController[] performances = [];
    [Authored] private TheaterAudienceController audience;
    [Authored] private TheaterCurtainsController curtains;
    [Authored] private TheaterTeleprompterController teleprompter;
    [Authored] private TheaterMicrophoneOutputController microphoneOutput;
    [Authored] private PullRopeController quitRope;
    [Authored] private TheaterPodiumController offStagePodium;
    [Authored] private BaseTemplateSpawner trapdoorSpawner, leftToolsTrackSpawner, rightToolsTrackSpawner;
    [Authored] private TeleportZoneData onStageZoneData, offStageZoneData;

    /// <summary>The host who performs, and the kind under which the world hears of it.</summary>
    [Authored] private UniqueObjectData botPerformerData;
    [Authored] private WorldItemData botPerformanceData;

    private TheaterTrackController trapdoor, leftToolsTrack, rightToolsTrack;
    private TheaterPodiumController onStagePodium;
    /// <summary>
    /// Read only while an act is running and cleared just before that, so a value left over from
    /// between shows does no harm.
    /// </summary>
    private bool performanceCanceled;

    /// <summary>
    /// Stays set through applause and the closing of the curtain, until End, and not just while the
    /// act is in progress.
    /// </summary>
    public TheaterPerformanceController ActivePerformance { get; private set; }
    public TheaterAudienceController Audience => audience;
    public TheaterTeleprompterController Teleprompter => teleprompter;
    public TheaterMicrophoneController Microphone { get; private set; }
    public TheaterTrackController LeftToolsTrack => leftToolsTrack;
    public TheaterTrackController RightToolsTrack => rightToolsTrack;

    protected override void OnCreated()
    {
        base.OnCreated();
        foreach (var act in performances)
        {
            // Each act learns its theater here and then sleeps until its show wakes it.
            act._SetTheater(this);
            act.SceneObject.SetActive(false);
        }
        audience._SetTheater(this);
        teleprompter._SetTheater(this);
        (trapdoor, leftToolsTrack, rightToolsTrack) = (SetUp(trapdoorSpawner), SetUp(leftToolsTrackSpawner), SetUp(rightToolsTrackSpawner));
        onStagePodium = leftToolsTrack.GetPayload(PODIUM_PAYLOAD_INDEX).Get<TheaterPodiumController>();
    }

    private TheaterTrackController SetUp(BaseTemplateSpawner spawner)
    {
        // Takes what the spawner has already made, so that there is no second track in the same
        // place.
        var track = (spawner.LastSpawnedObject ?? spawner.SpawnObject()).Get<TheaterTrackController>();
        track._SetTheater(this);
        return track;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        TeleportManager.Instance.OnWillTeleport += PlayerWillTeleport;
        onStagePodium.OnStartLeverPulled += StartLeverPulled;
        offStagePodium.OnStartLeverPulled += StartLeverPulled;
        quitRope.OnPulled += QuitRopePulled;
        if (TeleportManager.Instance.CurrentZoneData == onStageZoneData) SetGuestOnStage(true); // who comes from afar is there before the place wakes
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        // The manager may be gone before the theater when everything is shut down.
        TeleportManager.Instance?.OnWillTeleport -= PlayerWillTeleport;
        onStagePodium.OnStartLeverPulled -= StartLeverPulled;
        offStagePodium.OnStartLeverPulled -= StartLeverPulled;
        quitRope.OnPulled -= QuitRopePulled;
    }

    public void SetMicrophone(TheaterMicrophoneController microphone)
    {
        Microphone = microphone;
        // A refilled stand comes through here with its new microphone, and the loudspeakers let go
        // of the old one as they connect.
        microphoneOutput.ConnectMicrophone(microphone);
    }

    public void DoAudienceReaction(BrainEffectInstance effect, TheaterAudienceReactionType reaction)
    {
        audience.React(reaction);
        Complete(effect);
    }

    // ---- a show ----

    private void StartLeverPulled(TheaterPodiumController podium) =>
        StartPerformance(podium.SelectedPerformanceIndex, podium == onStagePodium ? TheaterPerformerType.Human : TheaterPerformerType.Bot);

    /// <summary>Ignored while one is on.</summary>
    public void StartPerformance(int performanceIndex, TheaterPerformerType performerType)
    {
        if (ActivePerformance != null) return;

        ActivePerformance = performances[performanceIndex];
        Start(DoPerformanceOrCutShort(ActivePerformance, performerType));
    }

    /// <summary>
    /// Cleans up when a show is broken off midway. A show that runs to its end has called End
    /// itself, so finally then finds ActivePerformance null and does nothing. Otherwise the stage
    /// is cleared, the public dismissed and the curtain left open, as it is when nobody stands
    /// behind it.
    /// </summary>
    private IEnumerator DoPerformanceOrCutShort(TheaterPerformanceController act, TheaterPerformerType performerType)
    {
        try
        {
            yield return DoPerformanceAsync(act, performerType);
        }
        finally
        {
            if (ActivePerformance != null) // everybody has gone
            {
                ClearStage(act);
                audience.Dismiss();
                curtains.SetOpenness(1f, 1f);
                if (performerType == TheaterPerformerType.Bot && WorldEventsManager.Instance) Report(WorldEvents.INTERRUPTED); // the host's brain goes on
                End();
            }
        }
    }

    private IEnumerator DoPerformanceAsync(TheaterPerformanceController act, TheaterPerformerType performerType)
    {
        bool isBot = performerType == TheaterPerformerType.Bot;
        // Nobody may come onto the stage while it is being prepared. With a human performer it
        // stays closed until End.
        SetLink(false);
        if (isBot) act.SetBotPerformer(UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botPerformerData));
        else act.SetHumanPerformer();
        audience.Summon();
        ShowPayloads(act.TrapdoorPayloadIndex, act.LeftToolsTrackPayloadIndex, act.RightToolsTrackPayloadIndex);
        yield return Wait.Seconds(3f);

        // From closed, at 0.5 a second, the upper part needs 2 seconds. The act begins 3 seconds
        // after this, so the curtain is up by then.
        curtains.SetOpenness(1f, 0.5f);
        if (isBot) Report(WorldEvents.OPENED);
        else quitRope.Deploy();
        yield return Wait.Seconds(1f);

        if (act.RequiresTeleprompter) teleprompter.Deploy();
        yield return Wait.Seconds(2f);

        if (isBot) SetLink(true); // who walks onto the stage interrupts the act
        act.SceneObject.SetActive(true);
        act.StartPerformance();
        performanceCanceled = false; // whoever gave up before it began changes nothing
        while (act.IsInProgress && !performanceCanceled) yield return null;

        // Copied because a teleport can still raise the flag during the applause, while speed and
        // report below must go by how the act itself ended.
        bool wasCanceled = performanceCanceled;
        ClearStage(act);
        if (!wasCanceled)
        {
            audience.React(TheaterAudienceReactionType.Applause);
            yield return Wait.Seconds(4f);
        }
        curtains.SetOpenness(0f, wasCanceled ? 1f : 0.5f);
        if (isBot) Report(wasCanceled ? WorldEvents.INTERRUPTED : WorldEvents.CLOSED);
        audience.Dismiss();
        // A guest on the stage is already behind a closed curtain, as they should be. For anybody
        // else the curtain gets 3 seconds to come down, then opens again on the podium.
        if (TeleportManager.Instance.CurrentZoneData != onStageZoneData)
        {
            yield return Wait.Seconds(3f);
            SetGuestOnStage(TeleportManager.Instance.CurrentZoneData == onStageZoneData); // by now who stepped into the show is there
        }
        End();
    }

    private void ClearStage(TheaterPerformanceController act)
    {
        act.StopPerformance();
        act.SceneObject.SetActive(false);
        quitRope.Retract();
        teleprompter.Recall();
        // Only the podium comes back; -1 is no payload's index.
        ShowPayloads(-1, PODIUM_PAYLOAD_INDEX, -1);
    }

    private void End()
    {
        // Also undoes the closing by a guest who walked into the host's act.
        SetLink(true);
        ActivePerformance = null;
    }

    private void ShowPayloads(int below, int left, int right)
    {
        leftToolsTrack.ShowPayload(left, immediate: false);
        rightToolsTrack.ShowPayload(right, immediate: false);
        trapdoor.ShowPayload(below, immediate: false);
    }

    private void Report(string verb) => WorldEventsManager.Instance.EventOccurredSingleItem(botPerformanceData, verb);
    /// <summary>
    /// End can get here while the place is being taken down, when there may be no manager left.
    /// </summary>
    private void SetLink(bool isOpen) => TeleportManager.Instance?.SetEnabledStateOfAllLinksGoingToZone(onStageZoneData, isOpen);
    private void QuitRopePulled(PullRopeController rope) => performanceCanceled = true;

    // ---- who comes and goes ----

    private void PlayerWillTeleport(TeleportZone to, TeleportZone from)
    {
        // Without both zones there is no telling who came or left.
        if (to == null || from == null) return;

        bool isOn = ActivePerformance != null;
        if (to.TeleportZoneData == onStageZoneData)
        {
            if (isOn && ActivePerformance.PerformerType == TheaterPerformerType.Human)
                Log.Error("Player teleported onto stage during human performance. This should not happen.", this);
            else if (isOn)
            {
                // The guest is on the way already; the link closes behind them while the show
                // winds up, and End opens it again.
                SetLink(false);
                performanceCanceled = true;
            }
            else SetGuestOnStage(true);
        }
        else if (from.TeleportZoneData == onStageZoneData)
        {
            if (isOn && to.SceneObject.Scene != SceneObject.Scene) performanceCanceled = true; // gone for good
            else if (isOn) Log.Error("Player teleported away from stage during performance. This should not happen.", this);
            else SetGuestOnStage(false);
        }
        else if (from.TeleportZoneData == offStageZoneData)
        {
            // Leaving the seats for anywhere but the stage gives up the show being watched. A step
            // from the seats onto the stage was dealt with in the first branch.
            performanceCanceled = true;
            SetLink(true);
        }
    }

    /// <summary>Between shows the curtain is down before whoever stands there. Aiming at the seats gives a glimpse of them.</summary>
    private void SetGuestOnStage(bool isThere)
    {
        // Moved first, so that a place without seats loses only the glimpse.
        curtains.SetOpenness(isThere ? 0f : 1f, 1f);
        if (TeleportManager.Instance.GetZoneByData(offStageZoneData) is not { } seats || seats == null) return;

        // Removed even when they are about to be added, so that two calls in a row do not attach
        // them twice.
        seats.OnFocusStarted -= SeatsAimedAt;
        seats.OnFocusStopped -= SeatsNotAimedAt;
        if (!isThere) return;

        seats.OnFocusStarted += SeatsAimedAt;
        seats.OnFocusStopped += SeatsNotAimedAt;
    }

    private void SeatsAimedAt(TeleportZone zone, bool isLinked) => OpenAGap(0.15f);
    private void SeatsNotAimedAt(TeleportZone zone, bool isLinked) => OpenAGap(0f);

    private void OpenAGap(float openness)
    {
        // A show moves the curtain itself. During a teleport the aim may end as well, and that
        // must not close what SetGuestOnStage has just opened.
        if (ActivePerformance == null && !TeleportManager.Instance.IsTeleporting) curtains.SetOpenness(openness, 1f);
    }
}
