/*
 * Runs a soup pot through three separate paths. Temperature events turn the needle, the collection
 * zone's events are reported to the world's event system, and OnFrame pours from the fluid
 * container while the spout's hinge is activated. The handlers are attached in OnEnabled and
 * detached in OnDisabled, so the two lists must match.
 */
using QuillfenVR;

/// <summary>A pot with a thermometer and a spout. It tells what is thrown in and fished out.</summary>
public class SoupPotController : Component
{
    private const float PourStepsPerSecond = 90f, HottestCelsius = 100f;

    [Authored] private TemperatureItem potTemperature;
    [Authored] private WorldItem myWorldItem;
    [Authored] private PhysicsItemCollectionZone physicsItemCollectionZone;
    [Authored] private FluidContainerController fluidContainerController;

    /// <summary>Millilitres in a ninetieth of a second, with the spout all open.</summary>
    [Authored] private float soupDispenseRate = 1f;
    [Authored] private Transform soupDispensingLocation;
    [Authored] private GrabbableHinge soupDispensingHinge;

    // Degrees about y at 0 and at 100 degrees Celsius.
    [Authored] private Transform needleTransform;
    [Authored] private float minNeedleYRotation, maxNeedleYRotation;

    /// <summary>
    /// The clamp keeps a hinge value below 0 from giving a negative flow, and one above 1 from
    /// exceeding the full rate.
    /// </summary>
    private float SpoutFlowRate => soupDispenseRate * Maths.Clamp01(soupDispensingHinge.NormalizedAxisValue);

    protected override void OnEnabled()
    {
        physicsItemCollectionZone.OnPropertyItemEntered += PhysicsItemEnteredZone;
        physicsItemCollectionZone.OnPropertyItemExited += PhysicsItemExitedZone;
        potTemperature.OnTemperatureChangeWholeUnit += UpdateNeedleRotation;
        potTemperature.OnInitComplete += UpdateNeedleRotation;
    }

    /// <summary>
    /// Sets the needle once without waiting for a temperature event.
    /// </summary>
    protected override void OnStarted() => UpdateNeedleRotation(potTemperature);

    protected override void OnDisabled()
    {
        physicsItemCollectionZone.OnPropertyItemEntered -= PhysicsItemEnteredZone;
        physicsItemCollectionZone.OnPropertyItemExited -= PhysicsItemExitedZone;
        potTemperature.OnTemperatureChangeWholeUnit -= UpdateNeedleRotation;
        potTemperature.OnInitComplete -= UpdateNeedleRotation;
    }

    private void UpdateNeedleRotation(TemperatureItem temperature)
    {
        var angles = needleTransform.LocalRotation.EulerAngles;
        // Temperatures outside 0 to 100 degrees stop at the ends of the scale. With limits of -120
        // and 120, 75 degrees gives -120 + 0.75 * 240 = 60. The x and z angles stay as they were.
        angles.y = Maths.Lerp(minNeedleYRotation, maxNeedleYRotation, Maths.Clamp01(temperature.TemperatureCelsius / HottestCelsius));
        needleTransform.LocalRotation = Quaternion.Euler(angles);
    }

    private void PhysicsItemEnteredZone(PhysicsItem item)
    {
        Log.Info("Added something to pot!", this);
        Report(item, WorldEvents.ADDED_TO, WorldEvents.ACTIVATED);
    }

    private void PhysicsItemExitedZone(PhysicsItem item) => Report(item, WorldEvents.REMOVED_FROM, WorldEvents.DEACTIVATED);

    private void Report(PhysicsItem item, string verb, string verbOfPot)
    {
        // An item without a WorldItem has no data to name in the event, so nothing is reported,
        // not even for the pot itself.
        if (item.WorldItem == null || !WorldEventsManager.Instance) return;

        WorldEventsManager.Instance.EventOccurredItemAppliedToItem(item.WorldItem.Data, myWorldItem.Data, verb);
        myWorldItem.Report(verbOfPot);
    }

    // ---- spout ----
    protected override void OnFrame()
    {
        // Scaled by frame time, so the flow doesn't depend on the frame rate: at a rate of 1 and
        // fully open, a frame of 1/60 second pours 90 / 60 = 1.5 millilitres.
        if (soupDispensingHinge.IsActivated && fluidContainerController.FluidFullPercent > 0f)
            fluidContainerController.ManualPourLiquid(SpoutFlowRate * PourStepsPerSecond * Time.Delta, soupDispensingLocation.Position);
    }
}
