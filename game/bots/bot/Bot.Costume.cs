using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

// Dresses: a costume changes face, skin and size, and hangs accessories on the bot, where guests can hang others.
public partial class Bot
{
    private static readonly BotCostumeSlotType[] BotCostumeSlotTypeValues = Enum.GetValues<BotCostumeSlotType>();

    /// <summary>In the order in which they are put on.</summary>
    private static readonly BotCostumeSlotType[] AccessorySlots =
        [BotCostumeSlotType.Glasses, BotCostumeSlotType.LeftMonocle, BotCostumeSlotType.RightMonocle, BotCostumeSlotType.Hat, BotCostumeSlotType.Mouth];

    // Set in the template.
    [Authored] private AttachPoint glassesAttachPoint, leftMonocleAttachPoint, rightMonocleAttachPoint, hatAttachPoint, mouthAttachPoint;
    [Authored] private Vector3 glassesAttachDefaultScale = new(1.2f, 1.2f, 1.2f), monocleAttachDefaultScale = new(1.2f, 1.2f, 1.2f);
    [Authored] private Vector3 hatAttachDefaultScale = new(1.6f, 1.6f, 1.6f), mouthAttachDefaultScale = Vector3.One;

    /// <summary>Put on when the bot first wakes.</summary>
    [Authored] private BotCostumeData currentCostumeData;
    [Authored] private bool startInstantCostumeChange;

    private readonly Dictionary<BotCostumeSlotType, List<Transform>> currentCostumePiecesBySlot = [];
    private readonly List<AttachPoint> attachPointsOnBot = [];
    private BotCostumeData costumeData, portraitCostume;

    /// <summary>Being put on. Who falls asleep while changing starts again on waking.</summary>
    private BotCostumeData wantedCostume;
    private Routine costumeChange;
    private Sprite portrait;
    private BotSkin skin;
    private PreloadedCostume currentPreloadedCostume;
    private WorldItemData defaultWID;
    private bool doesCostumeRequirePhysicsSync, hearsAccessories;
    private float cachedOneDividedByCostumeDataMasterScale = 1f;

    public event Action<Bot> OnChangedCostume = delegate { };

    /// <summary>With what is there now; none when the slot was emptied.</summary>
    public event Action<BotCostumeSlotType, AttachItem> OnCostumePartChanged = delegate { };

    /// <summary>The first costume, not always the present one.</summary>
    public BotCostumeData CurrentCostumeData => currentCostumeData;
    public BotCostumeData CostumeData => costumeData;

    /// <summary>A small portrait in the present costume. It is drawn when it is first looked at, which takes a moment.</summary>
    public Sprite BotCaptionIcon => portrait ??= DrawPortrait();
    public IReadOnlyDictionary<BotCostumeSlotType, List<Transform>> CurrentCostumePiecesBySlot => currentCostumePiecesBySlot;
    public IReadOnlyList<AttachPoint> AttachPointsOnBot => attachPointsOnBot;
    public AttachPoint GlassesAttachPoint => glassesAttachPoint;
    public AttachPoint LeftMonocleAttachPoint => leftMonocleAttachPoint;
    public AttachPoint RightMonocleAttachPoint => rightMonocleAttachPoint;
    public AttachPoint HatAttachPoint => hatAttachPoint;
    public AttachPoint MouthAttachPoint => mouthAttachPoint;

    /// <summary>What keeps its size on a bot of any size.</summary>
    internal float InverseCostumeScale => cachedOneDividedByCostumeDataMasterScale;

    private void PutOnFirstCostume()
    {
        defaultWID = worldItem.Data;
        if (currentCostumeData == null || wantedCostume != null) return;

        if (!startInstantCostumeChange) ChangeCostume(null, currentCostumeData, playEffects: false);
        else for (var change = PerformCostumeChange(currentCostumeData, playEffects: false, instant: true); change.MoveNext();) { }
    }

