using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>What a bot wears: a costume, which changes face, skin and size and hangs accessories on it, and what guests have put on.</summary>
/// <param name="places">Where accessories go, and the size that these points have by themselves.</param>
public sealed class BotOutfit(Bot bot, BotSkin skin, Transform shell, Dictionary<BotCostumeSlotType, (AttachPoint Point, Vector3 Scale)> places)
{
    private static readonly BotCostumeSlotType[] BotCostumeSlotTypeValues = Enum.GetValues<BotCostumeSlotType>();

    /// <summary>In the order in which they are put on.</summary>
    private static readonly BotCostumeSlotType[] AccessorySlots =
        [BotCostumeSlotType.Glasses, BotCostumeSlotType.LeftMonocle, BotCostumeSlotType.RightMonocle, BotCostumeSlotType.Hat, BotCostumeSlotType.Mouth];

    private readonly Dictionary<BotCostumeSlotType, List<Transform>> currentCostumePiecesBySlot = [];
    private readonly List<AttachPoint> attachPointsOnBot = [];
    private BotCostumeData portraitCostume;
    private Sprite portrait;
    private PreloadedCostume currentPreloadedCostume;
    private bool doesCostumeRequirePhysicsSync, hearsAccessories;
    private float cachedOneDividedByCostumeDataMasterScale = 1f;

    public BotCostumeData Costume { get; private set; }
    public IReadOnlyDictionary<BotCostumeSlotType, List<Transform>> PiecesBySlot => currentCostumePiecesBySlot;
    public IReadOnlyList<AttachPoint> AttachPoints => attachPointsOnBot;

    /// <summary>Drawn when it is first looked at, which takes a moment.</summary>
    public Sprite Portrait => portrait ??= DrawPortrait();

    /// <summary>What keeps its size on a bot of any size.</summary>
    public float InverseScale => cachedOneDividedByCostumeDataMasterScale;

    /// <summary>The body has to follow exactly, also from afar.</summary>
    public bool RequiresPhysicsSync => doesCostumeRequirePhysicsSync;

    // ---- the change ----

    /// <summary>Spread over some frames, unless it must be done at once.</summary>
    public IEnumerator PerformCostumeChange(BotCostumeData costume, bool playEffects, bool instant)
    {
        if (costume == null)
        {
            Log.Error($"{bot.Name} can't change into no costume at all", bot);
            yield break;
        }
        bot.WorldItem.RemoveNameAffixes(bot);
        bot.WorldItem.RemoveOverrideDescription(bot);
        ClearAllCostumeParts(costume, playEffects);
        if (!instant) yield return null;

        if (costume != Costume)
        {
            if (Costume != null) Costume.OnCostumeDataChanged -= UpdateFaceAndChassis;
            costume.OnCostumeDataChanged += UpdateFaceAndChassis;
        }
        Costume = costume;
        TakePortrait(costume);
        UpdateFaceAndChassis(costume);
        bot.Transform.LocalScale = Vector3.One * costume.MasterScale;

        foreach (var slot in AccessorySlots)
            if (PointOf(slot).Alive is { } point) point.SceneObject.SetActive(AccessoryOf(costume, slot).IsAllowed);
        foreach (var slot in AccessorySlots)
        {
            var (accessory, isAllowed) = AccessoryOf(costume, slot);
            if (!isAllowed || accessory == null || currentCostumePiecesBySlot.ContainsKey(slot)) continue; // a gift stays where it is

            AddCostumePiece(accessory.SceneObject, slot, updateReplica: false, playEffects);
            if (!instant) yield return null;
        }
        ListenToAccessories(true);
        WearArt(costume);
        bot.CostumeChanged();
    }

