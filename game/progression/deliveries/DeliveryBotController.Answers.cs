/*
 * Decides what becomes of an item that has gone up the tube. Send hands it to Answer, which asks
 * trades, photo, costume, behaviours and food in turn; a rule that doesn't fit gives null, and the
 * next is asked. A rule that fits speaks first, as Receive lets nothing travel down until his
 * voice has ended. After true, Receive ends the transfer; after false, Send does. Brains use the
 * same speech methods, and HasSpoken completes their effects.
 */
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.Saving;

// What he makes of things: the first rule that fits decides. An answer is true when something is on its way down.
public partial class DeliveryBotController
{
    /// <summary>
    /// MostDraws bounds the search in Draw, which could go on for ever if all names led to the
    /// given kind. Styles run from 0 to PlantStyles - 1.
    /// </summary>
    private const int MostDraws = 20, PlantStyles = 6;

    /// <summary>What he says to items with a certain behaviour.</summary>
    public class PropertyItemResponses
    {
        [Authored] private SerializableType componentScript;
        [Authored] private BotActionData[] botActionDatas = [];

        /// <summary>
        /// Made at the first request and then kept, so that later requests go on in the same
        /// sequence instead of starting anew.
        /// </summary>
        private ElementSequence<BotActionData> botActionDataSequence;

        /// <summary>Null for a name that no behaviour has: then it fits nothing.</summary>
        public Type ComponentType => componentScript;
        public BotActionData NextAction => (botActionDataSequence ??= new(botActionDatas)).GetNext();

        /// <summary>What else happens to the item; true if that sends something down.</summary>
        public Func<WorldItem, bool> OnReceiveItem { get; set; } = static _ => false;
    }

    /// <summary>One of some things for any of others.</summary>
    public class ItemSetTrades
    {
        [Authored] private List<WorldItemData> givenWorldItemDatas = [];
        [Authored] private BotActionData[] botActionDatas = [];

        /// <summary>Templates by name. None: he keeps the item, and gives nothing.</summary>
        [Authored] private string[] setPrefabNames = [];

        /// <summary>A behaviour that what he gives gets as well.</summary>
        [Authored] private SerializableType addComponentScript;

        private ElementSequence<BotActionData> botActionDataSequence;

        public Type AddComponentType => addComponentScript;
        public BotActionData NextAction => (botActionDataSequence ??= new(botActionDatas)).GetNext();
        public bool WillReceiveItem => setPrefabNames.Length > 0;
        public bool Accepts(WorldItem item) => givenWorldItemDatas.Contains(item.Data);

        /// <summary>Something of another kind than was given, if there is a choice.</summary>
        public SceneObject Draw(WorldItemData given)
        {
            SceneObject template = null;
            for (int draws = 0; draws < MostDraws; draws++)
            {
                template = Assets.Load<SceneObject>(SerializationHelper.GetResourcesPathOfAssetFromName(MathUtils.Random(setPrefabNames), typeof(WorldItem)));
                // A single name is taken as it is, even if it leads to the given kind. With more,
                // a draw of the given kind is thrown away and made again; a missing template, or
                // one without a WorldItem, ends the search at once. After MostDraws tries the last
                // draw stands, so the same kind can still come back.
                if (setPrefabNames.Length < 2 || template == null || template.Get<WorldItem>() is not { } item || item.Data != given) break;
            }
            return template;
        }
    }

    /// <summary>What he says to a kind of sandwich.</summary>
    public class SandwichArchetypeResponses
    {
        [Authored] private string name = "";
        [Authored] private BotActionData[] botActionDatas = [];

        private ElementSequence<BotActionData> botActionDataSequence;

        public string Name => name;
        public BotActionData NextAction => (botActionDataSequence ??= new(botActionDatas)).GetNext();
    }

