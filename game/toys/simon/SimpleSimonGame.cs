using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Shows which stones to hit, one more each time. Whoever repeats it gets on; after a wrong hit it is shown again.</summary>
public class SimpleSimonGame : Component
{
    private const float BeforeNextHint = 0.4f; // seconds
    private const int FlashesWhenDone = 3;

    /// <summary>Which targets to hit, in this order.</summary>
    public class GamePattern
    {
        [Authored] private List<int> pattern = [];

        public GamePattern() { }
        public GamePattern(params List<int> pattern) => this.pattern = pattern;
        public IReadOnlyList<int> Pattern => pattern;
    }

    [Authored] private List<SimonTargetPrefabIniter> targetIniters = [];
    [Authored] private List<GamePattern> gamePatterns = [new(2, 3, 0), new(1, 0, 2, 3), new(1, 2, 3, 0)];

    /// <summary>It begins with two at once.</summary>
    [Authored] private bool skipFirstStep = true;

    /// <summary>One for each pattern.</summary>
    [Authored] private List<MeshRenderer> progressionLightRenderers = [];
    [Authored] private Material onMaterial;
    [Authored] private AudioSourceHelper completeSoundHelper;

    private readonly List<SimonTarget> targets = [];
    private int challengeIndex, stepIndex, subStepIndex;
    private bool hasToldEnd;
    private Routine showing, showingSuccess;

    public event Action OnCompletedGame = delegate { };

    public IReadOnlyList<SimonTarget> Targets => targets;

    /// <summary>The last pattern is done; the stones still flash for whoever hits them.</summary>
    public bool IsComplete => challengeIndex >= gamePatterns.Count;

    /// <summary>While it shows something, other than that a hit was right.</summary>
    public bool AnyRoutinesActive => showing is { IsRunning: true };

    private IReadOnlyList<int> Pattern => gamePatterns[challengeIndex].Pattern;
    private int FirstStep => skipFirstStep ? 1 : 0;

    protected override void OnStarted()
    {
        foreach (var initer in targetIniters) targets.Add(initer.LastSpawned);
        Listen();
        if (progressionLightRenderers.Count != gamePatterns.Count) Log.Warning("Don't have enough progression displays to match the number of patterns!", this);
    }

    protected override void OnEnabled()
    {
        (stepIndex, subStepIndex) = (FirstStep, 0);
        Listen();
        if (IsComplete && !hasToldEnd) Show(ShowCompleteHintAsync()); // the guest left before its end
    }

    protected override void OnDisabled()
    {
        foreach (var target in targets) target.OnHit -= OnHit;
    }

    private void Listen()
    {
        foreach (var target in targets)
        {
            target.OnHit -= OnHit;
            target.OnHit += OnHit;
        }
    }

    protected virtual bool IsHitItemValid(SimonTarget target, WorldItem item) => true;

    protected virtual void CompleteGame()
    {
        hasToldEnd = true;
        OnCompletedGame();
    }

    // ---- a hit ----

    private void OnHit(SimonTarget target, WorldItem item)
    {
        if (IsComplete)
        {
            if (!AnyRoutinesActive) target.Success(suppressSound: false);
            return;
        }
        StopShowing();
        if (targets.IndexOf(target) != Pattern[subStepIndex] || !IsHitItemValid(target, item))
        {
            subStepIndex = 0;
            Show(ShowFailHintAsync());
        }
        else if (subStepIndex < LastStep)
        {
            subStepIndex++;
            target.Success(suppressSound: false);
        }
        else FinishStep(target);
    }

    /// <summary>A short pattern may have fewer entries than one begins with.</summary>
    private int LastStep => Math.Min(stepIndex, Pattern.Count - 1);

    private void FinishStep(SimonTarget target)
    {
        stepIndex++;
        subStepIndex = 0;
        if (stepIndex < Pattern.Count)
        {
            showingSuccess = Start(ShowSuccessHintAsync(target));
            return;
        }
        challengeIndex++;
        stepIndex = FirstStep;
        for (int i = 0; i < challengeIndex && i < progressionLightRenderers.Count; i++) progressionLightRenderers[i].SharedMaterial = onMaterial;
        Show(ShowCompleteHintAsync());
    }

    // ---- what it shows ----

    /// <summary>What to hit next, from the first one on. Nothing once all is done.</summary>
    public void ShowHint()
    {
        if (IsComplete) return;

        StopShowing();
        subStepIndex = 0;
        Show(ShowHintAsync());
    }

    private void Show(IEnumerator steps) => showing = Start(steps);

    private void StopShowing()
    {
        Stop(showing);
        Stop(showingSuccess);
    }

    private IEnumerator ShowHintAsync()
    {
        for (int i = 0; i <= LastStep; i++) yield return targets[Pattern[i]].Success(suppressSound: false);
    }

    private IEnumerator ShowSuccessHintAsync(SimonTarget target)
    {
        yield return target.Success(suppressSound: false);
        yield return Wait.Seconds(BeforeNextHint);
        yield return ShowHintAsync();
    }

    private IEnumerator ShowFailHintAsync()
    {
        yield return All(static t => t.Fail());
        yield return ShowHintAsync();
    }

    private IEnumerator ShowCompleteHintAsync()
    {
        yield return null; // the stones wake up after the game
        for (int i = 0; i < FlashesWhenDone; i++) yield return All(static t => t.Success(suppressSound: true));
        completeSoundHelper.Play();
        if (IsComplete) CompleteGame();
        else yield return ShowHintAsync();
    }

    private Routine All(Func<SimonTarget, Routine> flash)
    {
        Routine last = null;
        foreach (var target in targets) last = flash(target);
        return last;
    }
}
