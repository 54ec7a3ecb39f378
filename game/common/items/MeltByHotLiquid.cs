/*
 * Waits until a collection zone has gathered enough while a TemperatureItem is hot enough, then
 * starts a melt that can't be turned back. The routine plays a fading sound, flattens a transform
 * along one axis and ends in FinishMeltIfNeeded, which others may also call to skip the wait;
 * finishedMelt lets that end happen only once.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Ice that melts away once enough hot liquid was poured over it.</summary>
public class MeltByHotLiquid : Component
{
    [Authored] private ParticleCollectionZone thisCollectionZone;

    /// <summary>Seconds.</summary>
    [Authored] private float timeToMelt = 1f;

    /// <summary>Millilitres, and degrees Celsius: it takes more than this.</summary>
    [Authored] private float amountOfLiquidBeforeTotalMelt = 100f, TemperatureToMelt = 50f;
    [Authored] private TemperatureItem temperatureItem;
    [Authored] private Transform transformToScale;

    /// <summary>Along which it shrinks to nothing.</summary>
    [Authored] private IndirectGrabbableController.AxisTypes axisToScale;
    [Authored] private SoundClip meltingStateChangeSoundLoop;
    [Authored] private AudioSourceHelper optionalAudioSourceHelperPreset;
    [Authored] private Curve meltingSoundCurve = Curve.Ease(0f, 1f, 1f, 0f);

    private bool melted, finishedMelt;

    public event Action OnMeltComplete = delegate { };

    protected override void OnEnabled()
    {
        thisCollectionZone.OnParticleIsCollecting += Collecting;
        if (melted) Start(AsyncMeltIce()); // it goes on where it was
    }

    protected override void OnDisabled() => thisCollectionZone.OnParticleIsCollecting -= Collecting;

    private void Collecting(ParticleCollectionZone zone, WorldItemData fluid, float amount)
    {
        // Heat comes from temperatureItem and the amount from the zone's total, not from this
        // event's arguments. With the defaults, a total of 100 does nothing, and 101 at 51 degrees
        // starts the melt.
        if (melted || temperatureItem.TemperatureCelsius <= TemperatureToMelt || zone.GetTotalQuantity() <= amountOfLiquidBeforeTotalMelt) return;

        // Set before the routine starts, so that liquid still arriving doesn't start a second one.
        melted = true;
        Start(AsyncMeltIce());
    }

    private IEnumerator AsyncMeltIce()
    {
        if (AudioManager.Instance
            && meltingStateChangeSoundLoop
            && AudioManager.Instance.PlayLooping(meltingStateChangeSoundLoop, optionalAudioSourceHelperPreset, transformToScale) is { } sound)
        {
            sound.FadeOutAndStop(meltingSoundCurve, timeToMelt);
        }

        // Read at each start: a melt taken up again shrinks from the size it had reached, over the
        // whole timeToMelt.
        Vector3 full = transformToScale.LocalScale, flat = full;
        // The enum's number serves as the index of the vector's component, so the two orders must
        // match.
        flat[(int)axisToScale] = 0f;
        yield return Wait.Over(timeToMelt, progress => transformToScale.LocalScale = Vector3.Lerp(full, flat, progress));
        FinishMeltIfNeeded();
    }

    /// <summary>Melts it at once, as when somebody has broken it open.</summary>
    public void FinishMeltIfNeeded()
    {
        if (finishedMelt) return;

        finishedMelt = true;
        OnMeltComplete();
        Destroy(SceneObject);
    }
}
