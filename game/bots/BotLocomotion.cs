using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;
using QuillfenVR.SceneManagement;

/// <summary>Moves the place that a bot hovers above: straight on, over the navigation networks, or along a path.</summary>
public class BotLocomotion : Component
{
    // Bits: 1 starts from where the bot is, 2 goes from the last point to the first, 4 holds the bot at the height of the points.
    public enum PathTypes
    {
        Forwards, ForwardsSlideIn, Backwards, BackwardsSlideIn,
        SnapPerfectly, SnapPerfectlySlideIn, BackwardsSnapPerfectly, BackwardsSnapPerfectlySlideIn,
    }

    public enum PathLookTypes { FaceMovementDirection, ContinueLookAtLogic }

    /// <summary>Metres within which a bot is there already.</summary>
    public const float MOVEMENT_EPSILON = 0.01f;
    private const float SlowestHover = 0.05f, NextFrame = 0.001f;

    // Set in the template.
    [Authored] private Bot bot;
    [Authored] private float fullHoverSpeed = 3f;
    [Authored] private float timeToReachFullHoverSpeed = 0.25f;

    /// <summary>Metres before the end over which the bot slows down.</summary>
    [Authored] private float hoverDecelerationRange = 0.75f;

    private readonly List<Vector3> points = [];
    private int next;
    private float speedMultiplier, currHoverSpeedRatio;
    private bool isSnapping, isPaused;
    private PathLookTypes pathLookType;
    private Vector3 currentDestination, nextDestination;
    private Bot.FloatHeightTypes? floatModeToReturnTo;
    private BrainEffectInstance currentRunningEffect;

    /// <summary>A travel has arrived, or gives way to another one. With the effect that wanted it.</summary>
    public event Action<BotLocomotion, BrainEffectInstance> OnLocomotionCompleted = delegate { };
    public event Action<BotLocomotion, NavNetworkArea> OnClosestNavAreaChanged = delegate { };

    public Bot Bot => bot;
    public bool IsLocomoting { get; private set; }
    public bool IsCurrentlySnappingPerfectly => IsLocomoting && isSnapping;
    public PathLookTypes CurrentPathLookType => IsLocomoting ? pathLookType : PathLookTypes.ContinueLookAtLogic;
    public NavNetworkArea CurrentClosestNavArea { get; private set; }

    public static bool IsPathTypeSlideIn(PathTypes type) => Has(type, 1);
    public static bool IsPathTypeBackwards(PathTypes type) => Has(type, 2);
    public static bool IsPathTypeSnapped(PathTypes type) => Has(type, 4);
    private static bool Has(PathTypes type, int bit) => Enum.IsDefined(type) && ((int)type & bit) != 0;

    protected override void OnEnabled()
    {
        Start(FindAreaAgain());
        if (IsLocomoting) Start(Travel()); // the bot fell asleep on its way
    }

    /// <summary>Areas wake one after the other, and the nearest may be the last.</summary>
    private IEnumerator FindAreaAgain()
    {
        yield return null;

        RefreshNavAndSceneStateBasedOnCurrentPosition();
    }

    protected override void OnDisabled() => StopRoutines();
    protected override void OnStarted() => RefreshNavAndSceneStateBasedOnCurrentPosition();

    // ---- travels ----

    public void MoveToPosition(BrainEffectInstance effect, Vector3 target, bool usePathfinding, PathTypes type, PathLookTypes look, float speedMultiplier = 1f)
    {
        if (usePathfinding && NavManager.Instance)
            CalculatePathThenBeginLocomotion(effect, NavManager.Instance.FindPath(bot.StandingPosition, target), type, look, speedMultiplier);
        else BeginLocomotion(effect, [target], look, IsPathTypeSnapped(type), speedMultiplier);
    }

    public void MoveAlongPath(BrainEffectInstance effect, QuillfenVR.Path path, PathTypes type, PathLookTypes look, float speedMultiplier = 1f) =>
        CalculatePathThenBeginLocomotion(effect, path.WaypointPositions, type, look, speedMultiplier * path.SpeedMultiplier);

    public void CalculatePathThenBeginLocomotion(BrainEffectInstance effect, IReadOnlyList<Vector3> way, PathTypes type, PathLookTypes look, float speedMultiplier)
    {
        if (IsPathTypeBackwards(type)) way = [.. way.Reverse()];
        if (way.Count > 0 && !IsPathTypeSlideIn(type)) bot.SetStandingPosition(way[0]);
        BeginLocomotion(effect, way, look, IsPathTypeSnapped(type), speedMultiplier);
    }

    public void BeginLocomotion(BrainEffectInstance effect, IReadOnlyList<Vector3> way, PathLookTypes look, bool snapPerfectly, float speedMultiplier)
    {
        GiveWay();
        if (way.Count == 0)
        {
            // A frame later: whoever sent the bot has yet to listen.
            TimeManager.Invoke(TellCompleted, effect, NextFrame);
            return;
        }
        floatModeToReturnTo = snapPerfectly ? bot.FloatMode : null;
        if (snapPerfectly) bot.FloatLockToPivot(null);
        points.Clear();
        points.AddRange(way);
        (isSnapping, pathLookType, currentRunningEffect, IsLocomoting) = (snapPerfectly, look, effect, true);
        this.speedMultiplier = speedMultiplier;
        HeadFor(next = 0);
        if (IsActive) Start(Travel());
    }