    // Set in the template.
    /// <summary>The kind of his screen: who photographs it, photographs him.</summary>
    [Authored] private WorldItemData screenWID;
    [Authored] private ItemSetTradeMatrix itemSetTradeMatrix;
    /// <summary>
    /// Within each list the order counts, since the first behaviour found on the item wins. The
    /// first list is asked before the trades of the matrix, the low-priority one after them.
    /// </summary>
    [Authored] private PropertyItemResponses[] propertyItemResponses = [], lowPriorityPropertyItemResponses = [];
    [Authored] private SandwichArchetypeResponses[] sandwichArchetypeResponses = [];
    [Authored] private BotActionData[] partiallyEatenBotActionDatas = [], eatItemBotActionDatas = [], wearHatBotActionDatas = [], wearGlassesBotActionDatas = [];
    [Authored] private BotActionData[] photoOfSelfBotActionDatas = [], fallbackBotActionDatas = [], vomitItemBotActionDatas = [];

    /// <summary>Foods that he can't stand.</summary>
    [Authored] private WorldItemDataCollection vomitItemDataCollection;

    /// <summary>How things are worn.</summary>
    [Authored] private List<AttachRelationData> costumeAttachRelations = [];

    /// <summary>The one of these by which he has a hat on, and not glasses.</summary>
    [Authored] private AttachRelationData hatAttachRelation;

    private readonly List<ItemSetTrades> overrideItemTrades = [];
    private ElementSequence<BotActionData> partiallyEaten, eats, wearsHat, wearsGlasses, seesHimself, keeps, dislikes;

    /// <summary>Comes before all else that he would do.</summary>
    public void AddTradeOverride(ItemSetTrades trade) => overrideItemTrades.Add(trade);
    /// <summary>
    /// Takes out one entry: a trade that was added twice stays in force until it is removed twice.
    /// </summary>
    public void RemoveTradeOverride(ItemSetTrades trade) => overrideItemTrades.Remove(trade);

    protected override void OnCreated()
    {
        (partiallyEaten, eats, wearsHat, wearsGlasses) =
            (new(partiallyEatenBotActionDatas), new(eatItemBotActionDatas), new(wearHatBotActionDatas), new(wearGlassesBotActionDatas));
        (seesHimself, keeps, dislikes) = (new(photoOfSelfBotActionDatas), new(fallbackBotActionDatas), new(vomitItemBotActionDatas));
        // Compares exact types, so a response set to a class derived from ShrubItem gets no Trim.
        // Responses for other types keep the default, which leaves the item hanging for the guest
        // to take back.
        foreach (var response in propertyItemResponses)
        {
            if (response.ComponentType == typeof(ShrubItem)) response.OnReceiveItem = Trim;
            else if (response.ComponentType == typeof(IceBlockWithItem)) response.OnReceiveItem = Thaw;
        }
    }

    private bool Answer(WorldItem item)
    {
        if (botController) WorldEventsManager.Instance.EventOccurredItemAppliedToItem(item.Data, botController.WorldItem.Data, WorldEvents.ADDED_TO);
        // The pattern matches false as well as true; only null goes on to the next rule. A trade
        // that keeps the item answers false, and so ends the search here.
        if (Trade(item, overrideItemTrades) is { } isTraded) return isTraded;
        if (item.GetPropertyItem<CameraPicture>() is { } photo && photo.GetSubjectByItem(screenWID) is not null) return Sign(photo);
        if (TryOn(item) is { } isWorn) return isWorn;
        if (Respond(item, propertyItemResponses) is { } isAnswered) return isAnswered;
        if (Trade(item, itemSetTradeMatrix.ItemSetTrades) is { } isSwapped) return isSwapped;
        if (Respond(item, lowPriorityPropertyItemResponses) is { } isMentioned) return isMentioned;
        return item.GetPropertyItem<EdibleItem>() is { } food ? Taste(food) : Keep(item, keeps.GetNext());
    }

    private bool Return(WorldItem item, BotActionData action)
    {
        TryPlayBotActionData(action);
        // An item that still hangs at the tube's end is recognised by Receive and stays attached;
        // it isn't hung a second time.
        ReceiveItem(item);
        return true;
    }

    private bool Keep(WorldItem item, BotActionData action)
    {
        TryPlayBotActionData(action);
        // EndTransfer passes over a doomed item, so what is destroyed here isn't offered to the
        // guest again.
        Destroy(item.SceneObject);
        return false;
    }

