/*
 * Turns what lies in the oven's zone into one pie slice. Turning the dial to its upper end behind
 * a locked door starts Bake, which melts ice, takes the ingredients out of the world, has
 * MakeSlice build the slice and then counts the time down. FinishBaking ends a bake, whether its
 * time ran out or the oven was disabled, and announces the slice, which stays disabled until the
 * door opens. A bake counts as running while bakingRoutine is set, and the door and dial handlers
 * go by that. Recipe and RecipeIngredient choose the result, and BrainControlledModule_PieOven
 * waits on the oven.
 */
using System.Collections;
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Bakes whatever is shut up in it: into what the first fitting recipe says, with the rest on top.</summary>
public partial class RecipeOven : CookingStation
{
    private const float CrackedDoorValue = 0.99f;
    private static readonly PropertyName emissionColorPropID = "_EmissionColor";

    // Tried in turn.
    [Authored] private Recipe[] recipes = [];
    /// <summary>
    /// Used when no recipe fits. Like a recipe's output it must carry a PieSliceItem, since
    /// MakeSlice calls Setup on that.
    /// </summary>
    [Authored] private SceneObject fallbackResultItem;
    [Authored] private PickupableItemCollectionZone collectionZone;

    /// <summary>Both are shut, and on, at their upper end.</summary>
    [Authored] private GrabbableHinge doorHinge, bakeDial;
    [Authored] private ParticleSystem bakingParticleSystem;
    [Authored] private Transform recipeResultSpot;
    [Authored] private AttachPoint resultAttachPoint;
    [Authored] private AttachRelationData resultAttachRelation;
    [Authored] private bool useResultAttachPoint;

    // Seconds.
    [Authored] private float bakeDuration = 5f, tweenColorsTime = 0.35f;
    [Authored] private SceneObject bakingLight, doorOpenLight;
    [Authored] private Text bakeStatusLabel;
    [Authored] private SoundClip bakeBeginSound, bakeSizzleSound, bakeCompleteSound, bakeFailSound;
    [Authored] private Curve bakeSizzleFadeOutCurve = Curve.Line(0f, 1f, 1f, 0f);

    // The oven's glow, and its window.
    [Authored] private MeshRenderer ovenEdge, ovenGlass;
    [Authored] private Color ovenOffEdgeEmission = Color.Black, ovenOnEdgeEmission = new(1f, 0f, 0f);
    [Authored] private Color ovenOffGlassColor = Color.Black, ovenOnGlassColor = new(0.5f, 0f, 0f);

    // For an oven whose rack comes out with its door.
    [Authored] private PieOvenContentsMover pieOvenContentsMover;
    [Authored] private AnimateBasedOnHinge animateBasedOnHinge;

    /// <summary>They are cooked, and stay what they are.</summary>
    [Authored] private List<WorldItemData> itemsToNotUseAsIngredients = [];
    [Authored] private WorldItemData[] itemsToForciblyMelt = [];
    [Authored] private bool startOpen = true;

    private readonly PropertyBlock look = new();
    private bool isCrackedOpenOrMore;
    private Routine bakingRoutine, tweenColorsRoutine;
    private AudioSourceHelper sizzleLoop;
    /// <summary>
    /// pieSlice is the running bake's and is cleared at its end; pieSliceInOven waits for the door.
    /// Once MakeSlice is through, both point to the same slice.
    /// </summary>
    private PieSliceItem pieSlice, pieSliceInOven;

    /// <summary>A bake that made a slice has ended.</summary>
    public event Action<RecipeOven, PieSliceItem> OnCreatedPieSlice;

    // ---- life ----
    protected override void OnCreated() => isCrackedOpenOrMore = startOpen;

    protected override void OnEnabled()
    {
        if (animateBasedOnHinge != null) animateBasedOnHinge.Enabled = true;
        SetColors(isOn: false, 1f);
        bakingLight.SetActive(false);
        doorOpenLight.SetActive(true);
        ShowStatus(isCrackedOpenOrMore ? "CLOSE DOOR" : "READY");
        doorHinge.OnUpperLocked += Door_OnShut;
        doorHinge.OnUpperUnlocked += Door_OnOpened;
        doorHinge.OnAxisValueChanged += Door_OnMoved;
        bakeDial.OnUpperLocked += Dial_OnTurned;
        collectionZone.OnPropertyItemEntered += HoldBack;
    }

