/*
 * Runs one grind at a time as a coroutine: the lever starts GrindAsync, where TakeIn gathers
 * liquid through Drain and things through Swallow, then NameDrink and PrepareSpout turn them into
 * a drink and the dispenser pours it. What was taken waits in grindItems, doubles, grindFluids and
 * grindFluidQuantities until the drink is certain. The finally block lets ReturnItems give back
 * whatever is still listed, so the lists must be emptied as soon as the ingredients are used up.
 * Fluids saves the liquid, which goes back into the zone only once loading is complete.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Pull its lever, and it makes one hot drink of whatever lies in its hopper and was poured into it.</summary>
public partial class DrinkMakerController : ChangesUnnoticed
{
    // Seconds.
    private const float TimeToSpinUp = 0.25f, TimeToTakeOne = 0.5f, PatienceWithoutItem = 1f, TimeToPour = 3f, TimeToEnjoy = 2f;
    /// <summary>
    /// TakeIn compares both with liquids and counted things together: MostFluids after draining,
    /// MostItems after a thing. Three liquids still leave room for one thing; two liquids and one
    /// thing end it.
    /// </summary>
    private const int MostFluids = 4, MostItems = 3;
    private const float BetweenReturned = 0.1f; // metres

    // Millilitres that one thing counts as, and the contents of a bag that is no drink itself.
    private const float OneItem = 1000f, ContentsOfOne = 100f;

    [Authored] private GrabbableHinge hinge;
    [Authored] private PickupableItemCollectionZone itemZone;
    [Authored] private Transform grindItemDestination;
    [Authored] private AudioSourceHelper grindSoundLoop;
    [Authored] private ParticleSystem grindParticles;
    [Authored] private SoundClip grindItemOneShotSound;
    [Authored] private ParticleCollectionZone particleCollectionZone;
    [Authored] private GravityDispensingItem fluidDispenser;
    [Authored] private Text statusLabel;
    [Authored] private string prefix = "Hot", suffix = "Drink";
    [Authored] private DrinkMakerOutputOverride[] overrides = [];

    /// <summary>What is put away like this is no ingredient: a camera, say.</summary>
    [Authored] private StowBehaviour[] forbiddenStowBehavior = [];

    /// <summary>Vessels: only what they contain gets into the drink.</summary>
    [Authored] private WorldItemData[] dataToIgnore = [];

    private readonly List<WorldItem> grindItems = [], doubles = []; // one of each kind, and the others
    private readonly List<WorldItemData> grindFluids = [];
    /// <summary>
    /// Goes with grindFluids index by index, so an entry is added to both at once. Numbers left
    /// over when only grindFluids is cleared go at the next TakeIn.
    /// </summary>
    private readonly List<float> grindFluidQuantities = [];
    private readonly CombinedColorBuilder colors = new();
    /// <summary>
    /// Null while nothing is ground, which is what lets the lever start.
    /// </summary>
    private Routine grindRoutine;
    private GrabbableHinge modeHinge;
    private SerializedParticleQuantityInfo[] savedFluids;

    /// <summary>For each kind in the drink, as it begins to pour.</summary>
    public event Action<DrinkMakerController, WorldItemData> OnFluidDispensed = delegate { };

    /// <summary>What was poured in, also while it is ground.</summary>
    [SaveAndLoad]
    public SerializedParticleQuantityInfo[] Fluids
    {
        // Drain empties the zone, so a save in the middle of a grind must add what was already
        // taken.
        get => [.. particleCollectionZone.Describe(),
            .. grindFluids.Select((f, i) => new SerializedParticleQuantityInfo { FluidData = f, MixedColor = f.OverallColor, Quantity = grindFluidQuantities[i] })];
        set => savedFluids = value;
    }

    // ---- life ----
    protected override void OnCreated()
    {
        base.OnCreated();
        if (GetAbove<DLCFoodStationChooserReferences>() is { } station) modeHinge = station.ModeHinge;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        particleCollectionZone.Restore(savedFluids ?? []);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        statusLabel.Value = "Ready";
        fluidDispenser.Enabled = false;
        hinge.OnHingeActivated += LeverPulled;
        if (modeHinge != null) modeHinge.OnSnapIndexSelected += ModeHinge_OnSnapIndexSelected;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        hinge.OnHingeActivated -= LeverPulled;
        if (modeHinge != null) modeHinge.OnSnapIndexSelected -= ModeHinge_OnSnapIndexSelected;
    }

    private void LeverPulled(GrabbableHinge lever)
    {
        // A lever put back by a loaded game starts nothing, nor does a pull during a grind.
        if (!lever.IsBeingRestored) grindRoutine ??= Start(GrindAsync());
    }

    private void ModeHinge_OnSnapIndexSelected(GrabbableHinge lever, int index) => Stop(grindRoutine);

    // ---- grinding ----
    private IEnumerator GrindAsync()
    {
        try
        {
            statusLabel.Value = "Grinding";
            grindSoundLoop.Play();
            grindSoundLoop.ApplyVolumeCurve(Curve.Line(0f, 0f, 1f, 0.4f), 0.3f);
            grindSoundLoop.ApplyPitchCurve(CommonCurves.Linear, 0.3f);
            yield return Wait.Seconds(TimeToSpinUp);

            yield return TakeIn();

            var drink = NameDrink();
            // Leaving here still runs the finally block, which gives the empty cups back.
            if (drink.Count == 0) yield break;

            // From NameDrink down to the cleared lists there is no yield, so the grind cannot be
            // suspended with its ingredients half used up.
            PrepareSpout(drink);
            foreach (var item in grindItems.Concat(doubles))
                if (item) Destroy(item.SceneObject);
            grindItems.Clear(); // they are in the drink
            doubles.Clear();
            grindFluids.Clear();
            yield return fluidDispenser.PourFor(TimeToPour);

            grindSoundLoop.FadeOutAndStop(1.5f);
            grindSoundLoop.ApplyPitchCurve(CommonCurves.InverseEase, 1.5f);
            statusLabel.Value = "Enjoy!";
            yield return Wait.Seconds(TimeToEnjoy);
        }
        finally
        {
            grindSoundLoop.Stop();
            ReturnItems();
            statusLabel.Value = "Ready";
            grindRoutine = null;
        }
    }

    /// <summary>What is no drink yet, as when its guest left in the middle, lies in the hopper again, one thing above the other.</summary>
    private void ReturnItems()
    {
        var place = itemZone ? itemZone.Transform.Position : default;
        foreach (var item in grindItems.Concat(doubles))
        {
            if (!item) continue;

            item.PutIntoWorld();
            item.Transform.Position = place;
            // Three things lie 0, 0.1 and 0.2 metres above the zone's position.
            place += Vector3.Up * BetweenReturned;
        }
        grindItems.Clear();
        doubles.Clear();
        for (int i = 0; i < grindFluids.Count; i++)
            particleCollectionZone.ApplyParticleQuantity(grindFluids[i], grindFluids[i].OverallColor, grindFluidQuantities[i], particleCollectionZone.AvgTemperatureCelsius);
        // Back in the zone, the liquid must leave the list, or Fluids would report it twice.
        grindFluids.Clear();
    }

    private IEnumerator TakeIn()
    {
        grindFluids.Clear();
        grindFluidQuantities.Clear();
        // Counts the seconds without a new thing: a swallowed thing sets it back to 0, liquid does
        // not, but the wait inside Drain adds no more than one frame.
        for (float idle = 0f; idle < PatienceWithoutItem; idle += Time.Delta)
        {
            if (particleCollectionZone.GetTotalQuantity() > 0f)
            {
                yield return Drain();

                if (grindFluids.Count + grindItems.Count >= MostFluids) yield break;
            }
            if (FindLowestItem() is { } item)
            {
                yield return Swallow(item);

                if (grindFluids.Count + grindItems.Count >= MostItems) yield break;

                idle = 0f;
            }
            yield return null;
        }
    }

    private IEnumerator Drain()
    {
        // The colour is read before Clear empties the zone.
        PlayGrind(particleCollectionZone.Transform.Position, particleCollectionZone.CalculateCombinedFluidColor(forceRecalculation: true));
        foreach (var entry in particleCollectionZone.ParticleQuantities)
        {
            // A liquid taken earlier keeps its first quantity, so Drain lists each kind once.
            if (grindFluids.Contains(entry.FluidData)) continue;

            grindFluids.Add(entry.FluidData);
            grindFluidQuantities.Add(entry.Quantity);
            if (grindFluids.Count + grindItems.Count >= MostFluids) break;
        }
        particleCollectionZone.Clear();
        yield return Wait.Seconds(TimeToTakeOne);

        grindParticles.IsEmissionOn = false;
    }

    /// <summary>The second of a kind goes in, too, and changes nothing.</summary>
    private IEnumerator Swallow(PickupableItem pickupable)
    {
        var item = pickupable.WorldItem;
        LivingThingController.DetachLivingThingsInChildren(pickupable.PhysicsItem);
        pickupable.Enabled = false;
        // Physics must not pull against the position set below.
        if (pickupable.PhysicsItem.HasRigidbody) pickupable.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
        PlayGrind(item.Transform.Position, item.OverallColor);
        // Settled before the thing is listed itself, or it would count as its own double.
        bool isCounted = !grindItems.Exists(i => i && i.Data == item.Data), isIn = false;
        var from = item.Transform.Position;
        try
        {
            // At 0.125 seconds a frame t grows by 0.25, so it takes four frames. A thing destroyed
            // on the way ends the loop early.
            for (float t = 0f; t < 1f && item; t += Time.Delta / TimeToTakeOne)
            {
                item.Transform.Position = Vector3.Lerp(from, grindItemDestination.Position, t);
                item.Transform.LocalScale = Vector3.One * MathF.Max(1f - t, 0.01f);
                yield return null;
            }
            isIn = true;
        }
        finally
        {
            grindParticles.IsEmissionOn = false;
            // The item is in no list yet, so ReturnItems would miss it if the grind ended here.
            if (!isIn && item)
            {
                item.PutIntoWorld();
                item.Transform.Position = from; // half-way it would be stuck in the hopper
            }
        }
        if (!item) yield break;

        item.PutAside();
        (isCounted ? grindItems : doubles).Add(item);
    }

    /// <summary>
    /// Null when nothing in the zone is an ingredient; of two at the same height the first found is
    /// taken.
    /// </summary>
    private PickupableItem FindLowestItem()
    {
        PickupableItem lowest = null;
        foreach (var item in itemZone.CollectionList)
            if (IsIngredient(item.WorldItem) && (lowest == null || item.Transform.Position.y < lowest.Transform.Position.y)) lowest = item;
        return lowest;
    }

    /// <summary>
    /// Living things never count. A thing without a StowableItem has no behaviour to forbid, and
    /// does count.
    /// </summary>
    private bool IsIngredient(WorldItem item) => !LivingThingController.IsLivingThing(item)
        && (item.GetPropertyItem<StowableItem>() is not { } stowable || Array.IndexOf(forbiddenStowBehavior, stowable.Behaviour) < 0);

    /// <summary>
    /// Leaves the emission on: Drain and Swallow switch it off when they are done.
    /// </summary>
    private void PlayGrind(Vector3 place, Color color)
    {
        AudioManager.Instance?.Play(grindItemOneShotSound, place, 1f, SharedRandom.Range(0.9f, 1.1f));
        grindParticles.Color = color;
        grindParticles.IsEmissionOn = true;
        grindParticles.Play();
    }
}