    private bool? Trade(WorldItem item, IReadOnlyList<ItemSetTrades> trades)
    {
        foreach (var trade in trades)
        {
            if (!trade.Accepts(item)) continue;

            TryPlayBotActionData(trade.NextAction); // what he gives waits until he has spoken
            // Each step needs the one before: without names, a template or a spawned WorldItem the
            // chain stops, Give isn't called and the answer is false.
            bool isReturned = trade.WillReceiveItem
                && trade.Draw(item.Data) is { } template
                && SpawnUtils.SpawnFromTemplate<WorldItem>(template, itemRoot.Position) is { } given
                && Give(given);
            // Only now, since Give still reads the picture and the plant style from it. It goes
            // even when nothing is given in return.
            Destroy(item.SceneObject);
            return isReturned;

            bool Give(WorldItem given)
            {
                if (given.GetPropertyItem<CameraPicture>() is { } print && item.GetPropertyItem<CameraPicture>() is { } photo)
                {
                    print.CopyPictureTexture(photo, takeOwnership: true);
                    print.CopyMetadata(photo);
                }
                if (given.GetPropertyItem<PlantableItem>() is { } plant) plant.SetStyle(DrawStyle(item.GetPropertyItem<PlantableItem>()));
                if (trade.AddComponentType is { } added && given.GetPropertyItem(added) is null) given.SceneObject.Add(added);
                ReceiveItem(given);
                return true;
            }
        }
        return null;
    }

    /// <summary>Any colour but the one that the guest had already.</summary>
    private static int DrawStyle(PlantableItem given)
    {
        // The remainder wraps the last style round to the first: 5 drawn against a given 5 becomes
        // (5 + 1) % 6 = 0, and 2 against 2 becomes 3. If the guest gave no plant, the draw stands.
        int style = SharedRandom.Range(0, PlantStyles);
        return given is not null && style == given.StyleIndex ? (style + 1) % PlantStyles : style;
    }

