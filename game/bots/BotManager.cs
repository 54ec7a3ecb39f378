/*
 * Keeps the list of awake bots, tells listeners when it changes, and hands out what bots share:
 * animation proxies from a pool and costumes from a cache. OnCreated sets up the pool, the height
 * limits and the interrupt lookup, which the other methods rely on. Callers register and
 * unregister bots, and give fetched proxies back through ReleaseAnimationProxy. Leaving a scene
 * group destroys the costumes marked for it.
 */
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>Knows all bots that are awake, and keeps what they share.</summary>
public class BotManager : SingletonBehaviour<BotManager>
{
    private const int AnimationProxies = 13;

    // Set in the template.
    [Authored] private BotAnimationProxy animationProxyPrefab;
    [Authored] private BotInterruptDataMatrix botInterruptMatrix;

    private readonly List<Bot> botsInScene = [];
    private readonly List<PreloadedCostume> preloadedCostumes = [];
    private readonly Dictionary<UniqueObjectData, BotInterruptData> botInterruptDatabase = [];
    private ObjectPool<BotAnimationProxy> animationProxyPool;
    private Transform costumeParent;

    public event Action<Bot> OnBotAddedToScene = delegate { };
    public event Action<Bot> OnBotRemovedFromScene = delegate { };

    public IReadOnlyList<Bot> BotsInScene => botsInScene;

    // Metres within which bots float at the player's height. Requests can only narrow it.
    public LensManager<float> MinLocalYLens { get; } = new(static heights => LensUtils.Max(heights));
    /// <summary>
    /// The strictest request wins: maxima of 0.5 and 0.3 give 0.3, and minima of -0.5 and -0.2 give
    /// -0.2.
    /// </summary>
    public LensManager<float> MaxLocalYLens { get; } = new(static heights => LensUtils.Min(heights));

    protected override void OnCreated()
    {
        base.OnCreated();
        MinLocalYLens.AddRequest(new LensRequest<float>(this, Bot.BOT_DEFAULT_MIN_LOCAL_Y, "Default"));
        MaxLocalYLens.AddRequest(new LensRequest<float>(this, Bot.BOT_DEFAULT_MAX_LOCAL_Y, "Default"));
        animationProxyPool = new ObjectPool<BotAnimationProxy>(animationProxyPrefab, AnimationProxies, Transform);
        costumeParent = new SceneObject("Costumes", Transform).Transform;
        // Without a matrix the lookup stays empty, and GetRandomInterruptForBot answers false.
        if (botInterruptMatrix == null) return;

        // A bot listed under several interrupts keeps the last one.
        foreach (var interrupt in botInterruptMatrix.BotInterruptDatas)
            foreach (var bot in interrupt.BotsUniqueObject) botInterruptDatabase[bot] = interrupt;
    }

    protected override void OnEnabled() => MultiSceneController.Instance.OnSceneGroupTransitionPreResourceCleanup += SceneGroupIsGone;

    /// <summary>
    /// Unlike in OnEnabled, a controller that is already gone is tolerated here.
    /// </summary>
    protected override void OnDisabled() => MultiSceneController.Instance?.OnSceneGroupTransitionPreResourceCleanup -= SceneGroupIsGone;

    private void SceneGroupIsGone(SceneGroupDefinition from, SceneGroupDefinition to) => CleanupPreloadedCostumes();

    public void RegisterBot(Bot bot)
    {
        if (botsInScene.Contains(bot)) return;

        // Before the event, so that listeners find the bot in BotsInScene already.
        botsInScene.Add(bot);
        OnBotAddedToScene(bot);
    }

    public void UnregisterBot(Bot bot)
    {
        if (botsInScene.Remove(bot)) OnBotRemovedFromScene(bot);
    }

    public bool TryGetActiveBotFromWID(WorldItemData kind, out Bot bot)
    {
        // Of several bots of a kind, the one registered first wins.
        bot = botsInScene.Find(b => b.GetCurrentWorldItemData() == kind);
        return bot is not null;
    }

    public void ShowBotVisuals(bool show)
    {
        // ShowVisuals must not register or unregister bots, since changing the list breaks this
        // loop. Bots that register later aren't touched.
        foreach (var bot in botsInScene) bot.ShowVisuals(show);
    }

    /// <summary>What a bot says first when it cuts itself off. False for one that just starts anew.</summary>
    public bool GetRandomInterruptForBot(UniqueObjectData bot, out BotActionData action)
    {
        action = bot != null && botInterruptDatabase.TryGetValue(bot, out var interrupt) ? MathUtils.Random(interrupt.InterruptActionDatas) : null;
        return action is not null;
    }

    /// <summary>
    /// The clip runs from here on. Its end doesn't bring the proxy back to the pool; the caller has
    /// to.
    /// </summary>
    public BotAnimationProxy FetchAnimationProxy(AnimationClip clip)
    {
        var proxy = animationProxyPool.Fetch();
        proxy.Play(clip);
        return proxy;
    }

    /// <summary>
    /// Doesn't stop the clip: a proxy given back early needs Cancel first, or its pending Complete
    /// is still due.
    /// </summary>
    public void ReleaseAnimationProxy(BotAnimationProxy proxy)
    {
        proxy.Animation.Enabled = true; // its bot may have been frozen
        animationProxyPool.Release(proxy);
    }

    /// <summary>For the caller to claim.</summary>
    public PreloadedCostume GetCostume(BotCostumeData data)
    {
        preloadedCostumes.RemoveAll(static c => c.Data is null);
        // Until it is claimed, the same costume can be handed out again. Once it is, another
        // request for the same data builds a second one.
        var costume = preloadedCostumes.Find(c => c.Data == data && !c.IsClaimed);
        if (costume is null) preloadedCostumes.Add(costume = new PreloadedCostume(data, costumeParent));
        return costume;
    }

    /// <summary>Costumes that belong to one place go with it, worn or not.</summary>
    public void CleanupPreloadedCostumes()
    {
        // Backwards, so that RemoveAt doesn't shift entries still to be visited.
        for (int i = preloadedCostumes.Count - 1; i >= 0; i--)
        {
            if (preloadedCostumes[i].Data is not { PreloadDestroyOnTransition: true }) continue;

            preloadedCostumes[i].Destroy();
            preloadedCostumes.RemoveAt(i);
        }
    }
}
