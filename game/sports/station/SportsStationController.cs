using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

/// <summary>Ball sports against a host. What the guest gives him decides which one they play.</summary>
/// <remarks>Here: what becomes of a thing that he is given. Beside it: how a sport ends, catch, and what has been won.</remarks>
public partial class SportsStationController : PropertyItem
{
    private const float ClosedHands = 0f, OpenHands = 1.25f; // how far the host reaches for things
    private const float StepAway = 2f; // metres

    // Set in the template. The host is found anew whenever the station wakes.
    [Authored] private UniqueObjectData botUniqueObjectData;

    /// <summary>Where he waits during a sport that doesn't need him.</summary>
    [Authored] private UniqueObjectData outOfWayPosition;

    /// <summary>Whoever plays stands there.</summary>
    [Authored] private TeleportZoneData gameplayZoneData;

    /// <summary>To where he throws things back, and where else they lie well while something is there.</summary>
    [Authored] private UniqueObjectData itemReturnPointData;
    [Authored] private UniqueObjectData[] otherReturnPoints = [];

    /// <summary>The index of a sport in what is saved is its place here.</summary>
    [Authored] private ItemSportRelation[] itemSportRelations = [];

    /// <summary>The only one that can be played until it has been.</summary>
    [Authored] private ItemSportRelation firstSport;
    [Authored] private List<WorldItemData> ballBasedSports = [];
    [Authored] private NonSportableItemType[] itemsThatAreTooImportantToSport = [];
    [Authored] private WorldItemData[] cartridgeOrJoystickWorldItemData = [];
    [Authored] private BotActionData cartridgeOrJoystickResponseVO, genericCantSportWithItemClipData;
    [Authored] private BotActionData[] needToCompleteFirstSportClipsNoBallData = [], needToCompleteFirstSportClipsBallData = [];
    [Authored] private SoundClip ballSpawnSound;
    [Authored] private MusicSongCollectionData musicSongCollection;

    private readonly Dictionary<WorldItemData, SportController> itemToSportDictionary = [];
    private Bot sportsBot;
    private SportController activeSport;
    private SportableItem itemGivenToBot;
    private bool firstSportCompleted;

    /// <summary>The guest came here while something was still flying to the host: what arrives by then is no challenge.</summary>
    private float givenElsewhereUntil;

    /// <summary>The one that begins; none once all is over, also after things with which nobody can play.</summary>
    public event Action<SportController> OnChangedActiveSport = delegate { };

    public Bot SportsBot => sportsBot;
    public SportController ActiveSport => activeSport;
    public SportableItem ItemGivenToBot => itemGivenToBot;
    public SoundClip BallSpawnSound => ballSpawnSound;

    /// <summary>The first sport, as it stands among the others.</summary>
    private ItemSportRelation Introduction => Array.Find(itemSportRelations, r => r.sport == firstSport.sport);
    private BotInventoryController Hands => sportsBot.InventoryController;

    [Serializable]
    public class ItemSportRelation
    {
        public SportController sport;
        public bool Unlocked;
        public WorldItemData[] items = [];
        public BotActionData firstTimeAudioClipData;
        public BotActionData[] repeatAudioClipData = [];

        public SportController Sport => sport;
        public WorldItemData[] Items => items;
        public BotActionData FirstTimeAudioClipData => firstTimeAudioClipData;
        public BotActionData RepeatAudioClipData => MathUtils.Random(repeatAudioClipData);
    }

    [Serializable]
    public class NonSportableItemType
    {
        public List<WorldItemData> items = [];
        public List<BotActionData> clipDatas = [];

        public List<WorldItemData> Items => items;
        public List<BotActionData> ClipDatas => clipDatas;
    }

    // ---- life ----