    protected override void OnDisabled()
    {
        doorHinge.OnUpperLocked -= Door_OnShut;
        doorHinge.OnUpperUnlocked -= Door_OnOpened;
        doorHinge.OnAxisValueChanged -= Door_OnMoved;
        bakeDial.OnUpperLocked -= Dial_OnTurned;
        collectionZone.OnPropertyItemEntered -= HoldBack;
        // The handlers are off by now, so the dial that FinishBaking turns back cannot call in
        // here. A slice that is already complete is announced without the rest of the countdown.
        if (bakingRoutine is not null) FinishBaking();
    }

    // ---- door ----
    private void Door_OnShut(GrabbableHinge hinge, bool isInitial)
    {
        isCrackedOpenOrMore = false;
        ShowStatus("READY");
        // Items loaded before the door came in while it was not locked, and HoldBack passed them
        // over, so they are looked at again. Later ones come through the zone's event.
        if (hinge.IsBeingRestored) collectionZone.CollectionList.ForEach(HoldBack);
    }

    /// <summary>Only a loaded game puts a slice behind a shut door, before or after the door itself: it waits there, as it did.</summary>
    private void HoldBack(PickupableItem item)
    {
        // One slice is held at most. During a bake nothing is held here, as MakeSlice sets the
        // field itself.
        if (!doorHinge.IsUpperLocked || bakingRoutine is not null || pieSliceInOven != null || !item.TryGet(out PieSliceItem slice)) return;

        slice.Enabled = false;
        pieSliceInOven = slice;
    }

    private void Door_OnOpened(GrabbableHinge hinge)
    {
        if (pieSliceInOven != null) pieSliceInOven.Enabled = true; // what lives in it frees itself now
        pieSliceInOven = null;
    }

    private void Door_OnMoved(LimitedIndirectGrabbableController hinge)
    {
        bool isOpen = hinge.NormalizedAxisValue < CrackedDoorValue;
        // The countdown has the label during a bake, so a moving door must not write over it.
        if (isOpen == isCrackedOpenOrMore || bakingRoutine is not null) return;

        isCrackedOpenOrMore = isOpen;
        ShowStatus(isOpen ? "CLOSE DOOR" : "READY");
    }

    private void ShowStatus(string text) => bakeStatusLabel.Value = text;

    // ---- baking ----
    private void Dial_OnTurned(GrabbableHinge dial, bool isInitial)
    {
        if (isInitial)
        {
            ResetDial(); // saved while it baked
            return;
        }
        if (doorHinge.IsUpperLocked)
        {
            bakingRoutine ??= Start(Bake());
            return;
        }
        Play(bakeFailSound);
        dial.Get<GrabbableItem>()?.LeaveHand(applyReleaseForces: true);
        ResetDial();
    }

    private void ResetDial()
    {
        bakeDial.Unlock(applyForce: true);
        bakeDial.SetNormalizedAxisValue(0f);
    }

    private IEnumerator Bake()
    {
        Begin();
        MeltAndPartLivingThings();
        // What melted or came loose gets a frame to leave or enter the zone before TakeIngredients
        // reads it.
        yield return null;

        var ingredients = TakeIngredients();
        // With no ingredients there is no slice, yet the bake runs its time and ends as usual,
        // with nothing to announce.
        if (ingredients.Count > 0)
        {
            bool isMade = false;
            try
            {
                yield return MakeSlice(ingredients);
                isMade = true;
            }
            finally
            {
                // Reached with isMade still false when MakeSlice is broken off. The ingredients
                // have been put aside but not destroyed, so they can still return.
                if (!isMade) GiveBack(ingredients);
            }
            foreach (var item in ingredients)
                if (!LivingThingController.IsLivingThing(item)) Destroy(item.SceneObject);
        }
        // The clock starts after the slice is laid out, so that time adds to bakeDuration. With
        // 4.2 seconds left the label rounds up to 0:05; the last fraction reads 0:01.
        for (float left = bakeDuration; left > 0f; left -= Time.Delta)
        {
            ShowStatus(MathF.Ceiling(left).ToString("0:00", CultureInfo.InvariantCulture));
            yield return null;
        }
        FinishBaking();
    }

