/*
 * Turns the positions of a knob and a switch into the state of the tub: water temperature,
 * freezing, steam, frost and ice for the one, current and bubbles for the other. OnEnabled
 * subscribes to the controls and starts Begin, which waits for the knob and then applies
 * everything once without transitions. From then on the events of the controls call the same
 * methods, ReflectTemperatureKnobSetting and SetJetsOn. The panel can't be used until its ice has
 * melted, which is remembered as a completed goal.
 */
using System.Collections;
using QuillfenVR;

public enum HotTubTemperatureSetting { Cold, Hot }

/// <summary>Warm water to lie in, or cold water in which things freeze, with jets. Its panel is frozen over until somebody thaws it.</summary>
/// <remarks>Here: panel, temperature and jets. Beside it: Floating (what swims in it).</remarks>
public partial class HotTubController : PropertyItem
{
    /// <summary>
    /// Each other position of the knob means cold.
    /// </summary>
    private const int HotSnapIndex = 1;
    /// <summary>
    /// Melted sheets shrink to a hundredth of their depth, not to zero, before they are hidden.
    /// </summary>
    private const float SecondsToThaw = 1f, Flat = 0.01f, FirstPush = 0.1f;

    /// <summary>Degrees Celsius.</summary>
    [Authored] private float hotTemperature = 30f, coldTemperature = -10f;
    [Authored] private TemperatureModifierArea temperatureModifierArea;
    [Authored] private FreezeItemsIfBelowTemperature itemFreezer;
    [Authored] private ParticleSystem[] steamPfx = [];
    [Authored] private ParticleSystem frostPfx, frostPfx_LowPerf;

    /// <summary>Sheets of ice, which grow from the rim along z.</summary>
    [Authored] private Transform[] fringeIceSheetPivots = [];

    // What makes the water go round.
    [Authored] private HotTubJetController[] jets = [];
    [Authored] private ParticleSystem swirlBubblesPfx, swirlBubblesPfx_LowPerf;
    [Authored] private ParticleFlowSurfaceAlignment swirlBubblesFlowAlign;
    [Authored] private FlowSurface flowSurface;

    // The panel.
    [Authored] private LimitedIndirectGrabbableController temperatureKnob;
    [Authored] private GrabbableSlider jetsSwitch;
    [Authored] private MeltByHotLiquid controlPanelIceMelt;
    [Authored] private GoalData controlPanelIceMeltGoal;
    [Authored] private BodyPartItemCollectionZone handDetectZone;
    [Authored] private MeshRenderer hotTemperatureLight, coldTemperatureLight;
    [Authored] private Material hotTemperatureOnMaterial, coldTemperatureOnMaterial, temperatureOffMaterial;

    private float origFlowSurfaceForceMult;
    /// <summary>
    /// The position that was last applied. At -1 none has been yet, so the first real one differs
    /// from it.
    /// </summary>
    private int previousSnapIndex = -1;

    /// <summary>
    /// Cold, the first value of the enum, until Begin has read the knob.
    /// </summary>
    public HotTubTemperatureSetting TemperatureSetting { get; private set; }
    public bool AreJetsOn { get; private set; }

