using QuillfenVR;
using QuillfenVR.Brain;
using static BotLocomotion;

/// <summary>Somebody crosses the water over leaves that drift by, a lane at each honk. Who misses one, or drifts away on it, begins anew.</summary>
public class LeapFrogController : Component
{
    private const float FootRoom = 0.5f; // metres around the traveller in which a leaf counts
    private const float BackSpeed = 2f, HurrySpeed = 3f;
    private const int LastLane = 5;
    private const float SecondsAcross = 1.8f; // from one lane to the next
    private const float ShownAhead = 0.9f, StillAhead = 1.3f; // metres aside; who honks a moment late still gets it
    private const float ToMiddle = 4f; // a second

    /// <summary>The leaves of one lane.</summary>
    public class Lane
    {
        [Authored] private List<Transform> laneObjects = [];

        public List<Transform> LaneObjects => laneObjects;
    }

    /// <summary>The lanes drift to the right and to the left by turns, a metre a second.</summary>
    [Authored] private Lane[] lanes = [];
    [Authored] private float laneLength = 40f;

    /// <summary>How high a leaf lies along its lane, from 0 to 1.</summary>
    [Authored] private Curve heightCurve = new();
    [Authored] private LeapFrogHorn horn;
    [Authored] private UniqueObjectData jewlerBot;
    [Authored] private Transform leapFrogStart, leapFrogEnd, laneOnePosition;

    /// <summary>How far it is from one lane to the next, in metres.</summary>
    [Authored] private float laneWidth = 2.5f;
    [Authored] private WorldItemData platformData;

    /// <summary>Hangs where a honk would bring the traveller now.</summary>
    [Authored] private SceneObject arrow;

    private readonly Collider[] below = new Collider[16];
    private BotLocomotion botLoco;
    private bool isSentBack;

    // The leaf on which the traveller rides, and where on it.
    private Transform leaf;
    private Vector3 onLeaf;

    /// <summary>Honks since the last start.</summary>
    public int CurrentLane { get; private set; }
    public bool ConnectionComplete { get; private set; }

    private Vector3 Traveller { get => botLoco.Bot.StandingPosition; set => botLoco.Bot.SetStandingPosition(value); }

    protected override void OnStarted() => botLoco = UniqueObjectManager.Instance.GetObjectByUniqueObjectData(jewlerBot).Get<Bot>().LocomotionController;

    protected override void OnEnabled() => horn.OnHonked += Horn_OnHonked;

    /// <summary>The next visit finds the traveller at the start, and not on a leaf that sleeps.</summary>
    protected override void OnDisabled()
    {
        horn.OnHonked -= Horn_OnHonked;
        if (!botLoco) return;

        botLoco.OnLocomotionCompleted -= LocomotionCompleted;
        if (CurrentLane == 0) return;

        botLoco.CancelLocomotion();
        Traveller = leapFrogStart.Position;
        (CurrentLane, ConnectionComplete, isSentBack, leaf) = (0, false, false, null);
    }

    private void Horn_OnHonked()
    {
        if (botLoco.IsLocomoting || ConnectionComplete) return;

        // Who stands at the start already needn't be called there.
        if (CurrentLane == 0 && Vector3.Distance(Traveller, leapFrogStart.Position) < FootRoom) CurrentLane = 1;
        CurrentLane++;
        ConnectionComplete = CurrentLane == LastLane;
        Send(CurrentLane switch
        {
            1 => leapFrogStart.Position,
            LastLane => leapFrogEnd.Position,
            _ when FindAhead(CurrentLane - 2, StillAhead) is { } next => next.Position + DriftMeanwhile(CurrentLane - 2),
            2 => laneOnePosition.Position,
            _ => Traveller + (Vector3.Forward * laneWidth),
        }, 1f);
    }

    /// <summary>The leaf that is right ahead at the honk is met where it will be.</summary>
    private Vector3 DriftMeanwhile(int lane) => Transform.ToWorldDirection(Vector3.Right) * (DriftOf(lane) * SecondsAcross);

    private Transform FindAhead(int lane, float room)
    {
        float aside = Transform.ToLocalPoint(Traveller).x;
        foreach (var drifting in lanes[lane].LaneObjects)
            if (MathF.Abs(drifting.LocalPosition.x - aside) < room) return drifting;
        return null;
    }

    private void ShowAhead()
    {
        int lane = Math.Max(CurrentLane, 1) - 1;
        var place = botLoco.IsLocomoting || ConnectionComplete ? null : lane == lanes.Length ? leapFrogEnd : FindAhead(lane, ShownAhead);
        arrow.SetActive(place != null);
        if (place != null) arrow.Transform.Position = place.Position;
    }

    private static float DriftOf(int lane) => lane % 2 == 0 ? 1f : -1f;

    private void Send(Vector3 target, float speed)
    {
        botLoco.OnLocomotionCompleted -= LocomotionCompleted;
        leaf = null;
        botLoco.MoveToPosition(null, target, usePathfinding: false, PathTypes.Forwards, PathLookTypes.FaceMovementDirection, speed);
        botLoco.OnLocomotionCompleted += LocomotionCompleted;
    }

    private void SendBack(float speed)
    {
        isSentBack = true;
        CurrentLane = 1;
        Send(leapFrogStart.Position, speed);
    }

    private void LocomotionCompleted(BotLocomotion traveller, BrainEffectInstance effect)
    {
        botLoco.OnLocomotionCompleted -= LocomotionCompleted;
        if (isSentBack || CurrentLane == 1)
        {
            isSentBack = false;
            return;
        }
        if (ConnectionComplete) Get<WorldItem>().Report(WorldEvents.ACTIVATED);
        else if (FindLeaf() is { } found) (leaf, onLeaf) = (found, Traveller - found.Position);
        else SendBack(BackSpeed);
    }

    private Transform FindLeaf()
    {
        int count = Physics.OverlapSphere(Traveller, FootRoom, below);
        for (int i = 0; i < count; i++)
            if (below[i].GetAbove<WorldItem>() is { } item && item.Data == platformData) return below[i].Transform;
        return null;
    }

    protected override void OnFrame()
    {
        for (int i = 0; i < lanes.Length; i++)
            foreach (var drifting in lanes[i].LaneObjects) Drift(drifting, DriftOf(i) * Time.Delta);

        ShowAhead();
        if (!leaf) return;

        onLeaf *= MathF.Exp(-ToMiddle * Time.Delta);
        Traveller = leaf.Position + onLeaf;
        if (Vector3.Distance(Traveller, Transform.Position) > laneLength * 0.25f) SendBack(HurrySpeed);
    }

    /// <summary>Around its end to the other one.</summary>
    private void Drift(Transform drifting, float way)
    {
        var at = drifting.LocalPosition;
        float height = heightCurve.Evaluate((at.x + (laneLength / 2f)) / laneLength);
        float x = at.x + way;
        if (MathF.Abs(x) > laneLength / 2f && x * way > 0f) x = -MathF.CopySign(laneLength / 2f, x);
        drifting.LocalPosition = new Vector3(x, height, at.z);
    }
}
