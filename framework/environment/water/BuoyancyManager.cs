/*
 * Drives the fluid areas that hold something, applying buoyancy in each physics step and updating
 * them in each frame. RegisterFluidArea only makes an area known; Add starts driving it and
 * listening to its events, and Remove ends both. One quality setting is picked at creation, before
 * the effects are made. Effects start out blocked and open a short delay after the manager starts,
 * or after a scene group has changed or become ready; the beginning of a transition blocks them
 * again at once.
 */
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Drives all water that something floats in, and turns what happens there into splashes, ripples and bubbles.</summary>
public partial class BuoyancyManager : SingletonBehaviour<BuoyancyManager>
{
    /// <summary>Seconds after a change of scenes, while things find their place.</summary>
    private const float EFFECTS_SETTLING_DELAY_TIME = 2f;

    /// <summary>How far effects are seen and heard on devices of one level. Metres from the camera; see each for what 0 and less mean.</summary>
    public class BuoyancyQualitySettings
    {
        [Authored] private PerformanceLevel performanceLevel;
        [Authored] private float splashVisualsCutoffDistance = -1f;
        [Authored] private float splashSoundsCutoffDistance = 15f;
        [Authored] private float rippleVisualsCutoffDistance = -1f;
        [Authored] private float rippleSoundsCutoffDistance = 10f;
        [Authored] private float bubbleVisualsCutoffDistance = -1f;

        public PerformanceLevel PerformanceLevel => performanceLevel;

        // Below 0 there is no limit.
        public float SplashVisualsCutoffDistance => splashVisualsCutoffDistance;
        public float SplashSoundsCutoffDistance => splashSoundsCutoffDistance;
        public float RippleVisualsCutoffDistance => rippleVisualsCutoffDistance;

        /// <summary>Below 0 there are none.</summary>
        public float RippleSoundsCutoffDistance => rippleSoundsCutoffDistance;

        /// <summary>Farther away no bubbles are shown. At 0 and below there is no limit.</summary>
        public float BubbleVisualsCutoffDistance => bubbleVisualsCutoffDistance;
    }

    [Authored] private BuoyancyQualitySettings[] qualitySettings = [];

    /// <summary>
    /// Kept independently of each other: unregistering an area takes it off the first list only,
    /// and it is still driven until Remove takes it off the second.
    /// </summary>
    private readonly List<BuoyancyFluidArea> allFluidAreas = [], fluidAreasWithItemsInside = [];
    /// <summary>
    /// Made once in the constructor and passed each time, because naming the method in the call
    /// would create a new delegate for every delay.
    /// </summary>
    private readonly TimeManager.DelegateTimeComplete allowEffects;
    private BuoyancyQualitySettings qualitySetting;
    private bool areEffectsBlocked = true;
    private Transform cameraTransform;

    public BuoyancyManager() => allowEffects = AllowEffects;

    public IReadOnlyList<BuoyancyFluidArea> AllFluidAreas => allFluidAreas;

    protected override void OnCreated()
    {
        // The last one for this level, or else the first one.
        var level = FenPlatformManager.GetPerformanceLevel();
        // The first setting is taken because nothing is chosen yet, and any later match replaces
        // it. With settings for levels A, B, B, a device of level B ends with the third, and one
        // of level C keeps the first.
        foreach (var setting in qualitySettings)
            if (qualitySetting == null || setting.PerformanceLevel == level) qualitySetting = setting;
        if (qualitySetting == null)
        {
            Log.Error("BuoyancyManager could not find a quality setting to use!", this);
            // Keeps the setting from being null when the array is empty. The field defaults then
            // apply: splashes are heard up to 15 metres away, ripples up to 10.
            qualitySetting = new BuoyancyQualitySettings();
        }
        MakeEffects();
        base.OnCreated();
    }

    protected override void OnStarted() => AllowEffectsSoon();

    protected override void OnEnabled()
    {
        // Without a scene controller no transition can block the effects, and the delay begun in
        // OnStarted is what opens them.
        if (!MultiSceneController.Instance) return;

        MultiSceneController.Instance.OnSceneGroupTransitionBegan += Scenes_OnSceneGroupTransitionBegan;
        MultiSceneController.Instance.OnSceneGroupTransitionEnded += Scenes_OnSceneGroupTransitionEnded;
        MultiSceneController.Instance.OnSceneGroupReady += Scenes_OnSceneGroupReady;
    }