    /// <summary>For conditions on items.</summary>
    public static bool IsComfortable(WorldItem item) => item.GetPropertyItem<HotTubController>() is { TemperatureSetting: HotTubTemperatureSetting.Hot };

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        // Read once, before SetJetsOn can set the multiplier to 0, or the strength to go back to
        // would be lost.
        origFlowSurfaceForceMult = flowSurface.ForceMultiplier;
        foreach (var jet in jets) swirlBubblesFlowAlign.AddParticleSystem(jet.BubblesPfx);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        temperatureKnob.OnAxisValueChanged += TemperatureKnob_OnAxisValueChanged;
        jetsSwitch.OnSliderActivated += JetsSwitch_OnSliderActivated;
        jetsSwitch.OnSliderDeactivated += JetsSwitch_OnSliderDeactivated;
        handDetectZone.OnHandEntered += OnHandDetected;
        if (controlPanelIceMelt) controlPanelIceMelt.OnMeltComplete += ControlPanelIceMelt_OnMeltComplete;
        EnableFloating();
        // Runs at each enabling, so a tub that was off for a while is matched to its controls
        // again.
        Start(Begin());
    }

    protected override void OnDisabled()
    {
        temperatureKnob.OnAxisValueChanged -= TemperatureKnob_OnAxisValueChanged;
        jetsSwitch.OnSliderActivated -= JetsSwitch_OnSliderActivated;
        jetsSwitch.OnSliderDeactivated -= JetsSwitch_OnSliderDeactivated;
        handDetectZone.OnHandEntered -= OnHandDetected;
        if (controlPanelIceMelt) controlPanelIceMelt.OnMeltComplete -= ControlPanelIceMelt_OnMeltComplete;
        // Brings back the items that were put away, before the base class goes on with the
        // disabling.
        DisableFloating();
        base.OnDisabled();
    }

    /// <summary>Knob and switch stand as they were left only after they have woken.</summary>
    private IEnumerator Begin()
    {
        // Waits one frame at least, and then for as long as the knob has no snap position.
        do yield return null;
        while (temperatureKnob.CurrentSnapIndex < 0);
        bool hasThawed = GoalManager.Instance.IsGoalCompleted(controlPanelIceMeltGoal);
        SetControlPanelInteractableState(hasThawed);
        // The goal may be completed while the ice of this newly loaded panel is still whole.
        if (hasThawed && controlPanelIceMelt) controlPanelIceMelt.FinishMeltIfNeeded();
        SetJetsOn(jetsSwitch.IsActivated);
        // Immediate, as the guest should find the ice grown or gone, and not watch it change on
        // arrival.
        ReflectTemperatureKnobSetting(immediate: true);
        // Has to be last: it may turn off jets that the switch has just turned on, if the guest is
        // in a zone where they must rest.
        UpdateStateFromCurrentTeleportZone();
    }

    // ---- the panel ----
    private void ControlPanelIceMelt_OnMeltComplete()
    {
        // Begin looks at this goal at the next enabling, and so the panel stays thawed.
        GoalManager.Instance.CompleteGoal(controlPanelIceMeltGoal);
        SetControlPanelInteractableState(true);
    }

    public void SetControlPanelInteractableState(bool isUsable) => temperatureKnob.Grabbable.Enabled = jetsSwitch.Grabbable.Enabled = isUsable;

    private void OnHandDetected(BodyPartItem hand)
    {
        // A hand at the panel is reported just while the ice still blocks it.
        if (!temperatureKnob.Grabbable.Enabled) WorldItem.Report(WorldEvents.USED);
    }

    private void TemperatureKnob_OnAxisValueChanged(LimitedIndirectGrabbableController knob)
    {
        // The axis value changes all through a turn. Without this test the effects and the ice
        // would start anew at each small movement.
        if (knob.CurrentSnapIndex != previousSnapIndex) ReflectTemperatureKnobSetting(immediate: false);
    }

    public void ReflectTemperatureKnobSetting(bool immediate)
    {
        // Noted first, so that further events at the same position are passed over.
        previousSnapIndex = temperatureKnob.CurrentSnapIndex;
        bool isHot = previousSnapIndex == HotSnapIndex;
        hotTemperatureLight.SharedMaterial = isHot ? hotTemperatureOnMaterial : temperatureOffMaterial;
        coldTemperatureLight.SharedMaterial = isHot ? temperatureOffMaterial : coldTemperatureOnMaterial;
        SetTemperatureMode(isHot ? HotTubTemperatureSetting.Hot : HotTubTemperatureSetting.Cold, immediate);
    }

    // ---- hot and cold ----
    public void SetTemperatureMode(HotTubTemperatureSetting mode, bool immediate)
    {
        TemperatureSetting = mode;
        bool isHot = mode == HotTubTemperatureSetting.Hot;
        temperatureModifierArea.SetTemperatureCelsius(isHot ? hotTemperature : coldTemperature);
        // The freezer works in cold water alone. Turning it on is enough when somebody turns the
        // knob, but at the start the things already in the tub are frozen at once.
        itemFreezer.Enabled = !isHot;
        if (!isHot && immediate) itemFreezer.FreezeAllContainedItems();
        foreach (var steam in steamPfx) Switch(steam, isHot);
        // One of the two frost effects is used, according to the performance level, and the other
        // is left untouched.
        Switch(FenPlatformManager.IsPerformanceLevelBelowStandard ? frostPfx_LowPerf : frostPfx, !isHot);
        foreach (var sheet in fringeIceSheetPivots) GrowIce(sheet, !isHot, immediate);
        StateChanged();
    }

    private static void Switch(ParticleSystem effect, bool isOn)
    {
        if (isOn) effect.Play();
        else effect.Stop();
    }

    private static void GrowIce(Transform sheet, bool grows, bool immediate)
    {
        // If the knob is turned back within the second that a change takes, the earlier tween
        // would pull the sheet the other way.
        sheet.StopTweens();
        var size = new Vector3(1f, 1f, grows ? 1f : Flat);
        // A sheet that melts slowly has to stay visible until its tween is done, and is hidden in
        // OnComplete. One that is to be gone immediately is hidden here.
        sheet.SceneObject.SetActive(!immediate || grows);
        if (immediate) sheet.LocalScale = size;
        else sheet.ScaleTo(size, SecondsToThaw).Ease(Easing.QuadInOut).OnComplete(_ => sheet.SceneObject.SetActive(grows));
    }

    // ---- jets ----
    private void JetsSwitch_OnSliderActivated(GrabbableSlider slider) => SetJetsOn(true);
    private void JetsSwitch_OnSliderDeactivated(GrabbableSlider slider) => SetJetsOn(false);

    public void SetJetsOn(bool on)
    {
        AreJetsOn = on;
        // Off means a multiplier of 0, and on brings back the one read in FlexibleAwake.
        flowSurface.SetForceMultiplier(on ? origFlowSurfaceForceMult : 0f);
        Switch(FenPlatformManager.IsPerformanceLevelBelowStandard ? swirlBubblesPfx_LowPerf : swirlBubblesPfx, on);
        swirlBubblesFlowAlign.Enabled = on;
        // An impulse isn't spread over a step, so the force of 0.1 is multiplied by the length of
        // one to act as if for a single step. Items that are destroyed or have no body are passed
        // over.
        if (on)
            foreach (var item in itemZone.CollectionList)
                if (item && item.Rigidbody is { } body) body.AddForce(Vector3.Right * (FirstPush * Time.UsualStep), ForceKind.Impulse); // whatever floats there at rest
        foreach (var jet in jets) jet.SetOn(on);
        // Comes last, when the flow, the bubbles and the jets already agree with AreJetsOn.
        StateChanged();
    }
}