    private void UpdateFaceAndChassis(BotCostumeData costume)
    {
        doesCostumeRequirePhysicsSync = costume.RequiresPhysicsSync;
        cachedOneDividedByCostumeDataMasterScale = 1f / costume.MasterScale;
        skin.PutOn(costume);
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
            EngineObject.Destroy(portrait.Texture);
            EngineObject.Destroy(portrait);
        }
        (portrait, portraitCostume) = (null, costume);
    }

    private void WearArt(BotCostumeData costume)
    {
        if (BotManager.Instance)
        {
            currentPreloadedCostume = BotManager.Instance.GetCostume(costume);
            foreach (var point in currentPreloadedCostume.SceneObject.AllBelow<AttachPoint>(includeInactive: true)) RegisterCostumeAttachPoint(point);
            currentPreloadedCostume.Claim(shell); // which leans and hops
        }
        foreach (var slot in AccessorySlots)
            if (slot != BotCostumeSlotType.Mouth) RegisterCostumeAttachPoint(PointOf(slot));
    }

    public void ShowArt(bool show) => currentPreloadedCostume?.SceneObject.SetActive(show);

    private void ReturnArt()
    {
        currentPreloadedCostume?.Release();
        currentPreloadedCostume = null;
    }

    /// <summary>Gives back what others keep for this bot, or about it.</summary>
    public void Leave()
    {
        ReturnArt();
        if (Costume != null) Costume.OnCostumeDataChanged -= UpdateFaceAndChassis;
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
    public bool HasGift(BotCostumeSlotType slot) =>
        Costume != null
        && currentCostumePiecesBySlot.ContainsKey(slot)
        && PointOf(slot) is { FirstAttachedItem: { } worn }
        && (AccessoryOf(Costume, slot).Prefab is not { } own || WorldItemData.GetWorldItemDataOfPrefab(own.SceneObject) != worn.WorldItem.Data);

    /// <param name="next">Gifts stay on where it lets them, or else are handed back.</param>
    private void ClearAllCostumeParts(BotCostumeData next, bool playEffects)
    {
        ReturnArt();
        foreach (var point in attachPointsOnBot.ToArray()) UnregisterCostumeAttachPoint(point);
        ListenToAccessories(false);
        foreach (var slot in BotCostumeSlotTypeValues)
        {
            bool isGift = HasGift(slot);
            if (!isGift || !AccessoryOf(next, slot).IsAllowed)
                EmptySlot(slot, isGift ? BotCostumeRemovalMethod.FallOff : BotCostumeRemovalMethod.Destroy, updateReplica: false, playEffects);
        }
        skin.TakeOff();
    }

    // ---- slots ----

    private List<Transform> PiecesOf(BotCostumeSlotType slot) =>
        currentCostumePiecesBySlot.TryGetValue(slot, out var pieces) ? pieces : currentCostumePiecesBySlot[slot] = [];

    private AttachPoint PointOf(BotCostumeSlotType slot) => places.GetValueOrDefault(slot).Point;

    /// <summary>Points that nothing hangs on go back to their own size.</summary>
    public void ResetPoints()
    {
        foreach (var (point, scale) in places.Values)
            if (point is { HasChildren: false }) point.Transform.LocalScale = scale;
    }

    /// <summary>For another of many that there are: the one that is worn vanishes. What a guest has put there is handed back.</summary>
    public void MakeRoomFor(CostumePartCollection parts, bool playEffects)
    {
        bool isGift = PointOf(parts.SlotType) is { FirstAttachedItem: { } worn }
            && (worn.GrabbableItem is { TimeOfLastGrab: > 0f } || (HasGift(parts.SlotType) && Origin.Of(worn.WorldItem) != parts.Name));
        EmptySlot(parts.SlotType, isGift ? BotCostumeRemovalMethod.FallOff : BotCostumeRemovalMethod.Destroy, updateReplica: true, playEffects);
    }

    public void EmptySlot(BotCostumeSlotType slot, BotCostumeRemovalMethod method, bool updateReplica, bool playEffects)
    {
        if (!currentCostumePiecesBySlot.Remove(slot, out var pieces)) return;

        CostumePiece.TakeOff(pieces, method, playEffects, bot.GetTransientSceneRoot());
        if (method == BotCostumeRemovalMethod.FallOff) pieces.ForEach(HandBack);
        bot.CostumePartChanged(slot, null);
        if (updateReplica) bot.ForceUpdateReplica();
    }

    /// <summary>It would fall behind counters and down slopes, where no guest gets it.</summary>
    private void HandBack(Transform piece)
    {
        if (bot.InventoryController != null && piece != null && piece.TryGet(out WorldItem item) && item.GrabbableItem)
            bot.InventoryController.EjectItem(item, new EjectionMethodInfo { ejectType = EjectionMethodInfo.EjectTypes.LayOnTable });
    }

    public void AddCostumePiece(SceneObject template, BotCostumeSlotType slot, bool updateReplica, bool playEffects) =>
        AddPieceToSlot(SpawnUtils.SpawnFromTemplate(template, Vector3.Zero, bot.PhysicsItem.PrimaryRigidbody.Rotation), slot, updateReplica, playEffects);

    public void AddPieceToSlot(SceneObject piece, BotCostumeSlotType slot, bool updateReplica, bool playEffects)
    {
        var attachItem = piece.Get<AttachItem>();
        // The right monocle is made for that side; what guests put on there is mirrored.
        var (point, scale) = (PointOf(slot), places.GetValueOrDefault(slot == BotCostumeSlotType.RightMonocle ? BotCostumeSlotType.LeftMonocle : slot).Scale);
        if (point == null)
        {
            piece.Transform.SetParent(bot.Transform, keepWorldPose: false);
            piece.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        }
        else if (attachItem != null)
        {
            if (point.FirstAttachedItem is { } old)
            {
                PiecesOf(slot).Remove(old.Transform);
                old.ForceDetachFromParent(playEffects, mute: !playEffects, willBeDestroyed: true);
                EngineObject.Destroy(old.SceneObject);
            }
            attachItem.MoveTo(point);
            if (slot != BotCostumeSlotType.Mouth && !CheckForScaleParentPointOnAttachThenForceResize(attachItem, point)) point.Transform.LocalScale = scale;
        }
        else Log.Error($"Prefab {piece.Name} can't be added as a {slot} costume piece because it has no AttachItem", piece);

        var pieces = PiecesOf(slot);
        if (!pieces.Contains(piece.Transform)) pieces.Add(piece.Transform);
        bot.CostumePartChanged(point == null ? BotCostumeSlotType.Body : slot, attachItem);
        if (updateReplica) bot.ForceUpdateReplica();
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

    // ---- what fits where ----

    /// <summary>As a hat, as glasses, or as the item itself says.</summary>
    public BotCostumeSlotType? FindSlotFor(WorldItem item)
    {
        // What is no hat may say by itself where it belongs.
        if (BotInventoryCustomMountPosition.GetPointMeantToAttachToCostume(item) is { } meant)
            foreach (var slot in BotCostumeSlotTypeValues)
                if (Fits(meant, PointOf(slot))) return slot;
        foreach (var point in item.TryGet(out AttachItem attachItem) ? attachItem.AttachPoints : [])
        {
            if (Fits(point, PointOf(BotCostumeSlotType.Hat))) return BotCostumeSlotType.Hat;
            if (Fits(point, PointOf(BotCostumeSlotType.Glasses))) return BotCostumeSlotType.Glasses;
        }
        return null;
    }

    /// <summary>Where nothing is worn yet, and the item's own point that goes there.</summary>
    public (AttachPoint Own, AttachPoint There)? FindFreePlaceFor(WorldItem item)
    {
        if (!item.TryGet(out AttachItem attachItem)) return null;

        foreach (var slot in AccessorySlots)
            if (PointOf(slot) is { IsActive: true, IsFreeToBeParent: true } place
                && attachItem.AttachPoints.Find(p => p.IsFreeToBeChild && Fits(p, place)) is { } own)
            {
                return (own, place);
            }
        return null;
    }

    /// <summary>The point of the bot or its costume that an item's point fits; none when nothing does.</summary>
    public AttachPoint FindPointFor(AttachPoint itemPoint)
    {
        var (glasses, hat) = (PointOf(BotCostumeSlotType.Glasses), PointOf(BotCostumeSlotType.Hat));
        return Fits(itemPoint, glasses) ? glasses : Fits(itemPoint, hat) ? hat : attachPointsOnBot.Find(p => Fits(itemPoint, p));
    }

    /// <summary>Whether the piece goes there; not every bot has every point.</summary>
    private static bool Fits(AttachPoint itemPoint, AttachPoint parent) => parent != null && itemPoint.GetValidRelationToParent(parent) != null;

    public bool Has(BotCostumeSlotType slot, Predicate<WorldItemData> isWanted) =>
        currentCostumePiecesBySlot.TryGetValue(slot, out var pieces) && pieces.Exists(p => isWanted(p.TryGet(out WorldItem item) ? item.Data : null));

    // ---- what guests put on ----

    private void ListenToAccessories(bool listens)
    {
        if (listens == hearsAccessories) return;

        hearsAccessories = listens;
        foreach (var (point, _) in places.Values)
        {
            if (point == null) continue;

            if (listens) point.OnChildAttached += AccessoryAttached;
            else point.OnChildAttached -= AccessoryAttached;
            if (listens) point.OnChildDetached += AccessoryDetached;
            else point.OnChildDetached -= AccessoryDetached;
        }
    }

    private BotCostumeSlotType SlotOf(AttachPoint point) => Array.Find(AccessorySlots, s => PointOf(s) == point);

    private void AccessoryAttached(AttachPoint point, Attachment attachment)
    {
        var pieces = PiecesOf(SlotOf(point));
        if (!pieces.Contains(attachment.ChildItem.Transform)) pieces.Add(attachment.ChildItem.Transform);
        bot.CostumePartChanged(SlotOf(point), attachment.ChildItem);
    }

    private void AccessoryDetached(AttachPoint point, Attachment attachment)
    {
        CostumePartCollection.GiveAway(attachment.ChildItem.WorldItem);
        var slot = SlotOf(point);
        if (currentCostumePiecesBySlot.TryGetValue(slot, out var pieces))
        {
            pieces.Remove(attachment.ChildItem.Transform);
            point.Transform.LocalScale = places[slot].Scale;
        }
        bot.CostumePartChanged(slot, null);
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
        WorldEventsManager.Instance.EventOccurredItemAppliedToItem(attachment.ChildItem.WorldItem.Data, bot.WorldItem.Data, WorldEvents.ADDED_TO);

    private void ItemDetachedFromCostume(AttachPoint point, Attachment attachment)
    {
        if (bot.InventoryController != null) bot.InventoryController.ItemDetachedFromBotControlledAttachPoint(attachment);
    }
}