    private void Begin()
    {
        bakingLight.SetActive(true);
        doorOpenLight.SetActive(false);
        bakingParticleSystem.Play();
        SetHandles(areUsable: false);
        TweenColors(isOn: true);
        Play(bakeBeginSound);
        if (bakeSizzleSound == null || !AudioManager.Instance) return;

        sizzleLoop = AudioManager.Instance.PlayLooping(bakeSizzleSound, collectionZone.Transform);
        if (sizzleLoop != null) sizzleLoop.ApplyVolumeCurve(bakeSizzleFadeOutCurve, bakeDuration);
    }

    private void SetHandles(bool areUsable) => doorHinge.Get<GrabbableItem>().Enabled = bakeDial.Get<GrabbableItem>().Enabled = areUsable;

    private void MeltAndPartLivingThings()
    {
        // Loops over a copy, since melting and detaching can change the zone's own list on the
        // way.
        foreach (var item in collectionZone.CollectionList.ToArray())
        {
            LivingThingController.DetachLivingThingsInChildren(item.PhysicsItem);
            if (item.WorldItem.GetPropertyItem<MeltableItem>() is { } ice
                && (ice.MeltingPointCelsius <= TemperatureManager.ROOM_TEMPERATURE_CELSIUS || Array.IndexOf(itemsToForciblyMelt, item.WorldItem.Data) >= 0))
            {
                ice.Melt(immediate: true);
            }
        }
    }

    private List<WorldItem> TakeIngredients()
    {
        var ingredients = new List<WorldItem>();
        if (pieOvenContentsMover != null) pieOvenContentsMover.ClearIgnoreItemsList();
        foreach (var item in collectionZone.CollectionList.ToArray())
        {
            if (!itemsToNotUseAsIngredients.Contains(item.WorldItem.Data))
            {
                ingredients.Add(item.WorldItem);
                if (pieOvenContentsMover != null) pieOvenContentsMover.AddPickupableItemToIgnoreList(item);
                item.WorldItem.PutAside();
            }
            else if (item.WorldItem.GetPropertyItem<CookableItem>() is { } food)
            {
                // One step for a bake: raw becomes cooked, cooked becomes burned. A thing without
                // a CookableItem stays as it was.
                if (food.IsCooked) food.IsBurned = true;
                else food.IsCooked = true;
            }
        }
        return ingredients;
    }

    /// <summary>A tomato on bread is a sandwich, and yet all that a pizza needs. Sauce has no slices.</summary>
    private static IEnumerable<WorldItem> SlicesOf(WorldItem item) => item.GetPropertyItem<SandwichItem>() is { } sandwich
        ? sandwich.GetAllSlices().Where(static s => s.SliceType != SandwichSliceType.Splat).Select(static s => s.WorldItem) : [item];

    private void GiveBack(List<WorldItem> ingredients)
    {
        // The slice may be half laid out, so it goes before the ingredients return. Clearing the
        // field keeps FinishBaking from announcing it.
        if (pieSlice != null) Destroy(pieSlice.SceneObject);
        pieSlice = null;
        foreach (var item in ingredients) item.PutIntoWorld();
    }

    private IEnumerator MakeSlice(List<WorldItem> ingredients)
    {
        // The fallback gets the ingredients whole, a sandwich included; a fitting recipe passes on
        // what it left over, with sandwiches split into slices.
        var (template, toppings) = (fallbackResultItem, ingredients.ToArray());
        var slices = ingredients.SelectMany(SlicesOf).ToList();
        foreach (var recipe in recipes)
        {
            // The first fit wins, so a recipe with few needs hides a stricter one that stands
            // after it.
            if (!recipe.MatchesIngredientList(slices, out var left)) continue;

            (template, toppings) = (recipe.OutputPrefab, left);
            break;
        }
        var result = SpawnUtils.SpawnFromTemplate(template, recipeResultSpot.Position, recipeResultSpot.Rotation, this.GetTransientSceneRoot());
        var unfinished = result.Add<LaidOutAnew>(); // a game that is saved before it is ready has what it is made of
        if (useResultAttachPoint && resultAttachPoint != null && resultAttachRelation != null && resultAttachPoint.HasAllowedRelation(resultAttachRelation))
            foreach (var point in result.AllBelow<AttachPoint>())
                if (point.HasAllowedRelation(resultAttachRelation)) point.ForceAttachTo(resultAttachPoint, playEffects: true, mute: false);
        // Set before the wait, so that GiveBack can find a slice whose Setup was broken off.
        pieSlice = result.Get<PieSliceItem>();
        yield return pieSlice.Setup(toppings);

        Destroy(unfinished);
        pieSlice.Enabled = false;
        pieSliceInOven = pieSlice;
    }

