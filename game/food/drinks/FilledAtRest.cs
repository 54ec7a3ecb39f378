using System.Collections;
using QuillfenVR;

/// <summary>A jug that has run dry is full again soon after it was put down, or whoever spilled it could pour nobody a glass.</summary>
[Needs(typeof(FluidContainerController))]
public class FilledAtRest : Component
{
    private const float SecondsAtRest = 2f, SecondsToFill = 1.5f, Still = 0.05f; // metres a second

    private FluidContainerController jug;
    private bool isFilling;

    protected override void OnCreated() => jug = Get<FluidContainerController>();

    protected override void OnEnabled()
    {
        jug.OnFluidEmptied += RunDry;
        RunDry(jug); // or it would stay as whoever left meanwhile last saw it
    }

    protected override void OnDisabled()
    {
        jug.OnFluidEmptied -= RunDry;
        isFilling = false;
    }

    private void RunDry(FluidContainerController emptied)
    {
        if (!isFilling) Start(Fill());
    }

    private IEnumerator Fill()
    {
        isFilling = true;
        float full = jug.StartingPercentageOfCupFilled;
        for (float rested = 0f; rested < SecondsAtRest; rested = IsAtRest ? rested + Time.Delta : 0f) yield return null;
        for (float level = jug.FluidFullPercent; level < full;)
        {
            level = MathF.Min(full, level + (full * Time.Delta / SecondsToFill));
            jug.FillToAmount(jug.StartingFluidData, level, TemperatureManager.ROOM_TEMPERATURE_CELSIUS);
            yield return null;
        }
        isFilling = false;
    }

    private bool IsAtRest => !Get<GrabbableItem>().IsCurrInHand && Get<Body>() is { Velocity.Length: < Still } && Transform.Up.y > 0.9f; // in the backpack it has no body
}