    protected override void OnDisabled()
    {
        // The controller may be gone before this object when everything shuts down, hence the null
        // checks.
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= Scenes_OnSceneGroupTransitionBegan;
        MultiSceneController.Instance?.OnSceneGroupTransitionEnded -= Scenes_OnSceneGroupTransitionEnded;
        MultiSceneController.Instance?.OnSceneGroupReady -= Scenes_OnSceneGroupReady;
    }

    // By number: an area can lose its last body on the way.
    protected override void OnPhysicsStep()
    {
        // Count is read again on each pass, so a Remove during the loop is allowed; foreach would
        // throw once the list had changed.
        for (int i = 0; i < fluidAreasWithItemsInside.Count; i++) fluidAreasWithItemsInside[i].ApplyBuoyancyForcesToAllBodiesWithin();
    }

    protected override void OnFrame()
    {
        for (int i = 0; i < fluidAreasWithItemsInside.Count; i++) fluidAreasWithItemsInside[i].ManualUpdate();
    }

    // ---- areas ----

    public void RegisterFluidArea(BuoyancyFluidArea area)
    {
        if (!allFluidAreas.Contains(area)) allFluidAreas.Add(area);
    }

    public void UnregisterFluidArea(BuoyancyFluidArea area) => allFluidAreas.Remove(area);

    /// <summary>The area has something to carry.</summary>
    public void Add(BuoyancyFluidArea area)
    {
        // A second Add must not subscribe again, or each event would be handled twice and a single
        // Remove would leave one handler behind.
        if (fluidAreasWithItemsInside.Contains(area)) return;

        fluidAreasWithItemsInside.Add(area);
        area.OnPointChangedUnderwaterState += PointChangedUnderwaterState;
        area.OnBodyMovedWhilePartiallyUnderwater += BodyMovedWhilePartiallyUnderwater;
        area.OnBodyMovedWhileCompletelyUnderwater += BodyMovedWhileCompletelyUnderwater;
        area.OnBodyEntered += BodyEnteredArea;
        area.OnBodyExited += BodyExitedArea;
    }

    public void Remove(BuoyancyFluidArea area)
    {
        // False means the area wasn't being driven, so there are no handlers to take off.
        if (!fluidAreasWithItemsInside.Remove(area)) return;

        area.OnPointChangedUnderwaterState -= PointChangedUnderwaterState;
        area.OnBodyMovedWhilePartiallyUnderwater -= BodyMovedWhilePartiallyUnderwater;
        area.OnBodyMovedWhileCompletelyUnderwater -= BodyMovedWhileCompletelyUnderwater;
        area.OnBodyEntered -= BodyEnteredArea;
        area.OnBodyExited -= BodyExitedArea;
    }

    /// <summary>Metres from the camera.</summary>
    public float GetDistanceToPlayer(Vector3 point)
    {
        // The camera is looked up on first need and then kept; while there is none, each call
        // tries again. Until one is found the distance is 0, as if the point were right at the
        // camera.
        if (cameraTransform == null && Camera.Main is { } camera) cameraTransform = camera.Transform;
        return cameraTransform == null ? 0f : Vector3.Distance(cameraTransform.Position, point);
    }

    // ---- peace while scenes change ----

    public void AllowEffects() => areEffectsBlocked = false;
    private void AllowEffectsSoon() => TimeManager.Invoke(allowEffects, EFFECTS_SETTLING_DELAY_TIME);
    private void Scenes_OnSceneGroupTransitionBegan(SceneGroupDefinition fromGroup, SceneGroupDefinition toGroup) => areEffectsBlocked = true;
    private void Scenes_OnSceneGroupTransitionEnded(SceneGroupDefinition fromGroup, SceneGroupDefinition toGroup) => AllowEffectsSoon();
    private void Scenes_OnSceneGroupReady(SceneGroupDefinition group) => AllowEffectsSoon();
}