    private void FinishBaking()
    {
        // Called from the end of Bake and from OnDisabled. The routine is stopped first, so that
        // no step of the countdown can write over DONE.
        Stop(bakingRoutine);
        bakingRoutine = null;
        if (pieSlice != null)
        {
            OnCreatedPieSlice?.Invoke(this, pieSlice);
            ReportMade(pieSlice.WorldItem);
        }
        pieSlice = null;
        if (sizzleLoop != null) sizzleLoop.Stop();
        sizzleLoop = null;
        Play(bakeCompleteSound);
        TweenColors(isOn: false);
        bakingLight.SetActive(false);
        doorOpenLight.SetActive(true);
        ShowStatus("DONE");
        bakingParticleSystem.Stop();
        SetHandles(areUsable: true);
        ResetDial();
    }

    private void Play(SoundClip clip)
    {
        if (clip != null) AudioManager.Instance?.Play(clip, bakeDial.Transform.Position);
    }

    // ---- glow ----
    private void TweenColors(bool isOn)
    {
        // A tween still under way is stopped, or two would set the colors against each other. An
        // oven that is not active runs no tween and gets the end colors at once.
        Stop(tweenColorsRoutine);
        if (IsActive) tweenColorsRoutine = Start(TweenColorsAsync(isOn));
        else SetColors(isOn, 1f);
    }

    private IEnumerator TweenColorsAsync(bool isOn)
    {
        yield return Wait.Over(tweenColorsTime, way => SetColors(isOn, way));
    }

    private void SetColors(bool isOn, float way)
    {
        // Turning on runs the heat up, turning off runs it down: a quarter of the way off gives
        // 0.75, which with the default colors makes the edge (0.75, 0, 0) and the glass (0.375, 0,
        // 0).
        float heat = isOn ? way : 1f - way;
        look.SetColor(emissionColorPropID, Color.Lerp(ovenOffEdgeEmission, ovenOnEdgeEmission, heat));
        ovenEdge.SetPropertyBlock(look);
        ovenGlass.Tint = Color.Lerp(ovenOffGlassColor, ovenOnGlassColor, heat);
    }
}

/// <summary>One of several kinds will do.</summary>
public class RecipeIngredient
{
    [Authored] private WorldItemData[] possibleWIDs = [];

    /// <summary>
    /// The item's kind is asked whether it counts as a listed one, not the other way round. An
    /// empty list matches nothing, so its recipe cannot be completed.
    /// </summary>
    public bool Matches(WorldItemData kind) => Array.Exists(possibleWIDs, kind.IsConsideredAs);
}

public class Recipe
{
    [Authored] private RecipeIngredient[] requiredIngredients = [];
    [Authored] private SceneObject outputPrefab;

    public SceneObject OutputPrefab => outputPrefab;

    /// <summary>Each ingredient takes all items of its kinds; what is left goes on top.</summary>
    public bool MatchesIngredientList(List<WorldItem> inputs, out WorldItem[] toppings)
    {
        // Works on a copy, because RemoveAll eats into it and the caller tries the next recipe
        // with the same list.
        var left = new List<WorldItem>(inputs);
        // Needs are served in order. With dough and cheese needed, one dough, two cheeses and a
        // tomato leave the tomato as topping. If two needs share a kind, the first takes all of it
        // and the second may find nothing. A recipe without needs fits any input.
        bool isComplete = Array.TrueForAll(requiredIngredients, ingredient => left.RemoveAll(i => ingredient.Matches(i.Data)) > 0);
        toppings = isComplete ? [.. left] : [];
        return isComplete;
    }
}

/// <summary>Lets brains wait for a pie.</summary>
public class BrainControlledModule_PieOven : BrainControlledModule_CookingStation
{
    [Authored] private RecipeOven pieOven;

    public void WaitForMadePieWithCondition(QuillfenVR.Brain.BrainEffectInstance effect, PropertyItemCondition condition = null) =>
        WaitFor(effect, pieOven, new(condition));
    public void WaitForMadePieWithConditionList(QuillfenVR.Brain.BrainEffectInstance effect, PropertyItemConditionParameterList conditions = null) =>
        WaitFor(effect, pieOven, conditions);
}
