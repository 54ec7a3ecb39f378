/*
 * Plays particles and a sound when the mouth above takes a bite of food that the filter lets
 * through. BiteTaken decides, InitEffect raises OnEffectActivated and starts the effect, and a
 * timed call to EffectComplete opens the way for the next. Bites in between are dropped, not
 * queued.
 */
namespace QuillfenVR;

public enum ListFilterType { OnlyDoEffectForItemsOnList, DoEffectForEverythingExceptItemsOnList, DoEffectForEverythingIgnoringList }

/// <summary>What certain food does to whoever bites into it, as the sourness of a lemon.</summary>
public class ItemBiteEffect : Component
{
    [Authored] private ListFilterType worldItemDataFilterType;
    [Authored] private WorldItemDataCollection worldItemDataCollection;
    [Authored] private ParticleSystem[] particleEffects = [];
    [Authored] private SoundClip customConsumptionAudioClip;
    [Authored] private bool setColorOfParticlesBasedOnWorldItemEaten;

    private MouthController mouthController;
    private bool isEffectInProgress;

    public event Action<ItemBiteEffect> OnEffectActivated = delegate { };

    protected override void OnCreated() => mouthController = GetAbove<MouthController>();
    protected override void OnEnabled() => mouthController.OnBiteTaken += BiteTaken;
    protected override void OnDisabled() => mouthController.OnBiteTaken -= BiteTaken;

    private void BiteTaken(EdibleItem edible)
    {
        // Without a collection nothing counts as listed: OnlyDoEffectForItemsOnList then lets no
        // bite through, and DoEffectForEverythingExceptItemsOnList lets all through.
        bool isListed = worldItemDataCollection != null && worldItemDataCollection.Collection.Contains(edible.WorldItem.Data);
        // One comparison serves both list modes: a listed item passes when only listed ones count,
        // an unlisted one when listed ones are the exception.
        if (worldItemDataFilterType == ListFilterType.DoEffectForEverythingIgnoringList
            || isListed == (worldItemDataFilterType == ListFilterType.OnlyDoEffectForItemsOnList))
        {
            InitEffect(edible.WorldItem);
        }
    }

    /// <summary>One at a time.</summary>
    private void InitEffect(WorldItem item)
    {
        if (isEffectInProgress) return;

        isEffectInProgress = true;
        OnEffectActivated(this);
        float duration = 0f;
        foreach (var particles in particleEffects)
        {
            if (setColorOfParticlesBasedOnWorldItemEaten) particles.Color = item.OverallColor;
            particles.Play();
            // The longest particle system sets the wait: durations of 1 and 2.5 seconds give 2.5.
            // The sound's length doesn't count.
            duration = MathF.Max(duration, particles.Duration);
        }
        if (customConsumptionAudioClip != null) mouthController.PlayOtherMouthSounds(customConsumptionAudioClip);
        TimeManager.Invoke(EffectComplete, duration);
    }

    private void EffectComplete() => isEffectInProgress = false;
}
