/*
 * Runs the comedy act as a fixed number of turns, each made of a countdown, a stretch of quiet,
 * two topics, a joke and a pause for the reaction. A bot's turn plays a random joke and gets its
 * laugh, while a guest's turn polls a few flags every frame. Microphone updates, soundboard
 * buttons and the stomach effect set those flags from outside the routine, so a turn has to reset
 * them before it reads them. CleanUp undoes the subscriptions to microphone and soundboard.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Stand-up comedy: for each turn the teleprompter shows two topics, and the performer has a moment to make a joke of them.</summary>
/// <remarks>A joke is whatever makes noise: words, a few sounds from the soundboard, or an upset stomach.</remarks>
public class TheaterStandUpPerformanceController : TheaterPerformanceController
{
    private const float SecondsOfQuiet = 0.5f, NearestMouth = 0.1f;

    // Set in the scene.
    [Authored] private int numTopics = 5;
    [Authored] private float maxTopicDuration = 8f, reactionDuration = 5f;

    // Loudness that counts as speech; silence that ends it; speech that it takes.
    [Authored] private float speechDetectionThreshold = 0.1f, speechEndSilenceLength = 0.5f, minTimeBeforeSpeechIsJoke = 1.5f;
    [Authored] private BotActionData[] tempBotJokes = [];

    /// <summary>Two for each turn; their icons are shown.</summary>
    [Authored] private WorldItemData[] topicDatas = [];
    [Authored] private int numberOfButtonsBeforeConsideredJoke = 3;
    [Authored] private WorldItemData performanceData;

    private TheaterSoundboardController soundboard;
    private TheaterMicrophoneController microphone;
    private ItemConsumptionEffect stomach;
    private float lastSpeechDetectedTime, totalSpeechTime;
    /// <summary>
    /// speechDetected is the verdict on the newest microphone update alone; the other two say, for
    /// a guest's whole turn, whether a joke has begun and whether it is over.
    /// </summary>
    private bool speechStarted, speechEnded, speechDetected;
    private int buttonsPressed;

    protected override void OnEnabled()
    {
        // Looked up once and kept; if the head had no mouth yet, it is tried again at the next
        // waking.
        if (stomach == null && Rig.Head.Mouth is { } mouth) stomach = Array.Find(mouth.AllBelow<ItemConsumptionEffect>(), static e => e.Name == "Barf");
        if (stomach != null) stomach.OnEffectActivated += DidVomit;
    }

    protected override void OnDisabled()
    {
        if (stomach != null) stomach.OnEffectActivated -= DidVomit;
    }

    protected override void OnStarted()
    {
        // Five turns need ten topics: with seven in the scene, missing is 3, and three of the
        // seven are drawn again at random. Without them the last turns would read past the end of
        // the array.
        int missing = (2 * numTopics) - topicDatas.Length;
        if (missing <= 0) return;

        Log.Error(
            "Standup Comedy needs to have at least twice as many topic datas as there are number of topics for the player to talk about! Adding temporary topic datas for now",
            this);
        topicDatas = [.. topicDatas, .. Enumerable.Range(0, missing).Select(_ => MathUtils.Random(topicDatas))];
    }

    protected override IEnumerator DoPerformanceAsync()
    {
        // The new order decides the pairs: turn 0 takes entries 0 and 1, turn 4 takes 8 and 9.
        MathUtils.Shuffle(topicDatas);
        soundboard = Theater.LeftToolsTrack.CurrentPayload is { } payload ? payload.Get<TheaterSoundboardController>() : null;
        if (soundboard != null) soundboard.OnSoundEffectButtonPressed += ButtonPressed;
        SetLive(false);
        Report(WorldEvents.OPENED);
        for (int turn = 0; turn < numTopics; turn++)
        {
            yield return Start(Theater.Teleprompter.ShowCountdownAsync());
            Theater.Teleprompter.ShowWaitScreen("Warming up audience...");
            Listen(true);
            yield return WaitForQuiet();

            // Presses made during the countdown or the wait for quiet don't count towards this
            // joke.
            buttonsPressed = 0;
            Theater.Teleprompter.ShowTopicScreen(topicDatas[2 * turn], topicDatas[(2 * turn) + 1]);
            SetLive(true);
            if (BotPerformer != null) yield return LetBotJoke();
            else yield return LetGuestJoke();

            SetLive(false);
            Listen(false);
            yield return Wait.Seconds(reactionDuration);
        }
        Finish();
    }

    protected override void CleanUp()
    {
        // StopPerformance stops the routines before it comes here, so no turn can subscribe again
        // afterwards.
        Report(WorldEvents.CLOSED);
        Listen(false);
        if (soundboard != null) soundboard.OnSoundEffectButtonPressed -= ButtonPressed;
        soundboard = null;
    }

    private IEnumerator WaitForQuiet()
    {
        // Judge sets speechDetected from outside; one loud frame puts the count back to zero, so
        // 0.4 seconds of quiet and then a cough mean another full half second.
        for (float quiet = 0f; quiet < SecondsOfQuiet; quiet = speechDetected ? 0f : quiet + Time.Delta) yield return null;
    }

    private IEnumerator LetBotJoke()
    {
        var joke = MathUtils.Random(tempBotJokes);
        BotPerformer.PlayBotAction(null, joke);
        yield return Wait.Seconds(joke.VoClip.Length);
        Theater.Audience.React(TheaterAudienceReactionType.Laughter);
    }

    /// <summary>
    /// Clears the flags first, because Judge or DidVomit may have set them before the topics were
    /// shown.
    /// </summary>
    private IEnumerator LetGuestJoke()
    {
        (lastSpeechDetectedTime, totalSpeechTime, speechStarted, speechEnded) = (0f, 0f, false, false);
        Theater.Teleprompter.ShowTimerAsync(maxTopicDuration); // so long until the first word
        // maxTopicDuration limits only the time before a joke begins; once speechStarted is set,
        // the loop waits for speechEnded.
        for (float time = 0f; !speechEnded && (speechStarted || time < maxTopicDuration); time += Time.Delta)
        {
            if (buttonsPressed >= numberOfButtonsBeforeConsideredJoke) speechStarted = speechEnded = true;
            yield return null;
        }
        Theater.Audience.React(speechStarted ? TheaterAudienceReactionType.Laughter : TheaterAudienceReactionType.Confusion);
        Theater.Teleprompter.ShowWaitScreen(speechStarted ? "[LAUGH]" : "[...]");
        if (speechStarted) WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(performanceData, WorldEvents.SCORED, 1f);
    }

    // ---- what counts as a joke ----

    public void ButtonPressed() => buttonsPressed++;
    public void DidVomit(ItemConsumptionEffect effect) => speechStarted = speechEnded = true;

    private void SetLive(bool isLive)
    {
        if (Theater.Microphone != null) Theater.Microphone.SetLiveIndicator(isLive);
    }

    /// <summary>The microphone may be another one each turn.</summary>
    private void Listen(bool listens)
    {
        // Lets go of the microphone remembered from the last call, as Theater.Microphone may have
        // changed since. This also keeps Judge from being added twice.
        if (microphone is not null) microphone.OnListenUpdate -= Judge;
        microphone = listens ? Theater.Microphone : null;
        if (microphone is not null) microphone.OnListenUpdate += Judge;
    }

    private void Judge(TheaterMicrophoneController heard, float[] samples, int count, float proximity)
    {
        // The loudness is a root mean square: samples 0.3 and -0.1 give the root of 0.1 / 2, about
        // 0.22, which is above the default threshold of 0.1. A count of zero gives NaN, which
        // fails the comparison and so passes for silence.
        float sum = 0f;
        for (int i = 0; i < count; i++) sum += samples[i] * samples[i];
        speechDetected = proximity >= NearestMouth && MathF.Sqrt(sum / count) > speechDetectionThreshold;
        if (speechDetected)
        {
            // The first loud update begins the joke but adds no time. With the defaults, 1.0
            // second of words doesn't yet let a pause end the joke; after 0.6 more the total is
            // 1.6, and the next silence of over 0.5 seconds does.
            if (speechStarted) totalSpeechTime += Time.Delta;
            (speechStarted, lastSpeechDetectedTime) = (true, Time.Now);
        }
        else if (speechStarted && totalSpeechTime > minTimeBeforeSpeechIsJoke && Time.Now - lastSpeechDetectedTime > speechEndSilenceLength) speechEnded = true;
    }

    private void Report(string verb) => WorldEventsManager.Instance.EventOccurredSingleItem(performanceData, verb);
}
