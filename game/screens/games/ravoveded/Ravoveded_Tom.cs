/*
 * Chooses Tom's mood and draws it. Every animateTime seconds OnFrame runs MoodCheck, which derives
 * the mood from the manager's stats, and then MoodSwitch, which shows the next picture. The hand
 * interrupts this through ChangeMood and Action. While an action runs, actionRoutine is set and
 * keeps MoodCheck from overriding its mood. SetManager has to come first, since both methods read
 * the manager.
 */
using System.Collections;
using QuillfenVR;

/// <summary>The pet. Each of its moods is two pictures that take turns.</summary>
public class Ravoveded_Tom : Component
{
    /// <summary>
    /// Compared with the sum of three stats. The manager starts each at 3, which makes 9, so Tom
    /// begins sad and one point more lifts him.
    /// </summary>
    private const int WellFrom = 10;
    private const float ActionSeconds = 3f;

    [Authored] private SpriteRenderer tomSprite;
    [Authored] private Sprite[] neutralSprites = [], readingSprites = [], coolSprites = [], sleepingSprites = [];
    [Authored] private Sprite[] hungrySprites = [], eatingSprites = [], sadSprites = [], deadSprites = [];

    // Beside him, when they fit.
    [Authored] private SceneObject notes1, notes2, heart1, heart2, boombox, book;
    [Authored] private float animateTime = 0.5f;

    /// <summary>His game's cartridge: hosts hear from it how he is.</summary>
    [Authored] private WorldItemData tomCartData;

    private Ravoveded_Manager manager;
    private TomsMood mood;
    private float animateTick;
    private bool frameOne = true;
    private Routine actionRoutine;

    public TomsMood Mood => mood;

    public void SetManager(Ravoveded_Manager value) => manager = value;

    protected override void OnFrame()
    {
        animateTick += Time.Delta;
        if (animateTick <= animateTime) return;

        animateTick = 0f;
        MoodCheck();
        MoodSwitch();
    }

    public void ChangeMood(TomsMood newMood)
    {
        mood = newMood;
        // A given mood lasts if it is Hungry or an action is running. Otherwise this call works it
        // out anew from the stats.
        MoodCheck();
    }

    /// <summary>Does something for a while.</summary>
    public void Action(TomsMood actionMood)
    {
        // A new gift replaces the action under way, so its three seconds start afresh.
        Stop(actionRoutine);
        actionRoutine = Start(ActionRoutine(actionMood));
    }

    private IEnumerator ActionRoutine(TomsMood actionMood)
    {
        mood = actionMood;
        // Draws at once, without waiting for the next tick.
        MoodSwitch();
        try
        {
            yield return Wait.Seconds(ActionSeconds);
        }
        finally
        {
            actionRoutine = null; // also when the game is left meanwhile
        }
        // Has to follow the clearing of actionRoutine, or it would return without doing anything.
        MoodCheck();
    }

    /// <summary>How he is follows from his stats, unless he is busy or waits for food.</summary>
    public void MoodCheck()
    {
        if (actionRoutine is not null || mood == TomsMood.Hungry) return;

        int sum = manager.Fud + manager.Luv + manager.Slf;
        // The manager keeps each stat at 1 or more, so 3 is the lowest sum. Dead is not final: a
        // sum of 4 makes him sad at the next check.
        if (sum == 3)
        {
            mood = TomsMood.Dead;
            WorldEventsManager.Instance.EventOccurredSingleItem(tomCartData, WorldEvents.DEACTIVATED);
        }
        else if (sum < WellFrom)
        {
            mood = TomsMood.Sad;
        }
        else if (mood != TomsMood.Sleeping)
        {
            // Drawn at each check while he is well and awake, so he falls asleep sooner or later.
            // Once asleep he skips this branch, and sleeps until his sum drops below WellFrom or
            // the hand gives him another mood.
            mood = SharedRandom.Range(0, 100) == 99 ? TomsMood.Sleeping : TomsMood.Neutral;
            if (mood == TomsMood.Neutral) WorldEventsManager.Instance.EventOccurredSingleItem(tomCartData, WorldEvents.ACTIVATED);
        }
    }

    /// <summary>The mood's next picture, with what belongs to it.</summary>
    private void MoodSwitch()
    {
        var set = mood switch
        {
            TomsMood.Reading => readingSprites,
            TomsMood.Cool => coolSprites,
            TomsMood.Sleeping => sleepingSprites,
            TomsMood.Hungry => hungrySprites,
            TomsMood.Eating => eatingSprites,
            TomsMood.Sad => sadSprites,
            TomsMood.Dead => deadSprites,
            _ => neutralSprites,
        };
        bool isCool = mood == TomsMood.Cool, isPetted = manager.Hand.GetState == RavovededHandState.Petting;
        // Each set needs two pictures, as both indexes are used in turn.
        tomSprite.Sprite = set[frameOne ? 1 : 0];
        notes1.SetActive(isCool && frameOne);
        notes2.SetActive(isCool && !frameOne);
        heart1.SetActive(isPetted && frameOne);
        heart2.SetActive(isPetted && !frameOne);
        boombox.SetActive(isCool);
        book.SetActive(mood == TomsMood.Reading);
        // Petting adds love at every second picture, about one point a second with the default
        // animateTime. ChangeStat also restarts the countdown to the next loss of love.
        if (isPetted && frameOne) manager.ChangeStat(TomStats.Luv, 1);
        frameOne = !frameOne;
    }
}
