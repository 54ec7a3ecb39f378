/*
 * Counts fluid poured onto a hot dog and, once one kind reaches the needed amount, spawns a splat
 * of that kind on the stack. Pour adds up amountOfEachDataPoured and calls AddSplat unless
 * IsAmongTopSauces finds that sauce there already. A HotdogSplatController takes the fluid's data
 * as its item's own, which is how HasMintAndOil can find sauces by item name, and it destroys
 * itself when detached.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Sauce on a hot dog: once there is enough of one kind, a squirt of it lies on the sausage. No kind lies there twice in a row of sauces.</summary>
public class HotdogCondimentController : PropertyItem
{
    private static readonly string[] mintNames = ["mintsyrup", "IceCream_Mint", "IceCream_Mint_Slice"];
    private const string oilName = "cookingoilfluid";

    /// <summary>The hot dog's own.</summary>
    [Authored] private EdibleItem edibleItem;

    /// <summary>Each splat is the next of these, in turn.</summary>
    [Authored] private HotdogSplatController[] splatTemplates = [];
    [Authored] private AttachPoint stackAttachPoint;
    [Authored] private ParticleImpactZone particleImpactZone;

    /// <summary>Millilitres.</summary>
    [Authored] private float amountOfFluidNeededToSpawnCondiment = 10f;

    /// <summary>
    /// Saved, so the turn goes on after loading. With three templates it runs 0, 1, 2, 0; an empty
    /// array would make AddSplat throw.
    /// </summary>
    [SaveAndLoad] private int nextTemplate;
    private readonly Dictionary<WorldItemData, float> amountOfEachDataPoured = [];

    public AttachPoint StackAttachPoint => stackAttachPoint;

    public static bool HasMintAndOil(WorldItem item)
    {
        if (item.GetPropertyItem<HotdogBunController>() == null) return false;
        if (item.GetPropertyItem<HotdogCondimentController>() is not { } sauces)
        {
            Log.Error("We shouldn't ever get here! The hotdog bun is missing a component", item);
            return false;
        }
        var names = sauces.stackAttachPoint.AttachedPoints.ConvertAll(static p => p.AttachItem.WorldItem.Data.ItemName);
        return names.Exists(static n => mintNames.Contains(n, StringComparer.OrdinalIgnoreCase)) && names.Contains(oilName, StringComparer.OrdinalIgnoreCase);
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        particleImpactZone.OnSpecificParticleAppliedUpdate += Pour;
        stackAttachPoint.OnChildAttached += Stack_OnChildAttached;
    }

    protected override void OnStarted()
    {
        // Sauces already on the stack start at the full amount, so the next drop of one is judged
        // at once instead of after another 10 millilitres.
        for (int i = 0; i < stackAttachPoint.NumChildren; i++)
            if (SplatAt(i) is { } splat) amountOfEachDataPoured[splat.DataThisCondimentRepresents] = amountOfFluidNeededToSpawnCondiment;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        particleImpactZone.OnSpecificParticleAppliedUpdate -= Pour;
        stackAttachPoint.OnChildAttached -= Stack_OnChildAttached;
    }

    private void Stack_OnChildAttached(AttachPoint point, Attachment attachment)
    {
        // A splat starts the counting over for all sauces; a topping leaves the counts as they
        // are.
        if (attachment.ChildItem.WorldItem.GetPropertyItem<HotdogSplatController>() != null) amountOfEachDataPoured.Clear();
    }

    private HotdogSplatController SplatAt(int place) => stackAttachPoint.GetAttachedItem(place).WorldItem.GetPropertyItem<HotdogSplatController>();

    private void Pour(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 position)
    {
        // With 10 needed and drops of 4, the sums are 4, 8 and 12; the third makes a splat and the
        // extra 2 is not carried over. While the stack can't take a child the sum keeps growing,
        // and the first drop after that is enough.
        float poured = amountOfEachDataPoured.GetValueOrDefault(fluid) + amount;
        if (poured >= amountOfFluidNeededToSpawnCondiment && stackAttachPoint.IsFreeToBeParent)
        {
            if (!IsAmongTopSauces(fluid)) AddSplat(fluid);
            poured = 0f;
        }
        // Written after AddSplat, whose attaching may have cleared the table.
        amountOfEachDataPoured[fluid] = poured;
    }

    private bool IsAmongTopSauces(WorldItemData fluid)
    {
        // Looks from the top down to the first thing that isn't a splat. On mustard, onion,
        // ketchup, more ketchup is refused but mustard is allowed, since the onion ends the
        // search.
        for (int i = stackAttachPoint.NumChildren - 1; i >= 0 && SplatAt(i) is { } splat; i--)
            if (splat.DataThisCondimentRepresents == fluid) return true;
        return false;
    }

    private void AddSplat(WorldItemData fluid)
    {
        var splat = SpawnUtils.SpawnFromTemplate(splatTemplates[nextTemplate], stackAttachPoint.Transform.Position);
        nextTemplate = (nextTemplate + 1) % splatTemplates.Length;
        splat.SetThisCondimentType(fluid);
        if (MiscAudioDataManager.Instance) AudioManager.Instance?.Play(MiscAudioDataManager.Instance.GenericSplatSound, Transform, 0.5f);
        if (splat.WorldItem.GetPropertyItem<ColorableItem>() is { } colorable) colorable.ChangeColor(fluid.OverallColor);
        if (splat.WorldItem.GetPropertyItem<EdibleItem>() is { } edible)
        {
            // The new splat counts as bitten as far as what it will lie on, at most its own total:
            // 3 bites below and a total of 2 give 2. This must come before attaching, or
            // LastAttachedItem would be the splat itself.
            var like = stackAttachPoint.HasChildren ? stackAttachPoint.LastAttachedItem.WorldItem.GetPropertyItem<EdibleItem>() : edibleItem;
            edible.ForceNumBitesTaken(Math.Min(like != null ? like.NumberOfBitesTaken : 0, edible.TotalNumOfBites));
        }
        splat.AttachItem.ForceAttachTo(stackAttachPoint, playEffects: true, mute: false);
        StateChanged();
    }
}

/// <summary>A squirt of sauce on a hot dog. It bursts when it is pulled off.</summary>
public class HotdogSplatController : PropertyItem
{
    [Authored] private AttachItem attachItem;
    [Authored] private OneShotEffect destructionEffect;

    private WorldItemData dataThisCondimentRepresents;

    public AttachItem AttachItem => attachItem;

    [SaveAndLoad]
    public WorldItemData DataThisCondimentRepresents
    {
        get => dataThisCondimentRepresents;
        // Loading goes through here too, so the item's data is set again along with the field.
        set => SetThisCondimentType(value);
    }

    /// <summary>It counts as that sauce, and bears its name.</summary>
    public void SetThisCondimentType(WorldItemData kind)
    {
        if (kind == null) return;

        dataThisCondimentRepresents = kind;
        // A splat fresh from its template or still loading may not be awake, and WorldItem is used
        // next.
        AwakeIfNeeded();
        WorldItem.ManualSetData(kind);
        StateChanged();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
    }

    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        // Played through the manager, since the splat itself is destroyed right after.
        if (destructionEffect != null && OneShotEffectManager.Instance)
            OneShotEffectManager.Instance.PlayEffect(destructionEffect, Transform.Position, Transform.Rotation, WorldItem.Data.OverallColor);
        Destroy(SceneObject);
    }
}
