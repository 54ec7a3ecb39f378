/*
 * Dresses the bot at the asking of its brain and tells others when its clothes change. The clothes
 * themselves are handled by an outfit object, made on first use from the attach points and scales
 * set here; most methods pass work to it and then complete the effect they were given. A whole
 * costume goes through ChangeCostume, which notes the wish in wantedCostume until CostumeChanged
 * clears it. The waits look at a slot first, and otherwise listen to OnCostumePartChanged.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

// Changes clothes as its brain wants. What it wears is kept by its outfit.
public partial class Bot
{
    // Set in the template.
    [Authored] private AttachPoint glassesAttachPoint, leftMonocleAttachPoint, rightMonocleAttachPoint, hatAttachPoint, mouthAttachPoint;
    [Authored] private Vector3 glassesAttachDefaultScale = new(1.2f, 1.2f, 1.2f), monocleAttachDefaultScale = new(1.2f, 1.2f, 1.2f);
    [Authored] private Vector3 hatAttachDefaultScale = new(1.6f, 1.6f, 1.6f), mouthAttachDefaultScale = Vector3.One;

    /// <summary>Put on when the bot first wakes.</summary>
    [Authored] private BotCostumeData currentCostumeData;
    [Authored] private bool startInstantCostumeChange;

    /// <summary>Being put on. Who falls asleep while changing starts again on waking.</summary>
    private BotCostumeData wantedCostume;
    private Routine costumeChange;
    private WorldItemData defaultWID;

    public event Action<Bot> OnChangedCostume = delegate { };

    /// <summary>With what is there now; none when the slot was emptied.</summary>
    public event Action<BotCostumeSlotType, AttachItem> OnCostumePartChanged = delegate { };

    /// <summary>
    /// Made on the first read and kept, so the attach points, scales and body renderer must be set
    /// before anything asks for it. The right monocle is mirrored: a scale of (1.2, 1.2, 1.2)
    /// becomes (-1.2, 1.2, 1.2).
    /// </summary>
    public BotOutfit Outfit => field ??= new(this, Skin, bodyRenderer.Alive?.Transform, new()
    {
        [BotCostumeSlotType.Glasses] = (glassesAttachPoint, glassesAttachDefaultScale),
        [BotCostumeSlotType.LeftMonocle] = (leftMonocleAttachPoint, monocleAttachDefaultScale),
        [BotCostumeSlotType.RightMonocle] = (rightMonocleAttachPoint, MathUtils.SetX(monocleAttachDefaultScale, -monocleAttachDefaultScale.x)),
        [BotCostumeSlotType.Hat] = (hatAttachPoint, hatAttachDefaultScale),
        [BotCostumeSlotType.Mouth] = (mouthAttachPoint, mouthAttachDefaultScale),
    });

    private BotSkin Skin => field ??= new(faceController, bodyRenderer, screenGlowRenderer);

    /// <summary>The first costume, not always the present one.</summary>
    public BotCostumeData CurrentCostumeData => currentCostumeData;
    public BotCostumeData CostumeData => Outfit.Costume;

    /// <summary>A small portrait in the present costume.</summary>
    public Sprite BotCaptionIcon => Outfit.Portrait;
    public IReadOnlyDictionary<BotCostumeSlotType, List<Transform>> CurrentCostumePiecesBySlot => Outfit.PiecesBySlot;
    public IReadOnlyList<AttachPoint> AttachPointsOnBot => Outfit.AttachPoints;
    public AttachPoint GlassesAttachPoint => glassesAttachPoint;
    public AttachPoint LeftMonocleAttachPoint => leftMonocleAttachPoint;
    public AttachPoint RightMonocleAttachPoint => rightMonocleAttachPoint;
    public AttachPoint HatAttachPoint => hatAttachPoint;
    public AttachPoint MouthAttachPoint => mouthAttachPoint;

    private void PutOnFirstCostume()
    {
        // Must be read before a change of costume ends, since CostumeChanged overwrites the data
        // on the world item.
        defaultWID = worldItem.Data;
        // A costume already asked for goes before the first one.
        if (currentCostumeData == null || wantedCostume != null) return;

        // The usual way starts a routine, with no effect to complete. The instant way steps the
        // change by hand until it has no more steps, ignoring what it yields, so the bot is
        // dressed when this returns.
        if (!startInstantCostumeChange) ChangeCostume(null, currentCostumeData, playEffects: false);
        else for (var change = Outfit.PerformCostumeChange(currentCostumeData, playEffects: false, instant: true); change.MoveNext();) { }
    }

    internal void CostumeChanged()
    {
        if (!isForcingReplicaToBeHidden) ForceUpdateReplica();
        OnChangedCostume(this);
        // A costume with item data makes the bot count as that item; one without gives back the
        // data it had at the start. The outfit must have a costume by now.
        worldItem.ManualSetData(CostumeData.CostumeWID != null ? CostumeData.CostumeWID : defaultWID);
        wantedCostume = null;
    }

    internal void CostumePartChanged(BotCostumeSlotType slot, AttachItem part) => OnCostumePartChanged(slot, part);

    // ---- verbs ----

    public void ChangeCostume(BrainEffectInstance effect, BotCostumeData costume, bool playEffects = true)
    {
        Stop(costumeChange); // the latest wish counts
        // Noted even when the bot is inactive: no routine starts then, the effect completes at
        // once and the wish stays on record.
        wantedCostume = costume;
        if (SceneObject.ActiveInHierarchy) costumeChange = Start(ChangeAndTell(effect, costume, playEffects));
        else Complete(effect);
    }

    private IEnumerator ChangeAndTell(BrainEffectInstance effect, BotCostumeData costume, bool playEffects)
    {
        // The finally completes the effect when the change is over, and also if this routine is
        // disposed while it waits at the yield.
        try
        {
            yield return Outfit.PerformCostumeChange(costume, playEffects, instant: false);
        }
        finally
        {
            Complete(effect);
        }
    }

    public void RemoveCostumePiecesFromSlot(BrainEffectInstance effect, BotCostumeSlotType slot, BotCostumeRemovalMethod removalMethod)
    {
        Outfit.EmptySlot(slot, removalMethod, updateReplica: true, playEffects: true);
        Complete(effect);
    }

    public void AddCostumePiece(BrainEffectInstance effect, SceneObject piece, BotCostumeSlotType slot)
    {
        Outfit.AddCostumePiece(piece, slot, updateReplica: true, playEffects: true);
        Complete(effect);
    }

    /// <param name="part">This one of them, where it is no surprise.</param>
    public void RandomizeCostumePart(BrainEffectInstance effect, CostumePartCollection partCollection, CostumePartData part = null)
    {
        // A random part is drawn only if the caller named none. An empty collection leaves part
        // null.
        if (part == null && partCollection.parts.Length > 0) part = MathUtils.Random(partCollection.parts);
        // Room is made whatever the draw was, so a part without a prefab still clears the way and
        // then adds nothing.
        Outfit.MakeRoomFor(partCollection, playEffects: true);
        if (part != null && part.prefab != null) AddPieceToSlot(partCollection.Spawn(part), partCollection.SlotType, updateReplica: true, playEffects: true);
        Complete(effect);
    }

    /// <summary>Wears what it got last.</summary>
    public void AddCostumePieceFromInventory(BrainEffectInstance effect, BotCostumeSlotType slot, OneShotEffect oneShotEffect) =>
        WearNewest(effect, _ => slot, oneShotEffect);

    /// <summary>Puts on what was given last, wherever it fits.</summary>
    public void AddMysteryCostumePieceFromInventory(BrainEffectInstance effect, OneShotEffect oneShotEffect) => WearNewest(effect, Outfit.FindSlotFor, oneShotEffect);

    private void WearNewest(BrainEffectInstance effect, Func<WorldItem, BotCostumeSlotType?> findSlot, OneShotEffect oneShotEffect)
    {
        // Matches only when there is at least one item, and takes the last of the list. With an
        // empty inventory the effect just completes.
        if (inventoryController.CurrentInventory is [.., var newest])
        {
            // The position is read at each call, so the first effect plays where the item lies and
            // the second where it is after being put on. With no fitting slot both still play, and
            // the item isn't put on.
            Twinkle();
            if (findSlot(newest.WorldItem) is { } slot) AddPieceToSlot(newest.WorldItem.SceneObject, slot, updateReplica: true, playEffects: true);
            Twinkle();

            void Twinkle()
            {
                if (oneShotEffect != null) OneShotEffectManager.Instance.PlayEffect(oneShotEffect, newest.WorldItem.Transform.Position);
            }
        }
        Complete(effect);
    }

    public void AddPieceToSlot(SceneObject piece, BotCostumeSlotType slot, bool updateReplica, bool playEffects) =>
        Outfit.AddPieceToSlot(piece, slot, updateReplica, playEffects);

    public void RegisterCostumeAttachPoint(AttachPoint point) => Outfit.RegisterCostumeAttachPoint(point);
    public void UnregisterCostumeAttachPoint(AttachPoint point) => Outfit.UnregisterCostumeAttachPoint(point);
    public AttachPoint GetAttachPointWithinCostumeForItemAttachment(AttachPoint itemPoint) => Outfit.FindPointFor(itemPoint);

    // ---- waits ----

    public void WaitForAnyItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot) =>
        WaitForSlot(effect, slot, Outfit.Has(slot, static _ => true));

    public void WaitForItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot, WorldItemData wid) =>
        WaitForSlot(effect, slot, Outfit.Has(slot, k => k == wid), specificWID: wid);

    public void WaitForNotThisItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot, WorldItemData wid)
    {
        // An item without data doesn't count as another. With wid A, a slot holding B gives true,
        // one holding A or nothing gives false.
        bool wearsAnother = Outfit.Has(slot, k => k != null && k != wid);
        if (wearsAnother) Log.Info($"<color=green>Not equal to wid: </color>{wid.ItemName}", this);
        WaitForSlot(effect, slot, wearsAnother);
    }

    public void WaitForNoItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot) =>
        WaitForSlot(effect, slot, !Outfit.Has(slot, static _ => true), desiredState: false);

    /// <summary>
    /// The present state is checked first because the callback hears only later changes. It
    /// finishes on an event for its own slot, with or without an item as desiredState says. While
    /// it waits for an empty hat slot, a lost monocle changes nothing.
    /// </summary>
    private void WaitForSlot(BrainEffectInstance effect, BotCostumeSlotType slot, bool isSoAlready, bool desiredState = true, WorldItemData specificWID = null)
    {
        if (isSoAlready) Complete(effect);
        else RegisterCallback(new BrainCallback_BotCostumeState(effect, AutoUnregisterCallbackAndComplete, this, slot, desiredState, specificWID));
    }
}

/// <summary>Waits until a bot wears something, or nothing, in a slot.</summary>
public class BrainCallback_BotCostumeState : BrainCallback
{
    /// <param name="specificWID">None for anything.</param>
    public BrainCallback_BotCostumeState(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, Bot bot,
        BotCostumeSlotType slotType = BotCostumeSlotType.Hat, bool desiredState = true, WorldItemData specificWID = null) : base(effect, complete) =>
        Listen<Action<BotCostumeSlotType, AttachItem>>(
            (slot, item) =>
                FinishIf(slot == slotType && item != null == desiredState && (specificWID == null || !desiredState || item.WorldItem.Data == specificWID)),
            h => bot.OnCostumePartChanged += h, h => bot.OnCostumePartChanged -= h);
}