    /// <summary>Ends the travel under way where the bot is, for another one or a jump.</summary>
    internal void GiveWay()
    {
        if (!IsLocomoting) return;

        var replaced = currentRunningEffect;
        CancelLocomotion();
        OnLocomotionCompleted(this, replaced);
        if (!IsLocomoting) return;

        // Who heard that sent the bot off at once.
        TimeManager.Invoke(TellCompleted, currentRunningEffect, NextFrame);
        CancelLocomotion();
    }

    private void TellCompleted(object effect) => OnLocomotionCompleted(this, (BrainEffectInstance)effect);

    /// <summary>Stops where the bot is. Nobody is told.</summary>
    public void CancelLocomotion()
    {
        StopRoutines();
        currentRunningEffect = null;
        EndTravel();
    }

    /// <summary>Holds the travel under way, or the next one.</summary>
    public void SetPausedState(bool isPaused)
    {
        this.isPaused = isPaused;
        RefreshNavAndSceneStateBasedOnCurrentPosition();
    }

    private IEnumerator Travel()
    {
        RefreshNavAndSceneStateBasedOnCurrentPosition();
        yield return Wait.PhysicsStep;

        while (isPaused || !Advance())
        {
            RefreshNavAndSceneStateBasedOnCurrentPosition();
            yield return Wait.PhysicsStep;
        }
        var effect = currentRunningEffect;
        currentRunningEffect = null;
        EndTravel();
        OnLocomotionCompleted(this, effect);
    }

    /// <summary>True when the bot stands on the last point.</summary>
    private bool Advance()
    {
        var place = bot.StandingPosition;
        float left = 0f;
        for (int i = next; i < points.Count; i++) left += Vector3.Distance(place, points[i]);
        if (left <= float.Epsilon) return true;

        currHoverSpeedRatio = MathF.Min(currHoverSpeedRatio + (Time.StepLength / timeToReachFullHoverSpeed), 1f);
        float slowdown = hoverDecelerationRange > 0f ? Maths.Clamp01(left / hoverDecelerationRange) : 0f;
        float step = Time.StepLength * MathF.Max(SlowestHover, slowdown * currHoverSpeedRatio * fullHoverSpeed * speedMultiplier);
        for (int i = next; i < points.Count; i++)
        {
            HeadFor(next = i);
            float distance = Vector3.Distance(place, points[i]);
            if (step <= distance && distance > 0f)
            {
                place = step == distance ? points[i] : place + ((points[i] - place) * (step / distance));
                break;
            }
            step -= distance;
            place = points[i];
        }
        bot.SetStandingPosition(place);
        return false;
    }

    private void HeadFor(int place) => (currentDestination, nextDestination) = (points[place], points[Math.Min(place + 1, points.Count - 1)]);

    private void EndTravel()
    {
        currHoverSpeedRatio = 0f;
        if (floatModeToReturnTo is { } mode) bot.SetFloatMode(mode);
        floatModeToReturnTo = null;
        IsLocomoting = false;
        RefreshNavAndSceneStateBasedOnCurrentPosition();
    }

    // ---- where the bot is, and where it looks ----

    public void RefreshNavAndSceneStateBasedOnCurrentPosition()
    {
        if (!NavManager.Instance || bot == null) return;

        var closest = NavManager.Instance.GetClosestArea(bot.StandingPosition);
        if (closest == CurrentClosestNavArea) return;

        CurrentClosestNavArea = closest;
        OnClosestNavAreaChanged(this, closest);
        if (closest == null
            || closest.SceneObject.Scene == SceneObject.Scene
            || closest.GetSceneController() is not { } scene
            || scene == this.GetSceneController())
        {
            return;
        }

        Transform.SetParent(scene.TransientRoot);
        Log.Info($"{this} moved to a navNetworkArea in scene '{scene.SceneName}', so it has been reparented to that transient root.", this);
    }

    /// <summary>The way ahead, which turns into the next stretch a metre before each corner.</summary>
    public Vector3 GetDesiredForwardBasedOnCurrentDestination()
    {
        if (!IsLocomoting) return Transform.Forward;

        var way = currentDestination - bot.StandingPosition;
        var beyond = (nextDestination - currentDestination).Normalized;
        if (beyond == Vector3.Zero) return way.Normalized == Vector3.Zero ? Transform.Forward : way.Normalized;

        return Vector3.Lerp(way.Normalized, beyond, 1f - way.Length).Normalized;
    }
}

/// <summary>Waits until the travel that an effect began has ended.</summary>
public class BrainCallback_BotLocomotion : BrainCallback
{
    public BrainCallback_BotLocomotion(BrainEffectInstance effect, Action<BrainEffectInstance, string> complete, BotLocomotion bot) : base(effect, complete) =>
        Listen<Action<BotLocomotion, BrainEffectInstance>>(
            (_, travelled) => FinishIf(travelled == effect), h => bot.OnLocomotionCompleted += h, h => bot.OnLocomotionCompleted -= h);
}
