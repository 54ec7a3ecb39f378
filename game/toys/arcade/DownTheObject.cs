/*
 * Runs a timed round of ball throwing. The arcade module's start event leads to
 * ArcadeModule_OnStartSession, which gathers the balls, takes the stopper away and starts
 * TimerRoutine; that routine counts the seconds, hands out bonuses, brings balls back and at last
 * closes the session. Targets report a knock-down through OnKnockedDown, and the handlers added in
 * Register raise the score and have a fallen row stand up after a delay. InProgress links both
 * sides, because the targets ignore hits while it is false.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A minute to throw balls at three rows of figures. A row that lies flat stands up again, and balls that went astray come back.</summary>
public class DownTheObject : Component
{
    private const float FarAway = 5f, Floor = 0.4f; // metres
    private const int BonusOdds = 10; // one in so many seconds
    private const float LargestPush = 4f;

    [Authored] private ArcadeModule arcadeModule;

    /// <summary>Drops balls behind the stopper, anywhere along its x.</summary>
    [Authored] private SceneObjectTemplateSpawner ballSpawner;
    [Authored] private MinMaxRangedFloat ballSpawnXPosRange;
    [Authored] private int ballCount;

    /// <summary>Keeps the balls back between games.</summary>
    [Authored] private SceneObject ballStopper;
    [Authored] private DownTheObjectTarget[] smallTargets = [], mediumTargets = [], largeTargets = [];
    [Authored] private float smallPoints = 10f, mediumPoints = 20f, largePoints = 30f;
    [Authored] private Text timerText, scoreText;

    // In seconds.
    [Authored] private int sessionDuration = 60;
    [Authored] private float groupResetTimer = 3f, bonusDuration = 3f;

    private readonly List<SceneObject> balls = [];
    private Routine sessionTimerRoutine;
    private float score;
    private int sessionTimer;

    public bool InProgress { get; private set; }
    public float BonusDuration => bonusDuration;

    public float Score
    {
        get => score;
        private set
        {
            // The field, the module's score and the display change together here, so a new score
            // has to go through this setter and not into the field. 70 shows as 0070.
            score = arcadeModule.CurrentScore = value;
            scoreText.Value = value.ToString("0000");
        }
    }

    public int SessionTimer
    {
        get => sessionTimer;
        private set
        {
            sessionTimer = value;
            timerText.Value = value.ToString();
        }
    }

    protected override void OnCreated()
    {
        arcadeModule.OnStartSession += ArcadeModule_OnStartSession;
        Register(smallTargets, smallPoints);
        Register(mediumTargets, mediumPoints);
        Register(largeTargets, largePoints);
    }

    private void Register(DownTheObjectTarget[] group, float points)
    {
        foreach (var target in group)
        {
            target.RegisterTarget(this);
            target.OnKnockedDown += t =>
            {
                // The target clears its bonus only after this event, so IsBonus still holds for
                // the blow that felled it: 30 points become 60.
                Score += t.IsBonus ? points * 2f : points;
                if (AllDown(group)) Start(StartResetTimer(group));
            };
        }
    }

    protected override void OnDisabled()
    {
        (Score, SessionTimer) = (0f, 0);
        // The score is already cleared at this point, so a round that is cut short completes with
        // 0.
        if (InProgress) EndSession();
    }

    private void ArcadeModule_OnStartSession(ArcadeModule module)
    {
        // Later rounds keep the list, which ReplaceBalls has held at its length. On the first, 4
        // balls found of a ballCount of 6 leave 2 to spawn; if more are found than needed, the
        // count is negative and SpawnBalls does nothing.
        if (balls.Count == 0)
        {
            FindBalls();
            SpawnBalls(ballCount - balls.Count);
        }
        Score = 0f;
        ballStopper.SetActive(false);
        ResetAllTargets();
        // A timer left over from an earlier start would count the same SessionTimer down a second
        // time.
        Stop(sessionTimerRoutine);
        sessionTimerRoutine = Start(TimerRoutine()).WaitForGuest();
    }

    private void EndSession()
    {
        InProgress = false;
        ballStopper.SetActive(true);
        arcadeModule.CompleteSession();
    }

    private IEnumerator TimerRoutine()
    {
        InProgress = true;
        // The step is in the body, after the wait, so the full duration stays on display for its
        // first second.
        for (SessionTimer = sessionDuration; SessionTimer > 0;)
        {
            yield return Wait.Seconds(1f);
            SessionTimer--;
            // Drawn once a second, so a round of 60 seconds gives about six bonuses, fewer if no
            // target is free.
            if (SharedRandom.Range(0, BonusOdds) == 0 && GetRandomTarget() is { } target) target.IsBonus = true;
            ReplaceBalls();
        }
        yield return null;
        EndSession();
        ResetAllTargets();
    }

    // ---- balls ----

    /// <summary>Those of an earlier visit still lie about.</summary>
    private void FindBalls()
    {
        var kind = ballSpawner.Template.Get<WorldItem>().Data;
        foreach (var item in World.Current.Scenes.FindAll<WorldItem>())
            if (item.Data == kind && !IsFarAway(item.SceneObject)) balls.Add(item.SceneObject);
    }

    private void SpawnBalls(int count)
    {
        for (; count > 0; count--)
        {
            MoveSpawner();
            var ball = ballSpawner.SpawnObject();
            // The push is a force of up to 4 to either side, and the step's length turns it into
            // an impulse.
            ball.Get<Body>().AddForce(Vector3.Right * (SharedRandom.Range(-LargestPush, LargestPush) * Time.UsualStep), ForceKind.Impulse);
            balls.Add(ball);
        }
    }

    private void MoveSpawner() => ballSpawner.Transform.LocalPosition = ballSpawner.Transform.LocalPosition with { x = ballSpawnXPosRange.GetRandomInRange() };

    /// <summary>One that was carried off stays there, and a new one comes; one that lies below the booth, where nobody reaches it, comes back itself.</summary>
    private void ReplaceBalls()
    {
        // RemoveAll returns how many it dropped, and just as many are spawned, so the list keeps
        // its length.
        SpawnBalls(balls.RemoveAll(b => b == null || IsFarAway(b)));
        foreach (var ball in balls)
        {
            var place = Transform.ToLocalPoint(ball.Transform.Position);
            // In the booth's own frame, a ball is left alone if it is higher than Floor, if its z
            // is negative, or if its body is missing or kinematic.
            if (place.y > Floor || place.z < 0f || ball.Get<Body>() is not { IsKinematic: false } body) continue;

            // A new x for each ball keeps those that return in the same second from all landing on
            // one spot; Halt then takes away the speed they had.
            MoveSpawner();
            body.Halt();
            body.SetPose(ballSpawner.Transform.Position, Quaternion.Identity);
        }
    }

    private bool IsFarAway(SceneObject ball) => Vector3.Distance(ball.Transform.Position, Transform.Position) > FarAway;

    // ---- targets ----
    private static bool AllDown(DownTheObjectTarget[] group) => Array.TrueForAll(group, static t => t.IsDown);

    private IEnumerator StartResetTimer(DownTheObjectTarget[] group)
    {
        // Whatever stands again by then is not raised twice, since a target's Reset lifts it only
        // if it is down.
        yield return Wait.Seconds(groupResetTimer);
        Reset(group);
    }

    private void ResetAllTargets()
    {
        Reset(smallTargets);
        Reset(mediumTargets);
        Reset(largeTargets);
    }

    private static void Reset(DownTheObjectTarget[] group)
    {
        foreach (var target in group) target.Reset();
    }

    /// <summary>One that stands and is worth no more than usual; from any row as likely as from the others that have one.</summary>
    private DownTheObjectTarget GetRandomTarget()
    {
        // The row is drawn first and the target second. With one free small target and five free
        // large ones, the small one has a chance of 1 in 2 and each large one 1 in 10.
        DownTheObjectTarget[][] free =
        [
            .. new[] { smallTargets, mediumTargets, largeTargets }.Select(static g => Array.FindAll(g, static t => !t.IsDown && !t.IsBonus))
                .Where(static g => g.Length > 0)
        ];
        if (free.Length == 0) return null;

        var group = MathUtils.Random(free);
        return MathUtils.Random(group);
    }
}
