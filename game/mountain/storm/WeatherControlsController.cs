/*
 * Links a button and a hinge to the shared snowstorm controller, and ties both to progress in the
 * game. Input goes through ChangeWeather to the storm, and the storm's own event comes back to
 * update the on/off state and the label, so storms started or stopped elsewhere show here too.
 * Melting the ice frees the controls and completes one goal. Completing another goal, the
 * regulator's, lowers the strength of the running storm and of those started here later.
 */
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>The weather machine's controls: a button that starts and stops the storm, and a switch that lets the fan blow or suck.</summary>
/// <remarks>At first they are frozen. A regulator that is found elsewhere tames the storm for good.</remarks>
public class WeatherControlsController : BrainControlledModule
{
    public enum Direction { Forward, Backward }

    /// <summary>
    /// A share of the storm's 0 to 1 range of strength.
    /// </summary>
    private const float RegulatedIntensity = 0.4f;

    [Authored] private GrabbableHinge DirectionHinge;
    [Authored] private PushableButton OnOffButton;
    [Authored] private Text OnOffUI;
    [Authored] private string OnText = "ON", OffText = "OFF";
    [Authored] private Color onColor, offColor;
    [Authored] private UniqueObjectData snowstormControllerUniqueData;

    // The ice over the controls, and what it holds fast.
    [Authored] private MeltByHotLiquid iceCubeMelt;
    [Authored] private GrabbableItem switchGrabbable;
    [Authored] private Body powerButtonRB;
    [Authored] private GoalData meltIceGoal, regulatorGoal;

    /// <summary>Shows that the storm is tame.</summary>
    [Authored] private SceneObject sceneObjectToEnableWhenRegulatorAttached;
    [Authored] private OneShotEffect effectOnRevealButton;

    /// <summary>What sways in the wind until then.</summary>
    [Authored] private UniqueObjectData gondolaAnimatorData;

    private MountainSnowstormController snowstormController;
    private Vector3 windForwardDirection;
    private Direction weatherDirection;
    /// <summary>
    /// Starts true to match the storm begun in OnCreated. After that it follows the storm's event,
    /// not the button.
    /// </summary>
    private bool weatherOn = true;

    /// <summary>Of a storm that this desk starts: who plays in one may leave it stronger or weaker.</summary>
    private float intensity;

    /// <summary>
    /// Worked out from the goal each time, so a finished melt still counts when the controls are
    /// enabled again. Freeplay is never frozen.
    /// </summary>
    private bool IsFrozen => !ProgressionManager.IsFreeplay && !GoalManager.Instance.IsGoalCompleted(meltIceGoal);

    [BrainEffectOutcomes("blowing", "sucking")]
    public void IsFanBlowing(BrainEffectInstance requestingEffect) =>
        Complete(requestingEffect, weatherDirection == Direction.Backward ? "sucking" : "blowing");

    protected override void OnCreated()
    {
        base.OnCreated();
        snowstormController = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MountainSnowstormController>(snowstormControllerUniqueData);
        (windForwardDirection, intensity) = (snowstormController.WindDirection, snowstormController.maxIntensity);
        // The event of this start comes before OnEnabled has subscribed, so nothing here hears it;
        // weatherOn is already true.
        snowstormController.StartSnowstorm();
        if (!IsFrozen) Destroy(iceCubeMelt.SceneObject);
    }

    protected override void OnEnabled()
    {
        snowstormController.OnStormChanged += SnowstormController_OnStormChanged;
        OnOffButton.OnButtonPushed += OnOffButton_OnButtonPushed;
        DirectionHinge.OnHingeActivated += SetWeatherForward;
        DirectionHinge.OnHingeDeactivated += SetWeatherBackward;
        if (IsFrozen)
        {
            SetFrozen(true);
            iceCubeMelt.OnMeltComplete += IceCubeMelt_OnMeltComplete;
        }
        // A regulator attached earlier gets its effects at once, and its object is left as it is.
        // Otherwise that object stays hidden until the goal is reported.
        if (GoalManager.Instance.IsGoalCompleted(regulatorGoal)) RegulateWindEffects();
        else
        {
            sceneObjectToEnableWhenRegulatorAttached.SetActive(false);
            GoalManager.Instance.OnGoalCompleted += GoalManager_OnGoalCompleted;
        }
    }

