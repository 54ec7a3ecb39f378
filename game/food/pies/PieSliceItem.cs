/*
 * Builds a pie slice out of what was baked, and remembers it for naming, saving and questions
 * about its contents. Setup is a coroutine that has to run to its end: it attaches slices as
 * toppings, shuts living things inside, mixes the filling's colour and records the ingredients. A
 * slice with living things in it can't be eaten; it trembles once it is enabled or loaded, and
 * then sets them free. The needsToFreeLivingThings flag carries that duty across disabling and
 * saving.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A slice of pie, made of whatever was in the oven: slices of it lie on top, and its filling has the colour of it all.</summary>
public class PieSliceItem : PropertyItem
{
    private static readonly string[] iceCreams =
        ["IceCream_Vanilla", "IceCream_Strawberry", "IceCream_Mint", "IceCream_Mango", "IceCream_Lemon", "IceCream_Chocolate", "IceCream_Blueberry"];

    /// <summary>What guests call it, before they say what is in it.</summary>
    [Authored] private string dish = "Pie";

    /// <summary>Of a slice with nothing in it but what its recipe needs.</summary>
    [Authored] private Color fillingColor = Color.White;
    [Authored] private EdibleItem edibleItem;
    [Authored] private ContentsItem contentsItem;
    [Authored] private MeshRenderer[] fillingRenderers = [];
    [Authored] private SlicePrefabLookupData slicePrefabLookup;

    /// <summary>One slice each.</summary>
    [Authored] private AttachPoint[] toppingSpots = [];
    [Authored] private AttachRelationData toppingAttachRelation;
    [Authored] private AttachPoint iceCreamAttach;
    [Authored] private OneShotEffect livingThingsPoofOutEffect;

    // Seconds and metres.
    [Authored] private float timeToShake = 1.5f, shakeAmount = 0.01f;

    /// <summary>What counts as such for the name.</summary>
    [Authored] private List<WorldItemData> veggieWIDs = [], meatWIDs = [];

    /// <summary>
    /// One state for each piece of food, repeats included; living things are left out, so
    /// DoesContainItemWithState doesn't see them.
    /// </summary>
    [SaveAndLoad] private WorldItemState[] ingredientStates = [];
    [SaveAndLoad] private WorldItemState[] livingThingStates = [];
    [SaveAndLoad] private bool needsToFreeLivingThings;
    private readonly List<WorldItem> livingThingsWithinPie = [];
    private Routine shakeAndFreeLivingThingsRoutine;

    [SaveAndLoad]
    public Color FillingColor
    {
        // The setter is the one way to the bite effect, the item's colour and the renderers;
        // writing the field alone would change nothing that can be seen.
        get => fillingColor;
        set
        {
            fillingColor = value;
            edibleItem.SetBiteEffectColorOverride(value);
            WorldItem.RemoveOverrideColor(this);
            WorldItem.AddOverrideColor(value, this);
            foreach (var filling in fillingRenderers) filling.Tint = value;
            StateChanged();
        }
    }

    // ---- what brains ask ----
    public static bool DoesContainItemWithState(WorldItem item, PropertyStateCondition condition) =>
        item.GetPropertyItem<PieSliceItem>() is { } pie && Array.Exists(pie.ingredientStates, condition.Evaluate);
    /// <summary>
    /// Searches nested contents too, whereas DoesContainWID looks only at the slice's own list.
    /// </summary>
    public static bool DoesContainIceCream(WorldItem item) =>
        item.GetPropertyItem<ContentsItem>() is { } contents && Array.Exists(iceCreams, contents.DoesContainItemRecursive);
    public static bool DoesContainWID(WorldItem item, WorldItemData kind) =>
        item.GetPropertyItem<ContentsItem>() is { } contents && contents.Contents.Contains(kind);

    // ---- life ----
    protected override void FlexibleAwake()
    {
        // White counts as not set, so the renderers keep their own look. Any other colour is
        // assigned to itself to run the setter.
        if (fillingColor != Color.White) FillingColor = fillingColor;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GlobalPropertyItemStateListener.Instance?.RegisterItem(this);
        foreach (var spot in toppingSpots)
        {
            spot.OnChildAttached += Topping_OnAttached;
            // A topping attached before this subscription raised no event that was heard here, so
            // it is handled now.
            if (spot.FirstAttachment is { } topping) Topping_OnAttached(spot, topping);
        }
        iceCreamAttach.OnChildAttached += IceCream_OnAttached;
        iceCreamAttach.OnChildDetached += IceCream_OnDetached;
        // Setup only raises the flag; the trembling starts here, when the slice is next enabled.
        if (needsToFreeLivingThings) FreeLivingThingsSoon();
    }

    protected override void OnStarted() => ApplyContentsAffix();

    protected override void OnDisabled()
    {
        base.OnDisabled();
        GlobalPropertyItemStateListener.Instance?.DeregisterItem(this);
        foreach (var spot in toppingSpots) spot.OnChildAttached -= Topping_OnAttached;
        iceCreamAttach.OnChildAttached -= IceCream_OnAttached;
        iceCreamAttach.OnChildDetached -= IceCream_OnDetached;
        Stop(shakeAndFreeLivingThingsRoutine); // in a shut oven it rests
        // Cleared so that FreeLivingThingsSoon can start again. The flag stays up, so the next
        // enabling trembles for the full time.
        shakeAndFreeLivingThingsRoutine = null;
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // The prisoners are rebuilt from their states as inactive children. One that can't be
        // rebuilt is logged and skipped, and the others still load.
        foreach (var state in livingThingStates)
        {
            if (state.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation, Transform) is { } thing)
            {
                thing.SceneObject.SetActive(false);
                livingThingsWithinPie.Add(thing);
            }
            else Log.Error($"Failed to instantiate living thing into pie slice during deserialization ({this} -> {state})", this);
        }
        if (livingThingStates.Length > 0)
        {
            edibleItem.Enabled = false;
            needsToFreeLivingThings = true;
            // OnEnabled may have run before the flag was set. If it did start the routine, the ??=
            // in FreeLivingThingsSoon prevents a second one.
            if (IsActive) FreeLivingThingsSoon();
        }
        ApplyContentsAffix();
    }

    /// <summary>Toppings are eaten with the slice.</summary>
    private void Topping_OnAttached(AttachPoint spot, Attachment attachment)
    {
        if (attachment.ChildItem.WorldItem.GetPropertyItem<EdibleItem>() is { } topping) topping.Enabled = false;
    }

    private void IceCream_OnAttached(AttachPoint point, Attachment attachment) => contentsItem.AddChild(attachment.ChildItem.WorldItem);
    private void IceCream_OnDetached(AttachPoint point, Attachment attachment) => contentsItem.RemoveChild(attachment.ChildItem.WorldItem);

    // ---- baking ----

    /// <summary>Makes the slice out of what the recipe has left over. It takes two frames for each topping.</summary>
    public IEnumerator Setup(WorldItem[] toppings)
    {
        var mix = new CombinedColorBuilder();
        // Everything counts equally towards the colour, living things included: with four
        // toppings, each is one part of four.
        foreach (var topping in toppings) mix.AddColor(topping.OverallColor, 1f, toppings.Length);
        var food = Array.FindAll(toppings, static t => !LivingThingController.IsLivingThing(t));
        // AddToppings removes entries from its list, so it gets a new one, and the food array
        // stays whole for the steps below.
        yield return AddToppings([.. food.Where(static t => t.GetPropertyItem<EdibleItem>() != null)]);

        foreach (var thing in toppings.Except(food))
        {
            thing.ShutUpIn(WorldItem);
            livingThingsWithinPie.Add(thing);
        }
        if (toppings.Length > 0) FillingColor = mix.GetCombinedResult(); // else its recipe has said what fills it
        // Each kind is listed once, before what the slice already contained: two apples and a plum
        // give apple, plum, then the earlier contents.
        contentsItem.SetContents(food.Select(static t => t.Data).Distinct().Concat(contentsItem.Contents));
        ingredientStates = Array.ConvertAll(food, static t => t.BuildWorldItemState(representsInstance: false));
        if (livingThingsWithinPie.Count > 0) Imprison();
        ApplyContentsAffix();
        StateChanged();
    }

    /// <summary>One after the other, and around again until all spots are full. What can't be sliced is left out.</summary>
    private IEnumerator AddToppings(List<WorldItem> sources)
    {
        // Say there are five spots and the sources A, B and C, of which B can't be sliced: B is
        // removed, and the spots get A, C, A, C, A. If nothing can be sliced, the list runs empty
        // and the loop ends with the spots unfilled.
        for (int spot = 0, next = 0; spot < toppingSpots.Length && sources.Count > 0;)
        {
            // Wraps around at the end of the list, also after a removal has left next equal to the
            // count. The loop's condition keeps the count above 0 here.
            next %= sources.Count;
            yield return null;

            var slice = slicePrefabLookup.BuildSliceFromSource(sources[next]);
            yield return null;

            if (slice == null)
            {
                // Neither counter moves: the following source slides into this index and is tried
                // for the same spot.
                sources.RemoveAt(next);
                continue;
            }
            AttachItemAssimilator.Assimilate(slice.Get<WorldItem>(), [toppingAttachRelation], AttachItemAssimilationMode.NeedsAllRelations)
                ?.ForceAttachTo(toppingSpots[spot], playEffects: true, mute: false);
            spot++;
            next++;
        }
    }

    private void Imprison()
    {
        edibleItem.Enabled = false;
        needsToFreeLivingThings = true;
        // These states stand for the very things inside, to be instantiated on loading, unlike the
        // ingredient states, which only describe.
        livingThingStates = [.. livingThingsWithinPie.Select(static t => t.BuildWorldItemState(representsInstance: true))];
        SceneObject.Add<LivingThingController>();
    }

    private void FreeLivingThingsSoon() => shakeAndFreeLivingThingsRoutine ??= Start(Escape.Tremble(this, timeToShake, shakeAmount, FinishFreeingLivingThings));

    /// <summary>
    /// Called when the trembling ends, but others may call it sooner; the flag makes any further
    /// call do nothing.
    /// </summary>
    public void FinishFreeingLivingThings()
    {
        if (!needsToFreeLivingThings) return;

        // Lowered before the escape, so that nothing set off by it can free them twice.
        needsToFreeLivingThings = false;
        Escape.Free(WorldItem, livingThingsWithinPie, livingThingsPoofOutEffect);
    }

    // ---- name ----
    public void ApplyContentsAffix()
    {
        string name = dish;
        // Kinds are counted, not pieces, and a kind on both lists counts as a vegetable only.
        int veggies = contentsItem.Contents.Count(veggieWIDs.Contains), meats = contentsItem.Contents.Count(k => !veggieWIDs.Contains(k) && meatWIDs.Contains(k));
        // It takes two kinds of a sort to be named: two vegetables and one meat make a "Veggie
        // Pie", two of each a "Meat & Veggie Pie", and one of each just a "Pie".
        if (veggies > 1 || meats > 1) name = veggies < 2 ? $"Meat {name}" : meats < 2 ? $"Veggie {name}" : $"Meat & Veggie {name}";

        WorldItem.RemoveOverrideDescription(this, evaluate: contentsItem.NumContents == 0);
        if (contentsItem.NumContents > 0)
            WorldItem.AddOverrideDescription($"A delicious {name} made of {contentsItem.ListInWords()}{(contentsItem.NumContents > 1 ? "." : "")}", this);
        // Set even when there are no contents, so an empty slice still bears the name of its dish.
        WorldItem.SetNameAffix(new AffixAndType(name, NameAffixes.Name), this);
    }
}
