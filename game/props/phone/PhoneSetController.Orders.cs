/*
 * Turns the guest's recorded answers in phoneChoices into food and sends it off. Each Make method
 * asks Chose about its own kind of choices, spawns the parts with Cook, and joins them into
 * sandwiches, hotdogs or a platter. Deliver then assimilates the finished meals and passes them to
 * MakeDelivery; the platter goes to MakeDelivery directly. MakeHotdog_Async is a routine that
 * takes several frames, while the other meals are made in one call.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

// The meals, made of what the guest has chosen. An answer that was given once counts, whatever came after it.
public partial class PhoneSetController
{
    private const int FewHotdogs = 5, ManyHotdogs = 10;

    /// <summary>Far above, until the cart is there.</summary>
    private static readonly Vector3 Kitchen = new(0f, 100f, 0f);

    [Authored] private SandwichSliceItem regularBottomBunPrefab, regularTopBunPrefab, pretzelBottomBunPrefab, pretzelTopBunPrefab, meatPattyPrefab, veggiePattyPrefab;
    /// <summary>
    /// baconPrefab serves twice: as a slice in the burger, and through its AttachItem on the
    /// platter.
    /// </summary>
    [Authored] private SandwichSliceItem cheddarSlicePrefab, swissSlicePrefab, lettuceSlicePrefab, baconPrefab;
    [Authored] private AttachItem regularHotdogBunPrefab, pretzelHotdogBunPrefab, hotdogWeinerPrefab;

    /// <summary>One for the sauce that was chosen, one for ketchup.</summary>
    [Authored] private HotdogSplatController[] hotdogSplatPrefabs = [];
    [Authored] private PancakeItem pancakePrefab;
    [Authored] private FoodAssortmentController assortmentPrefab;
    [Authored] private AttachItem eggPrefab, cornPrefab, breadPrefab, tomatoSlicePrefab, avocadoSlicePrefab;
    [Authored] private WorldItemData ketchupData, coolantData, mustardData, relishData, chocolateData, dirtData, syrupData, mayoData;

    /// <summary>
    /// Without a recorded answer of type T this is false, so the alternative after "Over" is made:
    /// a burger nobody was asked about gets the regular bun, veggie patty, coolant, swiss and
    /// bacon.
    /// </summary>
    private bool Chose<T>(Func<T, bool> choice) where T : PhoneOptionData.Choices => phoneChoices.OfType<T>().Any(choice);

    private T Cook<T>(T template) where T : Component => SpawnUtils.SpawnFromTemplate(template, Kitchen, parent: this.GetTransientSceneRoot());
    /// <summary>
    /// Sauce comes as a slice too, so it can stand in the ordered list between the spawned ones.
    /// </summary>
    private static SandwichSliceItem Squirt(WorldItemData sauce) =>
        SandwichManager.Instance.CreateSplat(sauce, targetRadius: 0f, numBitesTaken: 0, variantIndex: -1, SandwichFaceOrientation.Top, attachPoint: null).Get<SandwichSliceItem>();

    public void MakeBurger()
    {
        // Asked once for both halves, so that the buns match.
        bool isPretzel = Chose<BurgerPhoneOptionData.BurgerChoices>(static c => c.pretzelOverRegular);
        // The list runs from the bottom bun to the top bun; its order is the order of the stack.
        var burger = SandwichManager.Instance.CreateSandwichFromOrderedSlices([
            Cook(isPretzel ? pretzelBottomBunPrefab : regularBottomBunPrefab),
            Cook(Chose<BurgerPhoneOptionData.BurgerChoices>(static c => c.meatOverVeggie) ? meatPattyPrefab : veggiePattyPrefab),
            Squirt(Chose<BurgerPhoneOptionData.BurgerChoices>(static c => c.ketchupOverCoolant) ? ketchupData : coolantData),
            Cook(Chose<BurgerPhoneOptionData.BurgerChoices>(static c => c.cheddarOverSwiss) ? cheddarSlicePrefab : swissSlicePrefab),
            Cook(Chose<BurgerPhoneOptionData.BurgerChoices>(static c => c.lettuceOverBacon) ? lettuceSlicePrefab : baconPrefab),
            Cook(isPretzel ? pretzelTopBunPrefab : regularTopBunPrefab),
        ]);
        // Burning waits until the burger is put together, because the search starts at the burger
        // and goes down to its parts.
        if (Chose<BurgerPhoneOptionData.BurgerChoices>(static c => c.burntOverRaw))
            foreach (var food in burger.AllBelow<CookableItem>()) food.IsBurned = true;
        Deliver(burger.Get<AttachItem>());
    }

    public void MakePancake()
    {
        // The largest number answered wins, and the appended 1 is the floor: 2 and 4 give 4, while
        // 0 or no answer gives 1. Without it, Max would throw on an empty sequence.
        int count = phoneChoices.OfType<PancakePhoneOptionData.PancakeChoices>().Select(static c => c.numPancakes).Append(1).Max();
        var batter = Chose<PancakePhoneOptionData.PancakeChoices>(static c => c.chocolateOverDirt) ? chocolateData : dirtData;
        var slices = new List<SandwichSliceItem>();
        for (int i = 0; i < count; i++)
        {
            var pancake = Cook(pancakePrefab);
            pancake.SetWorldItemContents(batter);
            slices.Add(pancake.SliceItem);
        }
        // Added after the pancakes, so it ends the stack: three pancakes make four slices.
        slices.Add(Squirt(Chose<PancakePhoneOptionData.PancakeChoices>(static c => c.syrupOverMayo) ? syrupData : mayoData));

        var stack = SandwichManager.Instance.CreateSandwichFromOrderedSlices([.. slices]);
        // The bite is taken from the whole stack, so it has to wait until the slices are joined.
        if (Chose<PancakePhoneOptionData.PancakeChoices>(static c => c.somewhatEaten)) stack.Get<EdibleItem>().TakeBite(null);
        Deliver(stack.Get<AttachItem>());
    }

    /// <summary>One in each frame.</summary>
    public IEnumerator MakeHotdog_Async()
    {
        // All answers are read before the first yield. The routine goes on for 5 or 10 frames, and
        // lifting the handset again in that time empties phoneChoices.
        bool isPretzel = Chose<HotdogPhoneOptionData.HotdogChoices>(static c => c.pretzelOverRegular);
        var sauce = Chose<HotdogPhoneOptionData.HotdogChoices>(static c => c.mustardOverRelish) ? mustardData : relishData;
        bool isRaw = Chose<HotdogPhoneOptionData.HotdogChoices>(static c => c.rawOverCooked);
        // Has its full length from the start; places not yet reached are null, which Throw allows
        // for.
        var hotdogs = new AttachItem[Chose<HotdogPhoneOptionData.HotdogChoices>(static c => c.moreHotdogsOverFewer) ? ManyHotdogs : FewHotdogs];
        bool areDone = false;
        try
        {
            for (int i = 0; i < hotdogs.Length; i++)
            {
                // The bun carries the rest and goes into the array at once, so Throw finds it even
                // if a later step of this round fails.
                var bun = hotdogs[i] = Cook(isPretzel ? pretzelHotdogBunPrefab : regularHotdogBunPrefab);
                var sausage = Cook(hotdogWeinerPrefab);
                sausage.ForceAttachTo(bun, playEffects: false, mute: true);
                AddSauce(bun, hotdogSplatPrefabs[0], sauce);
                AddSauce(bun, hotdogSplatPrefabs[1], ketchupData);
                // Comes after the sausage is attached, since the search only reaches what is below
                // the bun.
                if (!isRaw)
                    foreach (var food in bun.AllBelow<CookableItem>()) food.IsBurned = true;
                yield return null;
            }
            areDone = true;
        }
        finally
        {
            // Also runs when an exception or the disposal of the iterator ends the loop early.
            // With three of ten made, those three are destroyed, and Deliver below isn't reached.
            if (!areDone) Throw(hotdogs); // nobody is there to eat them
        }
        Deliver(hotdogs);
    }

    /// <summary>
    /// One splat template serves for different sauces: both its colour and its condiment type are
    /// taken from kind.
    /// </summary>
    private void AddSauce(AttachItem bun, HotdogSplatController template, WorldItemData kind)
    {
        var splat = Cook(template);
        splat.WorldItem.GetPropertyItem<ColorableItem>().ChangeColor(kind.OverallColor);
        splat.SetThisCondimentType(kind);
        splat.AttachItem.ForceAttachTo(bun, playEffects: false, mute: true);
    }

    /// <summary>
    /// Fills four heaps with two pieces each, eight in all. The food stays attached to the platter,
    /// so this delivery isn't to be detached when done.
    /// </summary>
    public void MakeAssortment()
    {
        var platter = Cook(assortmentPrefab);
        Heap(0, Chose<AssortmentPhoneOptionData.AssortmentChoices>(static c => c.eggOverBacon) ? eggPrefab : baconPrefab.Get<AttachItem>());
        // Toast is the bread prefab with IsCooked set. With neither avocado nor corn chosen, heap
        // 1 holds toasted bread and heap 2 plain bread.
        if (Chose<AssortmentPhoneOptionData.AssortmentChoices>(static c => c.avocadoOverToast)) Heap(1, avocadoSlicePrefab);
        else Heap(1, breadPrefab, isCooked: true);
        Heap(2, Chose<AssortmentPhoneOptionData.AssortmentChoices>(static c => c.cornOverBread) ? cornPrefab : breadPrefab);
        Heap(3, tomatoSlicePrefab);
        MakeDelivery(detachWhenDone: false, [platter.HeapAttaches[0].AttachItem]);

        void Heap(int place, AttachItem template, bool isCooked = false)
        {
            for (int i = 0; i < 2; i++)
            {
                var food = Cook(template);
                if (isCooked) food.Get<CookableItem>().IsCooked = true;
                food.ForceAttachTo(platter.HeapAttaches[place], playEffects: false, mute: true);
            }
        }
    }

    /// <summary>
    /// Each meal is assimilated with deliveryAttachDatas first; then all go to MakeDelivery in a
    /// single call, so ten hotdogs are one delivery.
    /// </summary>
    private void Deliver(params AttachItem[] meals)
    {
        foreach (var meal in meals) AttachItemAssimilator.Assimilate(meal, deliveryAttachDatas, AttachItemAssimilationMode.NeedsAllRelations);
        MakeDelivery(detachWhenDone: true, meals);
    }

    /// <summary>
    /// Expects an array that may be only partly filled and skips the empty places.
    /// </summary>
    private static void Throw(AttachItem[] food)
    {
        foreach (var item in food)
            if (item) Destroy(item.SceneObject);
    }
}