    private bool Sign(CameraPicture photo)
    {
        photo.ApplyAutograph();
        AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.NumberOneStan);
        return Return(photo.WorldItem, seesHimself.GetNext());
    }

    /// <summary>What he wore before comes down.</summary>
    private bool? TryOn(WorldItem item)
    {
        // Null, not false: without a body to dress, or an item that can be attached, the later
        // rules still get their turn.
        if (!botController
            || item.GetPropertyItem<AttachItem>() is not { } worn
            || botController.WorldItem.GetPropertyItem<AttachItem>() is not { } wearer)
        {
            return null;
        }

        foreach (var relation in costumeAttachRelations)
        {
            if (worn.GetAttachPoint(relation) is not { IsActive: true } || wearer.GetAttachPoint(relation) is not { } place) continue;

            TryPlayBotActionData((relation == hatAttachRelation ? wearsHat : wearsGlasses).GetNext());
            // It still hangs in the tube, and has to let go there before it can be attached to
            // him.
            worn.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            // Read and detached before the new one goes on, so that the place is free and this
            // can't be the item just put on.
            var before = place.FirstAttachedItem;
            if (before is not null) before.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            if (worn.ForceAttachTo(place, playEffects: true, mute: false) is null) Destroy(item.SceneObject);
            if (before is null) return false;

            ReceiveItem(before.WorldItem);
            return true;
        }
        return null;
    }

    /// <summary>Back comes what had become a shrub.</summary>
    private bool Trim(WorldItem overgrown)
    {
        DestroyNow(overgrown.GetPropertyItem<ShrubItem>());
        if (overgrown.GetPropertyItem<PlantableItem>() is { } plant) DestroyNow(plant);
        ReceiveItem(overgrown);
        return true;
    }

    /// <summary>Back comes what was in the ice.</summary>
    private bool Thaw(WorldItem block)
    {
        // A block without a stored item gives null: it is destroyed all the same, and false lets
        // Send end the transfer.
        var thawed = block.GetPropertyItem<IceBlockWithItem>().ItemStateWithinBlock?.InstantiateItemFromSerializedInfo(itemRoot.Position, Quaternion.Identity);
        if (thawed != null) ReceiveItem(thawed);
        Destroy(block.SceneObject);
        return thawed != null;
    }

    private bool? Respond(WorldItem item, PropertyItemResponses[] responses)
    {
        foreach (var response in responses)
        {
            if (response.ComponentType is not { } type || item.GetPropertyItem(type) is null) continue;

            TryPlayBotActionData(response.NextAction);
            return response.OnReceiveItem(item);
        }
        return null;
    }

    private bool Taste(EdibleItem food)
    {
        var item = food.WorldItem;
        // Fresh food of 4 bites has 0 taken and 4 remaining: not bitten, and more. He eats it down
        // to 1 and returns it. With 1 taken and 3 remaining it is bitten, and he keeps it, unless
        // it is something he dislikes.
        bool isBitten = food.GetHighestNumberOfBitesTaken() > 0, isMore = food.GetHighestNumberOfBitesRemaining() > 1;
        if (item.GetPropertyItem<SandwichItem>() is { } sandwich
            && Array.Find(sandwichArchetypeResponses, r => r.Name == sandwich.GetSandwichArchetypeData().name) is { } response)
        {
            if (isBitten) return Keep(item, response.NextAction);
            if (isMore) return LeaveABite(food, response.NextAction);

            TryPlayBotActionData(response.NextAction);
            return false;
        }
        // A sandwich whose kind has no response of its own gets here like other food. What he
        // dislikes comes back without a further bite, whether or not the guest has bitten it.
        if (vomitItemDataCollection != null && vomitItemDataCollection.Contains(item.Data, topLevelSearch: true)) return Return(item, dislikes.GetNext());
        if (!isBitten && isMore) return LeaveABite(food, eats.GetNext());

        // Left are bitten food and fresh food of a single bite; both are destroyed, with different
        // words.
        return Keep(item, (isBitten ? partiallyEaten : keeps).GetNext());
    }

    /// <summary>He isn't greedy.</summary>
    private bool LeaveABite(EdibleItem food, BotActionData action)
    {
        while (food.GetHighestNumberOfBitesRemaining() > 1) food.TakeBiteWithDesiredNumberOfBitesRemaining(food.GetHighestNumberOfBitesRemaining() - 1, null);
        return Return(food.WorldItem, action);
    }

    // ---- what he says ----

    /// <summary>False when he keeps silent, because somebody else speaks.</summary>
    public bool TryPlayBotActionData(BotActionData action, BrainEffectInstance effect = null)
    {
        if (!botController || action == null || BotVoiceController.IsAnyoneSpeaking) return false;

        SetScreenShown(true);
        var voice = botController.VoiceController;
        if (voice.PlayAudio(action, BotVoiceController.VOImportance.DontPlayIfAnyoneSpeaking, BotVoiceController.VOType.Normal))
        {
            botController.RegisterCallback(new BrainCallback_PlayBotAction(effect, HasSpoken, voice, action));
            return true;
        }
        HideIfSilent();
        return false;
    }

    /// <summary>One after the other. All others fall silent for it.</summary>
    public bool TryPlayBotActionDataList(List<BotActionData> actions, BrainEffectInstance effect = null)
    {
        if (!botController || actions is null) return false;

        SetScreenShown(true);
        if (botController.PlayBotActionDataList(actions, BotVoiceController.VOImportance.OverrideAllSpeakers, BotVoiceController.VOType.Normal))
        {
            botController.RegisterCallback(new BrainCallback_PlayBotActionList(effect, HasSpoken, botController.VoiceController, actions));
            return true;
        }
        // No callback is registered when the list doesn't start, so the effect is completed here;
        // otherwise a brain would wait for an end that never comes.
        botController.Complete(effect, "Skipped");
        HideIfSilent();
        return false;
    }

    private void HasSpoken(BrainEffectInstance effect, string outcome)
    {
        botController.AutoUnregisterCallbackAndComplete(effect, outcome);
        // Runs only after LastLook has passed, when he may have begun another line; hence
        // HideIfSilent and not a plain hide.
        TimeManager.Invoke(HideIfSilent, LastLook);
    }
}