    /// <summary>Points that nothing hangs on go back to their own size.</summary>
    private void ResetAccessoryPoints()
    {
        foreach (var slot in BotCostumeSlotTypeValues)
            if (PointOf(slot) is ({ HasChildren: false } point, var scale)) point.Transform.LocalScale = scale;
    }

    // ---- verbs ----

    public void ChangeCostume(BrainEffectInstance effect, BotCostumeData costume, bool playEffects = true)
    {
        Stop(costumeChange); // the latest wish counts
        wantedCostume = costume;
        if (SceneObject.ActiveInHierarchy) costumeChange = Start(ChangeAndTell(effect, costume, playEffects));
        else Complete(effect);
    }

    private IEnumerator ChangeAndTell(BrainEffectInstance effect, BotCostumeData costume, bool playEffects)
    {
        try
        {
            yield return PerformCostumeChange(costume, playEffects, instant: false);
        }
        finally
        {
            Complete(effect);
        }
    }

    public void RemoveCostumePiecesFromSlot(BrainEffectInstance effect, BotCostumeSlotType slot, BotCostumeRemovalMethod removalMethod)
    {
        EmptySlot(slot, removalMethod, updateReplica: true, playEffects: true);
        Complete(effect);
    }

    public void AddCostumePiece(BrainEffectInstance effect, SceneObject piece, BotCostumeSlotType slot)
    {
        AddCostumePiece(piece, slot, updateReplica: true, playEffects: true);
        Complete(effect);
    }

    /// <param name="part">This one of them, where it is no surprise.</param>
    public void RandomizeCostumePart(BrainEffectInstance effect, CostumePartCollection partCollection, CostumePartData part = null)
    {
        if (part == null && partCollection.parts.Length > 0) part = MathUtils.Random(partCollection.parts);
        MakeRoomFor(partCollection, playEffects: true);
        if (part != null && part.prefab != null) AddPieceToSlot(partCollection.Spawn(part), partCollection.SlotType, updateReplica: true, playEffects: true);
        Complete(effect);
    }

    /// <summary>For another of many that there are: the one that is worn vanishes. What a guest has put there is handed back.</summary>
    public void MakeRoomFor(CostumePartCollection parts, bool playEffects)
    {
        bool isGift = PointOf(parts.SlotType).Point is { FirstAttachedItem: { } worn }
            && (worn.GrabbableItem is { TimeOfLastGrab: > 0f } || (WearsGift(parts.SlotType) && Origin.Of(worn.WorldItem) != parts.Name));
        EmptySlot(parts.SlotType, isGift ? BotCostumeRemovalMethod.FallOff : BotCostumeRemovalMethod.Destroy, updateReplica: true, playEffects);
    }

    /// <summary>Wears what it got last.</summary>
    public void AddCostumePieceFromInventory(BrainEffectInstance effect, BotCostumeSlotType slot, OneShotEffect oneShotEffect) =>
        WearNewest(effect, _ => slot, oneShotEffect);

    /// <summary>Puts on what was given last, wherever it fits: as a hat, as glasses, or as the item itself says.</summary>
    public void AddMysteryCostumePieceFromInventory(BrainEffectInstance effect, OneShotEffect oneShotEffect) => WearNewest(effect, FindSlotFor, oneShotEffect);

