/*
 * Answers a whistle a moment after the blowing ends. OnBlowEnd books Respond through TimeManager,
 * and a new blow cancels what is still booked, so of several quick blows the last is answered.
 * Respond reports to the world item if the bird bot is active in the scene, or else plays a clip
 * where the scene's substitute stands. In scenes that the dictionary lacks it stays silent.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Whoever blows this whistle is answered: by the host who knows birds, or from somewhere in the woods.</summary>
public class BirdWhistleResponder : Component
{
    [Authored] private BlowableItem blowableItem;
    [Authored] private float waitBeforeResponseTime = 1f, responseCooldownTime = 3f;
    [Authored] private UniqueObjectData birdBotData;

    // From where it sounds while he is elsewhere.
    [Authored] private UniqueObjectData forestFakeBirdBotData, hikingFakeBirdBotData, geyserFakeBirdBotData;
    [Authored] private AudioSourceHelper birdBotResponseHelper;
    [Authored] private SoundClip[] fakeBirdBotResponseClips = [];
    [Authored] private ParticleSystem bubbleFX;
    [Authored] private BuoyancyBodyController buoyancyBodyController;

    private Dictionary<string, UniqueObjectData> sceneToFakeBirdBotData;
    /// <summary>
    /// Minus infinity lets the first answer pass the cooldown.
    /// </summary>
    private float lastResponseTime = float.NegativeInfinity;
    private bool waitingOnResponse;

    protected override void OnCreated() =>
        sceneToFakeBirdBotData = new()
        {
            [Scenes.FOREST] = forestFakeBirdBotData,
            [Scenes.HIKING] = hikingFakeBirdBotData,
            [Scenes.GEYSER] = geyserFakeBirdBotData,
        };

    protected override void OnEnabled()
    {
        blowableItem.OnBlowBegin += BlowableItem_OnBlowBegin;
        blowableItem.OnBlowEnd += BlowableItem_OnBlowEnd;
    }

    protected override void OnDisabled()
    {
        blowableItem.OnBlowBegin -= BlowableItem_OnBlowBegin;
        blowableItem.OnBlowEnd -= BlowableItem_OnBlowEnd;
    }

    private void BlowableItem_OnBlowBegin(BlowableItem item, Transform mouth)
    {
        if (waitingOnResponse) TimeManager.CancelInvoke(Respond);
        waitingOnResponse = false;
        if (buoyancyBodyController != null && buoyancyBodyController.PercentageUnderwater > 0.9f) bubbleFX.Play();
    }

    private void BlowableItem_OnBlowEnd(BlowableItem item, Transform mouth)
    {
        waitingOnResponse = true;
        TimeManager.Invoke(Respond, waitBeforeResponseTime);
        if (bubbleFX != null) bubbleFX.Stop();
    }

    private void Respond()
    {
        // By the defaults, an answer from the woods at 11 seconds silences Respond until 14; a
        // blow that ends at 12 comes due at 13 and is dropped, not put off.
        if (Time.Now < lastResponseTime + responseCooldownTime) return;

        waitingOnResponse = false;
        if (!sceneToFakeBirdBotData.TryGetValue(World.Current.Scenes.Active.Name, out var substitute)) return;

        // The report does not set lastResponseTime, so only the answer from the woods starts a
        // cooldown.
        if (Find(birdBotData) is { SceneObject.ActiveInHierarchy: true }) blowableItem.WorldItem.Report(WorldEvents.ACTIVATED);
        else if (Find(substitute) is { } place)
        {
            AudioManager.Instance.Play(MathUtils.Random(fakeBirdBotResponseClips), birdBotResponseHelper, place.Transform.Position);
            lastResponseTime = Time.Now;
        }
    }

    /// <summary>
    /// Asks whether the object exists before it fetches it, and gives null otherwise, which both
    /// patterns in Respond turn down.
    /// </summary>
    private static UniqueObject Find(UniqueObjectData data) =>
        UniqueObjectManager.Instance.UniqueObjectExists(data) ? UniqueObjectManager.Instance.GetObjectByUniqueObjectData(data) : null;
}
