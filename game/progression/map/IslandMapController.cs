/*
 * Keeps a pin on the map area where the player is, and starts a journey when the pin is put on
 * another area. Zone and scene events lead to RefreshPins, which moves the pin and sets
 * currentPoint. A pin put on by the player leads through PinPutOn to the routine Travel, which
 * draws the arrow, fades the screen and asks for the scene change. fastTravelRoutine and
 * isPlacingPins keep these two paths apart, since both attach and detach pins. The second class
 * colours the pin by whether the map would take it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;
using QuillfenVR.Teleportation;

/// <summary>A map of the resort. Its pin stands where the player is; put elsewhere, it takes them there.</summary>
public class IslandMapController : Component
{
    /// <summary>An area on the map.</summary>
    public class FastTravelPoint
    {
        [Authored] private AttachPoint attachPoint;
        [Authored] private Text label;
        /// <summary>
        /// A trip goes to sceneName; the secondary name only counts in IsAt, so the pin also stands
        /// here while the player is in that scene.
        /// </summary>
        [Authored] private string sceneName = "", optionalSecondarySceneName = "";
        [Authored] private TeleportZoneData sceneDestinationZone;

        /// <summary>The area is on the map from then on; without one, always.</summary>
        [Authored] private GoalData unlockGoalData;

        public AttachPoint AttachPoint => attachPoint;
        public Text Label => label;
        public string SceneName => sceneName;
        public TeleportZoneData SceneDestinationZone => sceneDestinationZone;
        public GoalData UnlockGoalData => unlockGoalData;

        /// <summary>Some areas have two scenes.</summary>
        public bool IsAt(string scene) => scene == sceneName || scene == optionalSecondarySceneName;
    }

    /// <summary>
    /// From putting the pin on to the scene change it takes 0.15 + 1 + 0.25 = 1.4 seconds, and
    /// until then the trip can be called off.
    /// </summary>
    private const float SecondsBeforeArrow = 0.15f, ArrowSeconds = 1f, FadeSeconds = 0.25f, ArrowOverMap = 0.015f;

    private static readonly Color Highlighted = new(1f, 0.92156863f, 0.015686275f), Plain = Color.Black;

    // Set in the template.
    [Authored] private FastTravelPoint[] fastTravelPoints = [];

    /// <summary>Two points in the map's own space.</summary>
    [Authored] private Line arrowRenderer;
    [Authored] private AudioSourceHelper mapAudioSourceHelper;
    [Authored] private SoundClip arrowMotionClip, arrowArrivalClip;

    private readonly Vector3[] arrow = new Vector3[2];
    private FastTravelPoint currentPoint;
    /// <summary>
    /// Not null from the start of a trip until just before the scene change. While it is set,
    /// RefreshPins leaves the pins alone and no second trip starts.
    /// </summary>
    private Routine fastTravelRoutine;
    /// <summary>
    /// True while RefreshPins moves pins itself, so that the attach and detach handlers don't take
    /// that for the player's doing.
    /// </summary>
    private bool isPlacingPins;

    // ---- life ----

    protected override void OnCreated() => arrowRenderer.Enabled = false;

    protected override void OnEnabled()
    {
        foreach (var point in fastTravelPoints)
        {
            point.AttachPoint.OnHighlightedAsParent += Highlight;
            point.AttachPoint.OnUnhighlightedAsParent += Unhighlight;
            point.AttachPoint.OnChildAttached += PinPutOn;
            point.AttachPoint.OnChildDetached += PinTakenOff;
        }
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
        TeleportManager.Instance.OnTeleport += PlayerTeleported;
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += PlayerLeft;
        MultiSceneController.Instance.OnSceneGroupTransitionEnded += PlayerArrived;
        RefreshUnlocks();
        RefreshPins();
    }

    protected override void OnDisabled()
    {
        foreach (var point in fastTravelPoints)
        {
            point.AttachPoint.OnHighlightedAsParent -= Highlight;
            point.AttachPoint.OnUnhighlightedAsParent -= Unhighlight;
            point.AttachPoint.OnChildAttached -= PinPutOn;
            point.AttachPoint.OnChildDetached -= PinTakenOff;
        }
        GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;
        TeleportManager.Instance?.OnTeleport -= PlayerTeleported;
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= PlayerLeft;
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= PlayerArrived;
        // Left set, it would make the RefreshPins of the next OnEnabled return at once.
        fastTravelRoutine = null;
        arrowRenderer.Enabled = false;
    }

    // ---- what stands on the map ----

    private void RefreshUnlocks()
    {
        if (ProgressionManager.IsFreeplay) return;

        foreach (var point in fastTravelPoints)
            point.AttachPoint.SceneObject.SetActive(point.UnlockGoalData == null || GoalManager.Instance.IsGoalCompleted(point.UnlockGoalData));
    }

    private void GoalCompleted(GoalData goal)
    {
        foreach (var point in fastTravelPoints)
            if (point.UnlockGoalData == goal) point.AttachPoint.SceneObject.SetActive(true);
    }

    /// <summary>Who goes elsewhere while the arrow grows has changed their mind.</summary>
    private void PlayerTeleported(TeleportZone to, TeleportZone from)
    {
        // The trip has to end first, because RefreshPins does nothing while fastTravelRoutine is
        // set.
        StopTravel();
        RefreshPins();
    }

    private void PlayerLeft(SceneGroupDefinition from, SceneGroupDefinition to) => StopTravel();
    private void PlayerArrived(SceneGroupDefinition from, SceneGroupDefinition to) => RefreshPins();

    /// <summary>One pin, and it stands where the player is.</summary>
    private void RefreshPins()
    {
        // During a trip the pin stands on the destination, where the player isn't yet, and it
        // would be removed below.
        if (TeleportManager.Instance.CurrentZone.Alive is not { } zone || fastTravelRoutine is not null) return;

        isPlacingPins = true;
        string here = zone.GetSceneController().SceneName;
        foreach (var point in fastTravelPoints)
        {
            // An area for another scene loses its pin, one for this scene gets a pin if it has
            // none. With no area for the scene, the pins all go and currentPoint keeps its old
            // value.
            if (!point.IsAt(here)) RemovePin(point.AttachPoint);
            else
            {
                currentPoint = point;
                if (!point.AttachPoint.HasChildren) point.AttachPoint.ForceRefill(immediate: true, playAudio: true);
            }
        }
        isPlacingPins = false;
    }

    /// <summary>A saved game knows where the pin stood, which may be where the player was about to go.</summary>
    private IEnumerator RefreshOnceRestored()
    {
        // Waits one step, so that the attach event which started this routine is over before pins
        // are moved.
        yield return null;
        RefreshPins();
    }

    private static void RemovePin(AttachPoint point)
    {
        if (point.FirstAttachedItem is not { } pin) return;

        point.ForceDetachChildren(playEffects: false);
        Destroy(pin.SceneObject);
    }

    private void Highlight(AttachPoint point) => FindPoint(point).Label.Color = Highlighted;
    private void Unhighlight(AttachPoint point) => FindPoint(point).Label.Color = Plain;
    /// <summary>
    /// Null for a point that isn't in the list; the callers don't check, as they are subscribed
    /// only to points from it.
    /// </summary>
    private FastTravelPoint FindPoint(AttachPoint point) => Array.Find(fastTravelPoints, p => p.AttachPoint == point);

    // ---- the way ----

    private void PinPutOn(AttachPoint point, Attachment attachment)
    {
        // Comes before the other checks: a pin put back by loading must not start a trip, only
        // have its place corrected.
        if (point.AttachItem.IsBeingRestored)
        {
            Start(RefreshOnceRestored());
            return;
        }
        if (isPlacingPins || fastTravelRoutine is not null || MultiSceneController.Instance.IsChangingSceneOrLoadingGroup) return;

        var destination = FindPoint(point);
        if (destination != currentPoint) fastTravelRoutine = Start(Travel(destination));
    }

    /// <summary>Who takes the pin off again in time stays.</summary>
    private void PinTakenOff(AttachPoint point, Attachment attachment)
    {
        // Detaching counts as a change of mind only if RefreshPins didn't do it and no scene is
        // being changed.
        if (!isPlacingPins && !MultiSceneController.Instance.IsChangingScene) StopTravel();
    }

    private void StopTravel()
    {
        arrowRenderer.Enabled = false;
        Stop(fastTravelRoutine);
        fastTravelRoutine = null;
    }

    private IEnumerator Travel(FastTravelPoint destination)
    {
        yield return Wait.Seconds(SecondsBeforeArrow);

        arrowRenderer.Enabled = true;
        mapAudioSourceHelper.Play(arrowMotionClip);
        yield return Wait.Over(ArrowSeconds, done => DrawArrow(destination, done));
        mapAudioSourceHelper.Play(arrowArrivalClip);
        var fader = Rig.ScreenFader;
        var cover = fader.FadeOut(FadeSeconds, isSceneLoad: false, FadeContext.Script);
        try
        {
            yield return Wait.Seconds(FadeSeconds);

            arrowRenderer.Enabled = false;
            var group = MultiSceneController.Instance.GetGroupBySceneName(destination.SceneName);
            // Cleared before the transition is asked for: PlayerLeft then finds no routine to
            // stop, and PlayerArrived can move the pin.
            fastTravelRoutine = null; // this map may sleep when the player is there
            currentPoint = destination;
            MultiSceneController.Instance.DoSceneGroupTransition(group.Name, fadeOutDuration: 1f, fadeInDuration: 0.5f, destination.SceneDestinationZone);
        }
        finally
        {
            if (fader) fader.Uncover(cover, FadeSeconds); // the pin may be taken off at the last moment
        }
    }

    private void DrawArrow(FastTravelPoint destination, float done)
    {
        // The arrow's tail stays on currentPoint and its tip moves: with done at 0.5 it is halfway
        // to the destination.
        var (from, to) = (OnMap(currentPoint), OnMap(destination));
        (arrow[0], arrow[1]) = (from, Vector3.Lerp(from, to, done));
        arrowRenderer.Points = arrow;
    }

    /// <summary>
    /// The lift of 0.015 is added after the change to the line's own space, so it follows the map
    /// when that is tilted.
    /// </summary>
    private Vector3 OnMap(FastTravelPoint point) => arrowRenderer.Transform.ToLocalPoint(point.AttachPoint.Transform.Position) + (Vector3.Up * ArrowOverMap);
}

/// <summary>The pin: it lights up over a place where it would stick.</summary>
public class IslandMapPinController : Component
{
    [Authored] private AttachItem attachItem;
    [Authored] private AttachRelationData mapRelation;
    [Authored] private MeshRenderer rendererToSwap;
    [Authored] private Material materialToSwapInRange;

    private Material originalMaterial;

    /// <summary>
    /// Remembered before the first swap, as the look to return to; a renderer without a material
    /// gets the plain one.
    /// </summary>
    protected override void OnCreated() => originalMaterial = rendererToSwap.SharedMaterial != null ? rendererToSwap.SharedMaterial : Material.Plain;

    protected override void OnEnabled()
    {
        attachItem.OnBestParentCandidateChanged += ShowWhetherItWouldStick;
        attachItem.OnAttachedToParent += LookAsUsual;
    }

    protected override void OnDisabled()
    {
        attachItem.OnBestParentCandidateChanged -= ShowWhetherItWouldStick;
        attachItem.OnAttachedToParent -= LookAsUsual;
    }

    /// <summary>
    /// With no candidate, or one of another relation, the pin goes back to its own material, so
    /// leaving the map's range undoes the swap.
    /// </summary>
    private void ShowWhetherItWouldStick(AttachItem item, Attachment candidate) =>
        rendererToSwap.SharedMaterial = candidate?.RelationData == mapRelation ? materialToSwapInRange : originalMaterial;

    private void LookAsUsual(AttachItem item, Attachment attachment) => rendererToSwap.SharedMaterial = originalMaterial;
}