    private void WearNewest(BrainEffectInstance effect, Func<WorldItem, BotCostumeSlotType?> findSlot, OneShotEffect oneShotEffect)
    {
        if (inventoryController.CurrentInventory is [.., var newest])
        {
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

    private BotCostumeSlotType? FindSlotFor(WorldItem item)
    {
        // What is no hat may say by itself where it belongs.
        if (BotInventoryCustomMountPosition.GetPointMeantToAttachToCostume(item) is { } meant)
            foreach (var slot in BotCostumeSlotTypeValues)
                if (Fits(meant, PointOf(slot).Point)) return slot;
        foreach (var point in item.TryGet(out AttachItem attachItem) ? attachItem.AttachPoints : [])
        {
            if (Fits(point, hatAttachPoint)) return BotCostumeSlotType.Hat;
            if (Fits(point, glassesAttachPoint)) return BotCostumeSlotType.Glasses;
        }
        return null;
    }

    /// <summary>Where nothing is worn yet, and the item's own point that goes there.</summary>
    internal (AttachPoint Own, AttachPoint There)? FindFreePlaceFor(WorldItem item)
    {
        if (!item.TryGet(out AttachItem attachItem)) return null;

        foreach (var slot in AccessorySlots)
            if (PointOf(slot).Point is { IsActive: true, IsFreeToBeParent: true } place
                && attachItem.AttachPoints.Find(p => p.IsFreeToBeChild && Fits(p, place)) is { } own)
            {
                return (own, place);
            }
        return null;
    }

    /// <summary>Whether the piece goes there; not every bot has every point.</summary>
    private static bool Fits(AttachPoint itemPoint, AttachPoint parent) => parent != null && itemPoint.GetValidRelationToParent(parent) != null;

    // ---- the change ----

    /// <summary>Spread over some frames, unless it must be done at once.</summary>
    private IEnumerator PerformCostumeChange(BotCostumeData costume, bool playEffects, bool instant)
    {
        if (costume == null)
        {
            Log.Error($"{Name} can't change into no costume at all", this);
            yield break;
        }
        worldItem.RemoveNameAffixes(this);
        worldItem.RemoveOverrideDescription(this);
        ClearAllCostumeParts(costume, updateReplica: false, playEffects);
        if (!instant) yield return null;

        if (costume != costumeData)
        {
            if (costumeData != null) costumeData.OnCostumeDataChanged -= UpdateFaceAndChassis;
            costume.OnCostumeDataChanged += UpdateFaceAndChassis;
        }
        costumeData = costume;
        TakePortrait(costume);
        UpdateFaceAndChassis(costume);
        Transform.LocalScale = Vector3.One * costume.MasterScale;

        Allow(costume.AllowAttachingGlasses, glassesAttachPoint, leftMonocleAttachPoint, rightMonocleAttachPoint);
        Allow(costume.AllowAttachingHat, hatAttachPoint);
        Allow(costume.AllowAttachingMouth, mouthAttachPoint);
        foreach (var slot in AccessorySlots)
        {
            var (accessory, isAllowed) = AccessoryOf(costume, slot);
            if (!isAllowed || accessory == null || currentCostumePiecesBySlot.ContainsKey(slot)) continue; // a gift stays where it is

            AddCostumePiece(accessory.SceneObject, slot, updateReplica: false, playEffects);
            if (!instant) yield return null;
        }
        ListenToAccessories(true);
        WearArt(costume);
        if (!isForcingReplicaToBeHidden) ForceUpdateReplica();
        OnChangedCostume(this);
        worldItem.ManualSetData(costume.CostumeWID != null ? costume.CostumeWID : defaultWID);
        wantedCostume = null;
    }

    /// <summary>Each bot has its own, for several may wear the same costume.</summary>
    private Sprite DrawPortrait() =>
        portraitCostume != null && CaptionManager.Instance && CaptionManager.Instance.CaptionIconImplementation is BotCaptionIconsImplementation icons
            ? icons.GetCaptionSpriteFromRandomCostume(portraitCostume)
            : null;

    private void TakePortrait(BotCostumeData costume)
    {
        if (portrait != null && string.IsNullOrEmpty(portrait.AssetPath)) // others share what an author drew
        {
            Destroy(portrait.Texture);
            Destroy(portrait);
        }
        (portrait, portraitCostume) = (null, costume);
    }

    private static void Allow(bool isAllowed, params ReadOnlySpan<AttachPoint> points)
    {
        foreach (var point in points)
            if (point != null) point.SceneObject.SetActive(isAllowed);
    }

    private void WearArt(BotCostumeData costume)
    {
        if (BotManager.Instance)
        {
            currentPreloadedCostume = BotManager.Instance.GetCostume(costume);
            foreach (var point in currentPreloadedCostume.SceneObject.AllBelow<AttachPoint>(includeInactive: true)) RegisterCostumeAttachPoint(point);
            currentPreloadedCostume.Claim(bodyRenderer.Transform); // which leans and hops
        }
        RegisterCostumeAttachPoint(glassesAttachPoint);
        RegisterCostumeAttachPoint(leftMonocleAttachPoint);
        RegisterCostumeAttachPoint(rightMonocleAttachPoint);
        RegisterCostumeAttachPoint(hatAttachPoint);
    }

    private void UpdateFaceAndChassis(BotCostumeData costume)
    {
        doesCostumeRequirePhysicsSync = costume.RequiresPhysicsSync;
        cachedOneDividedByCostumeDataMasterScale = 1f / costume.MasterScale;
        skin.PutOn(costume);
    }

    private void ReturnCostume()
    {
        currentPreloadedCostume?.Release();
        currentPreloadedCostume = null;
    }

    /// <summary>What others keep for this bot, or about it.</summary>
    private void LeaveCostume()
    {
        ReturnCostume();
        if (costumeData != null) costumeData.OnCostumeDataChanged -= UpdateFaceAndChassis;
        TakePortrait(null);
    }

    private static (AttachItem Prefab, bool IsAllowed) AccessoryOf(BotCostumeData costume, BotCostumeSlotType slot) => slot switch
    {
        BotCostumeSlotType.Glasses => (costume.GlassesPrefab, costume.AllowAttachingGlasses),
        BotCostumeSlotType.LeftMonocle => (costume.LeftMonoclePrefab, costume.AllowAttachingGlasses),
        BotCostumeSlotType.RightMonocle => (costume.RightMonoclePrefab, costume.AllowAttachingGlasses),
        BotCostumeSlotType.Hat => (costume.HatPrefab, costume.AllowAttachingHat),
        BotCostumeSlotType.Mouth => (costume.MouthPrefab, costume.AllowAttachingMouth),
        _ => default,
    };

    /// <summary>What guests put on is no part of the costume, and theirs: no change makes it vanish.</summary>
    public bool WearsGift(BotCostumeSlotType slot) =>
        costumeData != null
        && currentCostumePiecesBySlot.ContainsKey(slot)
        && PointOf(slot).Point is { FirstAttachedItem: { } worn }
        && (AccessoryOf(costumeData, slot).Prefab is not { } own || WorldItemData.GetWorldItemDataOfPrefab(own.SceneObject) != worn.WorldItem.Data);

    /// <param name="next">Gifts stay on where it lets them, or else are handed back.</param>
    private void ClearAllCostumeParts(BotCostumeData next, bool updateReplica, bool playEffects)
    {
        ReturnCostume();
        foreach (var point in attachPointsOnBot.ToArray()) UnregisterCostumeAttachPoint(point);
        ListenToAccessories(false);
        foreach (var slot in BotCostumeSlotTypeValues)
        {
            bool isGift = WearsGift(slot);
            if (!isGift || !AccessoryOf(next, slot).IsAllowed)
                EmptySlot(slot, isGift ? BotCostumeRemovalMethod.FallOff : BotCostumeRemovalMethod.Destroy, updateReplica, playEffects);
        }
        skin.TakeOff();
    }

    // ---- slots ----

    private List<Transform> PiecesOf(BotCostumeSlotType slot) =>
        currentCostumePiecesBySlot.TryGetValue(slot, out var pieces) ? pieces : currentCostumePiecesBySlot[slot] = [];

    private (AttachPoint Point, Vector3 Scale) PointOf(BotCostumeSlotType slot) => slot switch
    {
        BotCostumeSlotType.Hat => (hatAttachPoint, hatAttachDefaultScale),
        BotCostumeSlotType.Glasses => (glassesAttachPoint, glassesAttachDefaultScale),
        BotCostumeSlotType.LeftMonocle => (leftMonocleAttachPoint, monocleAttachDefaultScale),
        BotCostumeSlotType.RightMonocle => (rightMonocleAttachPoint, MathUtils.SetX(monocleAttachDefaultScale, -monocleAttachDefaultScale.x)),
        BotCostumeSlotType.Mouth => (mouthAttachPoint, mouthAttachDefaultScale),
        _ => (null, Vector3.One),
    };

    private void EmptySlot(BotCostumeSlotType slot, BotCostumeRemovalMethod method, bool updateReplica, bool playEffects)
    {
        if (!currentCostumePiecesBySlot.Remove(slot, out var pieces)) return;

        CostumePiece.TakeOff(pieces, method, playEffects, this.GetTransientSceneRoot());
        if (method == BotCostumeRemovalMethod.FallOff) pieces.ForEach(HandBack);
        OnCostumePartChanged(slot, null);
        if (updateReplica) ForceUpdateReplica();
    }

    /// <summary>It would fall behind counters and down slopes, where no guest gets it.</summary>
    private void HandBack(Transform piece)
    {
        if (inventoryController != null && piece != null && piece.TryGet(out WorldItem item) && item.GrabbableItem)
            inventoryController.EjectItem(item, new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.LayOnTable });
    }

    private void AddCostumePiece(SceneObject template, BotCostumeSlotType slot, bool updateReplica, bool playEffects) =>
        AddPieceToSlot(SpawnUtils.SpawnFromTemplate(template, Vector3.Zero, Body.Rotation), slot, updateReplica, playEffects);

    public void AddPieceToSlot(SceneObject piece, BotCostumeSlotType slot, bool updateReplica, bool playEffects)
    {
        var attachItem = piece.Get<AttachItem>();
        var (point, scale) = PointOf(slot);
        if (slot == BotCostumeSlotType.RightMonocle) scale = monocleAttachDefaultScale; // made for that side; what guests put on is mirrored
        if (point == null)
        {
            piece.Transform.SetParent(Transform, keepWorldPose: false);
            piece.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        }
        else if (attachItem != null)
        {
            if (point.FirstAttachedItem is { } old)
            {
                PiecesOf(slot).Remove(old.Transform);
                old.ForceDetachFromParent(playEffects, mute: !playEffects, willBeDestroyed: true);
                Destroy(old.SceneObject);
            }
            attachItem.MoveTo(point);
            if (slot != BotCostumeSlotType.Mouth && !CheckForScaleParentPointOnAttachThenForceResize(attachItem, point)) point.Transform.LocalScale = scale;
        }
        else Log.Error($"Prefab {piece.Name} can't be added as a {slot} costume piece because it has no AttachItem", piece);

        var pieces = PiecesOf(slot);
        if (!pieces.Contains(piece.Transform)) pieces.Add(piece.Transform);
        OnCostumePartChanged(point == null ? BotCostumeSlotType.Body : slot, attachItem);
        if (updateReplica) ForceUpdateReplica();
    }

    /// <summary>Some pieces know best how large their point should be.</summary>
    private static bool CheckForScaleParentPointOnAttachThenForceResize(AttachItem item, AttachPoint point)
    {
        if (point.Attachments is not [var attachment, ..]
            || Array.Find(item.SceneObject.All<ScaleParentPointOnAttach>(), s => s.IsMeant(attachment)) is not { } scaler)
        {
            return false;
        }

        scaler.ScaleParent(item, attachment);
        return true;
    }

    // ---- what guests put on ----

    private void ListenToAccessories(bool listens)
    {
        if (listens == hearsAccessories) return;

        hearsAccessories = listens;
        foreach (var slot in BotCostumeSlotTypeValues)
        {
            if (PointOf(slot).Point is not { } point || point == null) continue;

            if (listens) point.OnChildAttached += AccessoryAttached;
            else point.OnChildAttached -= AccessoryAttached;
            if (listens) point.OnChildDetached += AccessoryDetached;
            else point.OnChildDetached -= AccessoryDetached;
        }
    }

    private BotCostumeSlotType SlotOf(AttachPoint point) => Array.Find(BotCostumeSlotTypeValues, s => PointOf(s).Point == point);

    private void AccessoryAttached(AttachPoint point, Attachment attachment)
    {
        var pieces = PiecesOf(SlotOf(point));
        if (!pieces.Contains(attachment.ChildItem.Transform)) pieces.Add(attachment.ChildItem.Transform);
        OnCostumePartChanged(SlotOf(point), attachment.ChildItem);
    }

    private void AccessoryDetached(AttachPoint point, Attachment attachment)
    {
        CostumePartCollection.GiveAway(attachment.ChildItem.WorldItem);
        var slot = SlotOf(point);
        if (currentCostumePiecesBySlot.TryGetValue(slot, out var pieces))
        {
            pieces.Remove(attachment.ChildItem.Transform);
            point.Transform.LocalScale = PointOf(slot).Scale;
        }
        OnCostumePartChanged(slot, null);
    }

    public void RegisterCostumeAttachPoint(AttachPoint point)
    {
        if (point == null || attachPointsOnBot.Contains(point)) return;

        attachPointsOnBot.Add(point);
        point.OnChildAttached += ItemAttachedToCostume;
        point.OnChildDetached += ItemDetachedFromCostume;
    }

    public void UnregisterCostumeAttachPoint(AttachPoint point)
    {
        if (!attachPointsOnBot.Remove(point)) return;

        point.OnChildAttached -= ItemAttachedToCostume;
        point.OnChildDetached -= ItemDetachedFromCostume;
    }

    private void ItemAttachedToCostume(AttachPoint point, Attachment attachment) =>
        WorldEventsManager.Instance.EventOccurredItemAppliedToItem(attachment.ChildItem.WorldItem.Data, worldItem.Data, WorldEvents.ADDED_TO);

    private void ItemDetachedFromCostume(AttachPoint point, Attachment attachment)
    {
        if (inventoryController != null) inventoryController.ItemDetachedFromBotControlledAttachPoint(attachment);
    }

    /// <summary>The point of the bot or its costume that an item's point fits; none when nothing does.</summary>
    public AttachPoint GetAttachPointWithinCostumeForItemAttachment(AttachPoint itemPoint)
    {
        if (Fits(itemPoint, glassesAttachPoint)) return glassesAttachPoint;
        if (Fits(itemPoint, hatAttachPoint)) return hatAttachPoint;

        return attachPointsOnBot.Find(p => Fits(itemPoint, p));
    }

    // ---- waits ----

    public void WaitForAnyItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot) => WaitForSlot(effect, slot, Wears(slot, static _ => true));

    public void WaitForItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot, WorldItemData wid) =>
        WaitForSlot(effect, slot, Wears(slot, k => k == wid), specificWID: wid);

    public void WaitForNotThisItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot, WorldItemData wid)
    {
        bool wearsAnother = Wears(slot, k => k != null && k != wid);
        if (wearsAnother) Log.Info($"<color=green>Not equal to wid: </color>{wid.ItemName}", this);
        WaitForSlot(effect, slot, wearsAnother);
    }

    public void WaitForNoItemOnCostumeSlot(BrainEffectInstance effect, BotCostumeSlotType slot) =>
        WaitForSlot(effect, slot, !Wears(slot, static _ => true), desiredState: false);

    private bool Wears(BotCostumeSlotType slot, Predicate<WorldItemData> isWanted) =>
        currentCostumePiecesBySlot.TryGetValue(slot, out var pieces) && pieces.Exists(p => isWanted(p.TryGet(out WorldItem item) ? item.Data : null));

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
