/*
 * Holds a real item, switched off and parented to the packet, and swaps the two when water
 * arrives. PackFood takes the item in, prints its picture on the label and records its state for
 * saving; loading rebuilds the item from that state and packs it again. Particles, the packet's
 * own buoyancy, the buoyancy of whatever it hangs on, and the escape of a living thing all end in
 * Rehydrate, which works only once. The escape runs only while the packet is enabled and hangs on
 * nothing.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>A flat packet with a whole item inside, and its picture on it. Water brings the item back.</summary>
public class DehydratedFoodItem : PropertyItem
{
    private const int IconSize = 256;
    private static readonly Color Paper = new(1f, 0.95f, 0.84f);
    private const float ShareOfIcon = 0.9f, TimeToShake = 1.5f, ShakeAmount = 0.01f;

    [Authored] private BuoyancyBodyController buoyancyController;
    [Authored] private ParticleImpactZone particleImpactZone;
    [Authored] private EdibleItem edibleItem;
    [Authored] private CookableItem cookableItem;
    [Authored] private AttachItem attachItem;

    /// <summary>Shows the picture.</summary>
    [Authored] private MeshRenderer label;

    /// <summary>What the picture is printed on after too long in the heat.</summary>
    [Authored] private Material defaultCookedMaterial, defaultBurnedMaterial;
    [Authored] private OneShotEffect hydrate1FX;

    /// <summary>
    /// The saved form of packedItem, from which loading makes the item again.
    /// </summary>
    [SaveAndLoad] private WorldItemState dehydratedItemState;
    [SaveAndLoad] private bool containsLivingThing;
    private WorldItem packedItem;
    /// <summary>
    /// The buoyancy of what the packet hangs on, listened to only while it hangs there.
    /// </summary>
    private BuoyancyBodyController carrier;
    private Texture icon;

    /// <summary>The label raw, cooked and burned.</summary>
    private Material[] materials;
    /// <summary>
    /// Set once and never taken back; it keeps several wet events from bringing out the item twice.
    /// </summary>
    private bool hydrated;
    private Routine livingThingEscapeRoutine;

    public WorldItemState DehydratedItemState => dehydratedItemState;
    public WorldItem PackedItem => packedItem;

    // ---- life ----
    protected override void FlexibleAwake() => materials = [new Material(Shader.Unlit), CopyOf(defaultCookedMaterial), CopyOf(defaultBurnedMaterial)];
    /// <summary>
    /// Copies, because PackFood writes this packet's picture into them; the authored materials are
    /// shared and would show it on other packets too.
    /// </summary>
    private static Material CopyOf(Material material) => material == null ? null : new Material(material);

    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (cookableItem != null)
        {
            cookableItem.OnCooked += Cookable_OnChanged;
            cookableItem.OnBurned += Cookable_OnChanged;
        }
        particleImpactZone.OnAnyParticleAppliedUpdate += Fluid_OnArrived;
        if (buoyancyController != null) buoyancyController.OnUnderwaterStateChange += Buoyancy_OnStateChange;
        attachItem.OnAttachedToParent += AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent += AttachItem_OnDetachedFromParent;
        // A packet may be enabled with its living thing already inside and nothing holding it, and
        // then no detachment would set off the escape.
        EscapeIfLoose();
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (cookableItem is not null)
        {
            cookableItem.OnCooked -= Cookable_OnChanged;
            cookableItem.OnBurned -= Cookable_OnChanged;
        }
        particleImpactZone.OnAnyParticleAppliedUpdate -= Fluid_OnArrived;
        if (buoyancyController is not null) buoyancyController.OnUnderwaterStateChange -= Buoyancy_OnStateChange;
        attachItem.OnAttachedToParent -= AttachItem_OnAttachedToParent;
        attachItem.OnDetachedFromParent -= AttachItem_OnDetachedFromParent;
        ForgetCarrier();
        // EscapeIfLoose starts nothing while a handle is set, so it is cleared for the next
        // enabling.
        livingThingEscapeRoutine = null;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        // The picture and the material copies were made for this packet alone, so it must also
        // destroy them.
        if (icon is not null) DestroyNow(icon);
        foreach (var copy in materials)
            if (copy is not null) DestroyNow(copy);
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        // Loading takes the same way as first packing, so picture, name and colour are made anew
        // and not saved here.
        if (dehydratedItemState?.InstantiateItemFromSerializedInfo(Transform.Position, Transform.Rotation, Transform) is { } item) PackFood(item);
    }

    // ---- packing ----
    public void PackFood(WorldItem item)
    {
        packedItem = item;
        // The photograph is taken while the item is still active and not yet inside the packet.
        icon = RenderIcon(item, IconSize);
        // Packing may come before the packet has woken, and the materials filled in below are made
        // on waking.
        AwakeIfNeeded();
        foreach (var material in materials)
            if (material is not null) material.MainTexture = icon;
        ShowDoneness();
        // Colour and name are kept under this packet as their key; the old ones go first so that
        // packing again doesn't stack them.
        WorldItem.RemoveOverrideColor(this);
        WorldItem.AddOverrideColor(item.OverallColor, this);
        WorldItem.RemoveNameAffixes(this, evaluate: false);
        WorldItem.AddNameAffixes(this, [new AffixAndType(item.ItemName, NameAffixes.Name), new AffixAndType("Dehydrated", NameAffixes.Dehydrated)]);
        if (WorldItem.GetPropertyItem<ColorableItem>() is { } colorable)
        {
            colorable.SetDefaultColor(item.OverallColor);
            colorable.ChangeColor(item.OverallColor);
        }
        WorldItem.GetPropertyItem<ContentsItem>().AddContent(item.Data);
        // Recorded before the item is frozen, parented and switched off below, so that the saved
        // state describes it as it was handed over.
        dehydratedItemState = item.BuildWorldItemState(representsInstance: true);
        containsLivingThing = LivingThingController.HasLivingThingInChildren(item.GetPropertyItem<PhysicsItem>());
        if (containsLivingThing && Get<LivingThingController>() == null) SceneObject.Add<LivingThingController>();
        if (item.GetPropertyItem<CritterController>() is { } critter) critter.ForceFrozenState();
        item.Transform.SetParent(Transform);
        item.SceneObject.SetActive(false);
        StateChanged();
        // Enabling may have come before the packet was known to hold a living thing, so it is
        // checked again.
        EscapeIfLoose();
    }

    private void Cookable_OnChanged(CookableItem food) => ShowDoneness();

    private void ShowDoneness()
    {
        // An index into materials. Burned is asked first, so an item both cooked and burned gives
        // 2, not 1.
        int doneness = cookableItem == null ? 0 : cookableItem.IsBurned ? 2 : cookableItem.IsCooked ? 1 : 0;
        // Where no material was authored for this stage, the label keeps the one it has.
        if (materials[doneness] is { } material) label.SharedMaterial = material;
    }

    public static Texture RenderIcon(WorldItem item, int textureSize)
    {
        var picture = ItemPhotographer.Shoot(item, textureSize, withBack: false, ShareOfIcon, "Physics bounds of physics item are invalid.");
        picture.Read();
        var copy = new Texture(textureSize, textureSize) { Wrap = TextureWrap.Clamp };
        picture.Bytes.CopyTo(copy.Bytes);
        LayOnPaper(copy.Bytes);
        copy.Apply();
        // Given back only after its bytes have been copied; from then on the copy belongs to the
        // caller.
        RenderTarget.GiveBack(picture);
        return copy;
    }

    private static void LayOnPaper(Span<byte> pixels)
    {
        // Four bytes a pixel, the last being alpha. The paper fills what alpha leaves free and the
        // colour is added as it stands, so it must already be weighted by alpha. An empty pixel 0,
        // 0, 0, 0 becomes 255, 242, 214, 255. With alpha 155 and red 80, 100 is free and red
        // becomes 180.
        for (int i = 0; i < pixels.Length; i += 4)
        {
            int free = 255 - pixels[i + 3];
            pixels[i] = (byte)Math.Min(pixels[i] + (free * Paper.r), 255f);
            pixels[i + 1] = (byte)Math.Min(pixels[i + 1] + (free * Paper.g), 255f);
            pixels[i + 2] = (byte)Math.Min(pixels[i + 2] + (free * Paper.b), 255f);
            pixels[i + 3] = 255;
        }
    }

    // ---- water ----
    private void Fluid_OnArrived(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams impact) => Rehydrate();

    private void Buoyancy_OnStateChange(BuoyancyBodyController body)
    {
        // The event tells of a change, not of its direction, so the packet must be asked whether
        // it is wet at all.
        if (body.IsAnyPercentageUnderwater) Rehydrate();
    }

    /// <summary>What it hangs on may go under water with it. Whoever lives in it waits there.</summary>
    private void AttachItem_OnAttachedToParent(AttachItem item, Attachment attachment)
    {
        // Being attached cancels an escape under way. The cleared handle lets a new one start
        // after detachment.
        Stop(livingThingEscapeRoutine);
        livingThingEscapeRoutine = null;
        var parent = attachment.ParentItem.WorldItem;
        carrier = parent.GetPropertyItem<BuoyancyBodyController>();
        if (carrier == null && parent.PickupableItem != null) carrier = parent.SceneObject.Add<BuoyancyBodyController>(); // the water would add one too late
        if (carrier != null) carrier.OnUnderwaterStateChange += Carrier_OnStateChange;
    }

    private void ForgetCarrier()
    {
        if (carrier is not null) carrier.OnUnderwaterStateChange -= Carrier_OnStateChange;
        carrier = null;
    }

    private void Carrier_OnStateChange(BuoyancyBodyController body)
    {
        // The carrier may be only partly under water. The packet's own height decides: at 1.2
        // above water that stands at 1.0 it stays dry, though the carrier's lower end is wet.
        if (body.IsAnyPercentageUnderwater && body.ActiveFluidArea.Alive is { } water && Transform.Position.y < water.SurfaceHeight) Rehydrate();
    }

    /// <summary>The item is back where the packet was, as bitten and as well done as that. None when the packet is used up.</summary>
    public WorldItem Rehydrate()
    {
        // Null also tells a caller that nothing came out this time, either because it already has
        // or because nothing was packed.
        if (hydrated || packedItem == null) return null;

        // Set before the detachment below, whose event reaches EscapeIfLoose and would otherwise
        // start an escape for an item already on its way out.
        hydrated = true;
        var item = packedItem;
        // Read now, because detaching ends the link that both come from.
        var (place, relation) = (attachItem.ParentPoint, attachItem.ParentAttachment?.RelationData);
        attachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: true); // what else is piled up there stays
        // Bites taken from the packet are carried over one by one, but at least one is left. Three
        // bites on a packet whose item has 3 go from 3 to 2 to 1 and stop there.
        if (edibleItem != null && item.GetPropertyItem<EdibleItem>() is { } food)
            for (int i = 0; i < edibleItem.NumberOfBitesTaken && food.NumOfBitesRemaining > 1; i++)
                food.TakeBiteWithDesiredNumberOfBitesRemaining(food.NumOfBitesRemaining - 1, null);
        if (cookableItem != null && item.GetPropertyItem<CookableItem>() is { } cookable)
            (cookable.IsCooked, cookable.IsBurned) = (cookableItem.IsCooked, cookableItem.IsBurned);

        // Taken out from under the packet first, so that it doesn't share the packet's fate.
        item.Transform.SetParent(this.GetTransientSceneRoot());
        item.Transform.SetPose(Transform.Position, Transform.Rotation);
        item.SceneObject.SetActive(true);
        if (hydrate1FX != null) OneShotEffectManager.Instance?.PlayEffect(hydrate1FX, Transform.Position);
        // A packet that hung somewhere hands its place to the item, if the item can be attached in
        // the same relation. Otherwise the item stays loose where the packet was.
        if (place != null && relation != null)
            AttachItemAssimilator.Assimilate(item, [relation], AttachItemAssimilationMode.NeedsAllRelations)?.ForceAttachTo(place, playEffects: false, mute: true);
        // Comes last, as the steps above still read the packet's position, bites and doneness.
        Escape.Replace(WorldItem, item);
        return item;
    }

    // ---- a living thing inside ----
    private void AttachItem_OnDetachedFromParent(AttachItem item, Attachment attachment)
    {
        ForgetCarrier();
        EscapeIfLoose();
    }

    private void EscapeIfLoose()
    {
        // Called from several places, so it checks everything itself. The handle keeps a second
        // call from starting a second escape.
        if (containsLivingThing
            && !hydrated
            && IsActive
            && livingThingEscapeRoutine is null
            && !attachItem.HasParent)
        {
            livingThingEscapeRoutine = Start(EscapeAsync());
        }
    }

    private IEnumerator EscapeAsync()
    {
        // A random wait of 0.1 to 1 second, then 1.5 seconds of trembling. Attaching the packet in
        // that time stops it; if water comes first, the later Rehydrate finds hydrated set and
        // does nothing.
        yield return Wait.Seconds(SharedRandom.Range(0.1f, 1f));
        yield return Escape.Tremble(this, TimeToShake, ShakeAmount, () => Rehydrate());
    }
}