    protected override void OnDisabled()
    {
        snowstormController.OnStormChanged -= SnowstormController_OnStormChanged;
        OnOffButton.OnButtonPushed -= OnOffButton_OnButtonPushed;
        DirectionHinge.OnHingeActivated -= SetWeatherForward;
        DirectionHinge.OnHingeDeactivated -= SetWeatherBackward;
        // The ice is destroyed in OnCreated when the controls are not frozen, so it may be gone by
        // now.
        if (iceCubeMelt) iceCubeMelt.OnMeltComplete -= IceCubeMelt_OnMeltComplete;
        GoalManager.Instance?.OnGoalCompleted -= GoalManager_OnGoalCompleted;
    }

    // ---- the storm ----

    public void ChangeWeather(bool on, Direction direction)
    {
        // Set even when on and off stay the same, because the hinge uses this path just to turn
        // the wind.
        snowstormController.SetWindDirection(direction == Direction.Forward ? windForwardDirection : -windForwardDirection);
        if (on == weatherOn) return;

        // weatherOn is not written here. With the storm on, a push asks for false, StopSnowstorm
        // raises its event with false, and the handler then flips weatherOn and the label. Setting
        // it here as well would make the handler see no difference and leave the label old.
        if (!on) snowstormController.StopSnowstorm();
        else
        {
            // Has to come before the start: a storm game may have changed the controller's maximum
            // through SetWindIntensity, and this brings back the desk's own.
            snowstormController.SetMaxIntensity(intensity);
            snowstormController.StartSnowstorm();
        }
    }

    /// <summary>
    /// Flips only the flag and the label; it neither starts nor stops the storm.
    /// </summary>
    public void ToggleWeatherStatus()
    {
        weatherOn = !weatherOn;
        (OnOffUI.Value, OnOffUI.Color) = weatherOn ? (OnText, onColor) : (OffText, offColor);
    }

    public void RegulateWindEffects()
    {
        if (UniqueObjectManager.Instance.GetComponentByUniqueObjectData<PlayAnimationUsingWind>(gondolaAnimatorData).Alive is { } gondola)
            gondola.DisableAnimation();
        intensity = RegulatedIntensity;
        // Reaches a storm that is already blowing, since the controller rescales its current
        // strength when the maximum changes: full strength 1 under a maximum of 1 becomes 0.4.
        snowstormController.SetMaxIntensity(intensity);
    }

    private void SetWeatherForward(GrabbableHinge hinge) => SetDirection(Direction.Forward);
    private void SetWeatherBackward(GrabbableHinge hinge) => SetDirection(Direction.Backward);

    private void SetDirection(Direction direction)
    {
        ChangeWeather(weatherOn, direction);
        weatherDirection = direction;
    }

    private void OnOffButton_OnButtonPushed(PushableButton button) => ChangeWeather(!weatherOn, weatherDirection);

    /// <summary>Whoever started or stopped it.</summary>
    private void SnowstormController_OnStormChanged(bool isOn)
    {
        // A start while the storm is already on raises the event again; without this check it
        // would flip the label to off.
        if (isOn != weatherOn) ToggleWeatherStatus();
    }

    // ---- progress ----

    private void SetFrozen(bool isFrozen) => (switchGrabbable.Enabled, powerButtonRB.IsKinematic) = (!isFrozen, isFrozen);

    private void IceCubeMelt_OnMeltComplete()
    {
        iceCubeMelt.OnMeltComplete -= IceCubeMelt_OnMeltComplete;
        SetFrozen(false);
        GoalManager.Instance.CompleteGoal(meltIceGoal);
    }

    private void GoalManager_OnGoalCompleted(GoalData goal)
    {
        if (goal != regulatorGoal) return;

        // The regulator is handled once; later enables find the goal completed and take the other
        // branch in OnEnabled.
        GoalManager.Instance.OnGoalCompleted -= GoalManager_OnGoalCompleted;
        sceneObjectToEnableWhenRegulatorAttached.SetActive(true);
        OneShotEffectManager.Instance.PlayEffect(effectOnRevealButton, sceneObjectToEnableWhenRegulatorAttached.Transform.Position);
        RegulateWindEffects();
    }
}
