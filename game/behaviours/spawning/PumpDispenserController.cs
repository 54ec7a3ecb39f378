/*
 * Each accepted hit on the zone starts one stroke: the dispenser is switched on and the head goes
 * down, pouring stops after the set time, and the head comes up only once nothing is left in the
 * zone.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A pump that squirts for a moment whenever something presses it down.</summary>
public class PumpDispenserController : Component
{
    /// <summary>Its own head has to rise first.</summary>
    private const float SecondsToRise = 0.5f;

    [Authored] private BaseCollectionZone hitZone;

    /// <summary>Pours while it is enabled.</summary>
    [Authored] private GravityDispensingItem dispenser;
    [Authored] private ClipPlayer pushAnimation;
    [Authored] private float timeToStayDown = 0.3f;

    private Routine pumping;
    private float readyAt;

    protected override void OnCreated() => dispenser.Enabled = false;

    protected override void OnEnabled()
    {
        // Hits in the half second after each enabling are ignored.
        readyAt = Time.Now + SecondsToRise;
        hitZone.OnItemEnterTrigger += ItemHit;
    }

    protected override void OnDisabled() => hitZone.OnItemEnterTrigger -= ItemHit;

    private void ItemHit(PhysicsItem item, BaseCollectionZone zone)
    {
        if (Time.Now >= readyAt) StartOnce(ref pumping, Pump());
    }

    private IEnumerator Pump()
    {
        dispenser.Enabled = true;
        pushAnimation.PlayForwards();
        try
        {
            yield return Wait.Seconds(timeToStayDown);

            // Pouring ends here even if the zone is still occupied; the loop then looks again
            // every timeToStayDown seconds, 0.3 by default, and holds the head down until the zone
            // is empty.
            dispenser.Enabled = false;
            while (hitZone.ActivePhysicsItemsTriggerInfo.Count > 0) yield return Wait.Seconds(timeToStayDown);
        }
        finally
        {
            dispenser.Enabled = false;
            pushAnimation.PlayBackwards();
        }
    }
}
