/*
 * Turns food and drink into growth and colour, and plays the kiss of a fish held to a mouth.
 * ListenForFood connects the zones and the mouth. Bites go through Digest and fluids through
 * Swallow, both to GrowFrom, while weed killer shrinks the fish; IsReadyToChange holds them all to
 * one shared cooldown. For fluids the specific event must come before the general one, as
 * usedWeedKillerThisFrame carries the word from one to the other.
 */
using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

// Whatever it eats or drinks makes it grow, and gives it its colour. Only weed killer makes it shrink.
public partial class FishController
{
    private const string SmoochEvent = "Smooch_Fish";
    private const float SmoochVolume = 0.6f;

    /// <summary>Seconds between two changes.</summary>
    [Authored] private float eatCooldown = 0.5f;
    [Authored] private WorldItemData weedKillerData;

    /// <summary>Where fluid reaches its mouth, and how often it has to before it counts.</summary>
    [Authored] private ParticleImpactZone drinkZone;
    [Authored] private float liquidBeforeSizeChange = 10f;
    [Authored] private MouthController mouthController;

    [Authored] private BaseCollectionZone kissZone;
    [Authored] private SoundClip[] smoochClips = [];
    [Authored] private MinMaxRangedFloat smoochPitchRange = new(1.4f, 1.7f);
    [Authored] private float smoochCooldownTime = 0.7f;

    /// <summary>
    /// Names and values belong together by index; the values are written over at each kiss by the
    /// player.
    /// </summary>
    private readonly string[] analyticDataStrings = ["Item_Name", "Item_Color", "Item_Size", "Fish_Species"], analyticEventStrings = new string[4];
    /// <summary>
    /// Minus infinity lets the first bite and the first kiss through. liquidDrank counts impacts,
    /// not the amount in them.
    /// </summary>
    private float lastEatTime = float.NegativeInfinity, lastSmoochTime = float.NegativeInfinity, liquidDrank;
    private bool usedWeedKillerThisFrame, smoochingPlayer;
    private LensRequest<PlayerAvatarEmote> kissEmoteRequest;
    private PlayerAvatarController avatar;

    /// <summary>It grew from what somebody gave it.</summary>
    public bool HasModifiedAsResultOfEating { get; private set; }

    private bool IsReadyToChange => Time.Now > lastEatTime + eatCooldown;

    private void ListenForFood(bool listens)
    {
        if (listens)
        {
            drinkZone.OnSpecificParticleAppliedUpdate += DrinkZone_OnSpecificParticleAppliedUpdate;
            drinkZone.OnAnyParticleAppliedUpdate += DrinkZone_OnAnyParticleAppliedUpdate;
            kissZone.OnItemEnterTrigger += KissZone_OnItemEnterTrigger;
            kissZone.OnItemExitTrigger += KissZone_OnItemExitTrigger;
            mouthController.OnBiteTaken += MouthController_OnBiteTaken;
            return;
        }
        drinkZone.OnSpecificParticleAppliedUpdate -= DrinkZone_OnSpecificParticleAppliedUpdate;
        drinkZone.OnAnyParticleAppliedUpdate -= DrinkZone_OnAnyParticleAppliedUpdate;
        kissZone.OnItemEnterTrigger -= KissZone_OnItemEnterTrigger;
        kissZone.OnItemExitTrigger -= KissZone_OnItemExitTrigger;
        mouthController.OnBiteTaken -= MouthController_OnBiteTaken;
        // After the lines above no exit event arrives to end a kiss.
        StopKissing();
    }

    // An impact tells of each fluid in it first, then of all together.
    private void DrinkZone_OnSpecificParticleAppliedUpdate(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 place)
    {
        if (fluid != weedKillerData) return;

        // Set even if Swallow says no, so that the same impact is not counted again and does not
        // make the fish grow.
        usedWeedKillerThisFrame = true;
        if (!Swallow()) return;

        ChangeSize(grow: false);
    }

    private void DrinkZone_OnAnyParticleAppliedUpdate(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact)
    {
        if (!usedWeedKillerThisFrame && Swallow()) GrowFrom(impact.avgColor);
        usedWeedKillerThisFrame = false;
    }

    /// <summary>Whether that was enough for a change.</summary>
    private bool Swallow()
    {
        // With the default 10, the eleventh impact brings a change. The count runs on during the
        // cooldown, so a change that was held back comes with the first impact after it. Weed
        // killer and other fluids share the count.
        if (++liquidDrank <= liquidBeforeSizeChange || !IsReadyToChange) return false;

        (liquidDrank, lastEatTime) = (0f, Time.Now);
        return true;
    }

    private void GrowFrom(Color color)
    {
        HasModifiedAsResultOfEating = true;
        ChangeSize(grow: true);
        ChangeColor(color);
        StateChanged();
    }

    private void MouthController_OnBiteTaken(EdibleItem item)
    {
        // A bite during the cooldown changes nothing. The clock is set at once, not in Digest, so
        // a second bite in the same frame is refused.
        if (!IsReadyToChange) return;

        (HasModifiedAsResultOfEating, lastEatTime) = (true, Time.Now);
        // The colour is read now, so Digest needs nothing of the item a frame later.
        Start(Digest(item.WorldItem.OverallColor));
    }

    // The bite itself comes first.
    private IEnumerator Digest(Color color)
    {
        yield return null;
        GrowFrom(color);
    }

    private void KissZone_OnItemEnterTrigger(PhysicsItem item, BaseCollectionZone zone)
    {
        // Counts only while the fish is held, and for an item that has a mouth. Other mouths than
        // the player's get the sound but no emote.
        if (Time.Now <= lastSmoochTime + smoochCooldownTime || !pickupable.IsCurrInHand || item.Get<MouthController>() is not { } mouth) return;

        lastSmoochTime = Time.Now;
        if (mouth.MouthBelongsToPlayer)
        {
            smoochingPlayer = true;
            (analyticEventStrings[0], analyticEventStrings[1]) = (WorldItem.ItemName, coloring.ToString());
            (analyticEventStrings[2], analyticEventStrings[3]) = (Transform.LocalScale.x.ToString(CultureInfo.InvariantCulture), species.ToString());
            AnalyticsManager.CustomEvent(SmoochEvent, analyticDataStrings, analyticEventStrings);
            if (avatar) avatar.EmoteLens.AddRequest(kissEmoteRequest);
        }
        if (smoochClips.Length > 0)
            AudioManager.Instance.Play(MathUtils.Random(smoochClips), kissZone.Transform.Position, SmoochVolume, smoochPitchRange.GetRandomInRange());
    }

    private void KissZone_OnItemExitTrigger(PhysicsItem item, BaseCollectionZone zone)
    {
        if (smoochingPlayer && item.Get<MouthController>() is { MouthBelongsToPlayer: true }) StopKissing();
    }

    private void StopKissing()
    {
        if (avatar) avatar.EmoteLens.RemoveRequest(kissEmoteRequest);
    }
}
