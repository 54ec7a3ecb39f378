/*
 * Reports to WorldEventsManager what happens to a sunbathing host: a hand's touch, and fluid that
 * lands on him. A touch is passed on as it comes. For fluid, each hit moves the particles to where
 * it landed, resets a shared timer and asks for the Sizzle routine, which keeps sound and steam
 * going until the timer runs out.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Tells the brains when a hand touches a host who lies in the sun.</summary>
public class SuntanBotTouchDetectionZone : Component
{
    [Authored] private BodyPartItemCollectionZone handDetectionZone;

    /// <summary>What was touched.</summary>
    [Authored] private WorldItemData zoneData;

    protected override void OnEnabled() => handDetectionZone.OnHandEntered += Touched;
    protected override void OnDisabled() => handDetectionZone.OnHandEntered -= Touched;

    private void Touched(BodyPartItem hand) =>
        WorldEventsManager.Instance.EventOccurredItemAppliedToItem(hand.Kind, zoneData, WorldEvents.ADDED_TO);
}

/// <summary>He is hot: what is poured over him hisses.</summary>
public class SuntanSizzleController : Component
{
    private const float AfterLastDrop = 1f, FadeSeconds = 0.2f;

    [Authored] private ParticleSystem sizzlePFX;
    [Authored] private AudioSourceHelper sizzleSFX;
    [Authored] private ParticleImpactZone particleZone;

    /// <summary>What the brains hear has been cooled.</summary>
    [Authored] private WorldItemData zoneData;

    private Routine fxRoutine;
    private float timer;

    protected override void OnEnabled() => particleZone.OnSpecificParticleAppliedUpdate += Hit;
    protected override void OnDisabled() => particleZone.OnSpecificParticleAppliedUpdate -= Hit;

    private void Hit(ParticleImpactZone zone, WorldItemData fluid, float quantity, Vector3 position)
    {
        timer = 0f;
        sizzlePFX.Transform.Position = position;
        StartOnce(ref fxRoutine, Sizzle());
    }

    private IEnumerator Sizzle()
    {
        try
        {
            // Silenced before it plays, so that the fade begins from nothing.
            sizzleSFX.VolumeScale = 0f;
            sizzleSFX.Play();
            sizzleSFX.ApplyVolumeFadeToValue(1f, FadeSeconds);
            sizzlePFX.Play();
            // Sent once for each run of Sizzle, not for each hit.
            WorldEventsManager.Instance.EventOccurredSingleItem(zoneData, WorldEvents.USED);
            // Hit sets the timer back while this loop waits: with hits at 0, 0.8 and 1.5 seconds,
            // it ends at about 2.5.
            for (; timer < AfterLastDrop; timer += Time.Delta) yield return null;
        }
        finally
        {
            // In a finally block, so the effects also end if the routine is disposed while it
            // waits.
            sizzlePFX.Stop();
            sizzleSFX.FadeOutAndStop(FadeSeconds);
        }
    }
}