    protected override void FlexibleAwake()
    {
        HidePipe();
        SetUpLines();
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        sportsBot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botUniqueObjectData);
        Hands.OnItemAdded += SportsBot_OnItemAdded;
        TeleportManager.Instance.OnTeleport += TeleportManager_OnTeleport;
        foreach (var relation in itemSportRelations)
        {
            relation.sport.OnHighScoreChanged += SportHighScoreChanged;
            if (ProgressionManager.IsFreeplay && relation.sport.GoalOnPlay != null) GoalManager.Instance.CompleteGoal(relation.sport.GoalOnPlay);
            relation.sport.DoSceneLoadChecks();
        }
    }

    protected override void OnStarted()
    {
        foreach (var relation in itemSportRelations)
        {
            relation.Unlocked |= ProgressionManager.IsFreeplay;
            foreach (var kind in relation.items)
            {
                if (itemToSportDictionary.TryAdd(kind, relation.sport)) continue;

                Log.Warning($"Tried to add relation ({kind.Name}, {relation.sport.Name}) "
                    + $"but an existing entry of ({kind.Name}, {itemToSportDictionary[kind].Name}) already exists. "
                    + "Please ensure only one relation exists per WorldItemData.", this);
            }
        }
        firstSportCompleted |= ProgressionManager.IsFreeplay;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        if (sportsBot) Hands.OnItemAdded -= SportsBot_OnItemAdded;
        TeleportManager.Instance?.OnTeleport -= TeleportManager_OnTeleport;
        foreach (var relation in itemSportRelations) relation.sport.OnHighScoreChanged -= SportHighScoreChanged;
        StopAtOnce();
    }

    // ---- what the host is given ----

    private void SportsBot_OnItemAdded(WorldItem item)
    {
        bool isChallenge = Time.Now >= givenElsewhereUntil;
        givenElsewhereUntil = 0f;
        if (activeSport || IsWantedByBrain(item)) return;

        bool isHere = TeleportManager.Instance.CurrentZoneData == gameplayZoneData;
        if (!isHere || !isChallenge)
        {
            // It was still on its way to him when the guest left, or came.
            if (isHere || Vector3.Distance(sportsBot.Transform.Position, ReturnPlace) < StepAway) Hands.LayInventory(() => ReturnPlace);
            return;
        }
        if (FindRefusal(item) is { } refusal)
        {
            if (!IsIntroduced) BringFirstBall();
            Close(refusal);
        }
        else if (FindRelation(item.Data) is { } relation) StartSport(relation, item);
        else Start(PlayCatch_Async(item));
    }

    private bool IsWantedByBrain(WorldItem item)
    {
        foreach (var request in Hands.ActiveItemRequests)
            if (request.Priority > 0 && request.DoesItemMatch(item)) return true;
        return false;
    }

    private BotActionData FindRefusal(WorldItem item)
    {
        if (item.PickupableItem is { Enabled: false }) return genericCantSportWithItemClipData;
        if (Array.Find(itemsThatAreTooImportantToSport, t => t.items.Contains(item.Data)) is { } important) return MathUtils.Random(important.clipDatas);
        if (cartridgeOrJoystickWorldItemData.Contains(item.Data)) return cartridgeOrJoystickResponseVO;
        if (IsIntroduced || item.Data == firstSport.items[0]) return null;

        return MathUtils.Random(ballBasedSports.Contains(item.Data) ? needToCompleteFirstSportClipsBallData : needToCompleteFirstSportClipsNoBallData);
    }

    private bool IsIntroduced => firstSportCompleted || Introduction.Unlocked;

    /// <summary>The one that he asks for may be out at sea.</summary>
    private void BringFirstBall()
    {
        var tray = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(itemReturnPointData).Transform.Position;
        var ball = World.Current.Scenes.FindAll<PickupableItem>().Where(i => i.WorldItem.Data == firstSport.items[0]).MinBy(i => Vector3.Distance(i.Transform.Position, tray));
        if (ball != null && Vector3.Distance(ball.Transform.Position, tray) > StepAway) ball.Rigidbody?.SetPose(tray, Quaternion.Identity);
    }

    private ItemSportRelation FindRelation(WorldItemData kind)
    {
        if (!firstSportCompleted && kind == firstSport.items[0])
        {
            (firstSport.Unlocked, Introduction.Unlocked) = (Introduction.Unlocked, true);
            return firstSport;
        }
        return itemToSportDictionary.TryGetValue(kind, out var sport) ? Array.Find(itemSportRelations, r => r.sport == sport) : null;
    }

    private void StartSport(ItemSportRelation relation, WorldItem item)
    {
        activeSport = relation.sport;
        OnChangedActiveSport(activeSport);
        WorldItem.Report(WorldEvents.ACTIVATED);
        MusicManager.Instance.StopOrFadeOut(2f);
        var line = relation.Unlocked ? relation.RepeatAudioClipData : relation.firstTimeAudioClipData;
        relation.Unlocked = true;
        StateChanged();

        if (itemGivenToBot?.SceneObject.Alive is not null)
            Log.Error("Destroying existing item given to bot because we're starting a new sport. This shouldn't happen.", this);
        ForgetGivenItem();
        itemGivenToBot = new SportableItem(item, spawnActive: false);
        currentCatchPlayingItem = null;
        if (itemGivenToBot.SceneObject == null)
        {
            Log.Error("Failed to make a world item copy of this item. This shouldn't happen.", this);
            Close(genericCantSportWithItemClipData);
            return;
        }
        itemGivenToBot.SceneObject.Transform.Position = ReturnPlace; // whoever quits before it is over finds it there
        RegisterEventsForCurrentSport();
        Hands.SetRadiusMultiplier(ClosedHands);
        activeSport.StartGame(line);
    }

    private void ForgetGivenItem()
    {
        if (itemGivenToBot?.SceneObject.Alive is { } copy) Destroy(copy);
        itemGivenToBot = null;
    }

    // ---- for the sports ----

    public void MoveBotOutOfWay() => MoveBotOutOfWay(outOfWayPosition);

    public void MoveBotOutOfWay(UniqueObjectData position)
    {
        if (sportsBot) sportsBot.MoveToPosition(null, position);
    }

    public void PlayMusicFromSpeakers(SportController sport) =>
        MusicManager.Instance.Play(musicSongCollection, sport.MusicSource, 0f, 0.5f, crossfade: false, 0f, MusicManager.NextSong);
}
