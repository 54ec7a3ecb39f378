/*
 * A push, or a direct call, plays a sprinkle effect and, if there is a scoop in one of its areas,
 * marks food as sprinkled after a delay worked out from the distance to the highest one. One flag
 * spans the whole run, so further requests are ignored until it ends or the component is disabled.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A button that lets sprinkles rain.</summary>
public class SprinklesEmitter : Component
{
    [Authored] private ParticleSystem sprinklesParticleSystem;
    [Authored] private PushableButton button;
    [Authored] private SoundClip sprinkleSound;

    // Under it: cones, and scoops without one.
    [Authored] private IceCreamConeControllerCollectionZone coneArea;
    [Authored] private IceCreamScoopControllerCollectionZone scoopArea;

    /// <summary>All that catches some.</summary>
    [Authored] private SprinkleableItemCollectionZone sprinkleArea;

    private bool sprinklesDispensing;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnPushed;

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnPushed;
        sprinklesDispensing = false;
    }

    private void Button_OnPushed(PushableButton pushed) => DispenseSprinkles();

    public void DispenseSprinkles()
    {
        if (!sprinklesDispensing) Start(Dispense());
    }

    private IEnumerator Dispense()
    {
        sprinklesDispensing = true;
        sprinklesParticleSystem.Play();
        if (sprinkleSound != null) this.PlayHere(sprinkleSound, 1f, SharedRandom.Range(0.8f, 1.1f));
        float fall = 0f;
        if (FindHighestScoop() is { } scoop)
        {
            fall = 2f * Vector3.Distance(Transform.Position, scoop.Transform.Position) / -Physics.Gravity.y;
            Log.Info("Adding sprinkles!");
            yield return Wait.Seconds(fall);

            // Read after the wait, so food that came in meanwhile is marked and food taken away is
            // not.
            foreach (var food in sprinkleArea.CollectionList) food.IsSprinkled = true;
            Log.Info("Sprinkles Added!");
        }
        // Waits out the rest of the effect: with a duration of 2 and a fall of 0.3 it is 1.7, and
        // without a scoop the full 2.
        yield return Wait.Seconds(MathF.Max(sprinklesParticleSystem.Duration - fall, 0f));

        sprinklesDispensing = false;
    }

    private IceCreamScoopController FindHighestScoop()
    {
        var loose = scoopArea != null ? scoopArea.CollectionList : [];
        var onCones = coneArea != null ? coneArea.CollectionList.Select(static c => c.GetTopScoop()).Where(static s => s != null) : [];
        // Union drops a scoop found in both areas, and MaxBy gives null for an empty list, which
        // Dispense takes as no scoop.
        return loose.Union(onCones).MaxBy(static s => s.Transform.Position.y);
    }
}
