namespace QuillfenVR;

/// <summary>Tells what a head looks at, many times a second.</summary>
public class GazeHeadController : Component
{
    private const int MAX_NUM_RAYCAST_HITS = 8;

    [Authored] private float timeBetweenGazeChecks = 0.04f;
    [Authored] private float gazeDistance = 20f;
    [Authored] private WorldItem headWorldItem;

    private readonly RayHit[] hits = new RayHit[MAX_NUM_RAYCAST_HITS];
    private float timeOfLastGazeCheck;
    private GazeTargetController activeGazeTarget;

    /// <summary>Looked at wherever the head points, by a player whose eyes are a screen.</summary>
    public GazeTargetController Target { get; set; }

    /// <summary>At every check that finds the head looking at a target.</summary>
    public event Action<GazeHeadController, GazeTargetController> OnGazeStart;
    public event Action<GazeHeadController, GazeTargetController> OnGazeEnd;

    protected override void OnFrame()
    {
        if (Time.Now - timeOfLastGazeCheck <= timeBetweenGazeChecks) return;

        timeOfLastGazeCheck = Time.Now;
        CheckGaze();
    }

    protected override void OnDisabled() => EndActiveGazeIfExists();

    private void CheckGaze()
    {
        var way = Target ? (Target.Transform.Position - Transform.Position).Normalized : Transform.Forward;
        int count = Physics.RaycastAll(Transform.Position, way, hits, gazeDistance, 1 << Layers.GAZE_TRIGGERS_INT, triggers: true);
        if (count == MAX_NUM_RAYCAST_HITS)
            Log.Warning("Maximum number of raycast hits in array exceeded for GazeHeadController, this will causes unexpected results", this);
        if (count == 0)
        {
            EndActiveGazeIfExists();
            return;
        }
        int nearest = 0;
        for (int i = 1; i < count; i++)
            if (hits[i].Distance < hits[nearest].Distance) nearest = i;
        var target = hits[nearest].Collider.Get<GazeTargetController>();
        if (activeGazeTarget != null && (activeGazeTarget != target || !target.IsInRange(this))) EndActiveGazeIfExists();
        if (target != null) StartNewGaze(target);
    }

    private void StartNewGaze(GazeTargetController target)
    {
        if (!target.GazeStart(this)) return;

        activeGazeTarget = target;
        OnGazeStart?.Invoke(this, target);
        Report(target, WorldEvents.GAZE_BEGAN);
    }

    public void EndActiveGazeIfExists()
    {
        if (activeGazeTarget == null) return;

        activeGazeTarget.GazeEnd(this);
        OnGazeEnd?.Invoke(this, activeGazeTarget);
        Report(activeGazeTarget, WorldEvents.GAZE_ENDED);
        activeGazeTarget = null;
    }

    private void Report(GazeTargetController target, string verb)
    {
        if (target.GetWorldItemData == null) Log.Error($"Started gazing at an object with no WorldItem: {target.Name}", target);
        else WorldEventsManager.Instance?.EventOccurredItemAppliedToItem(headWorldItem.Data, target.GetWorldItemData, verb);
    }
}

/// <summary>Notices when heads look at it. Its collider is on the layer of gaze triggers.</summary>
public class GazeTargetController : Component
{
    [Authored] private WorldItem worldItem;

    /// <summary>Metres from which it can be looked at; 0 for any distance.</summary>
    [Authored] private float gazeCutoffRange;

    private readonly HashSet<GazeHeadController> gazingHeads = [];

    // Each head, then the first and the last one.
    public event Action<GazeTargetController, GazeHeadController> OnSpecificGazeStart;
    public event Action<GazeTargetController, GazeHeadController> OnSpecificGazeEnd;
    public event Action<GazeTargetController> OnGazeStart;
    public event Action<GazeTargetController> OnGazeEnd;

    public float GazeCutoffRange => gazeCutoffRange;
    public WorldItemData GetWorldItemData => worldItem == null ? null : worldItem.Data;

    /// <summary>By a player whose eyes are a screen, and who means nobody else.</summary>
    public bool IsMeant => gazingHeads.Any(head => head.Target == this);

    public bool IsCurrentlyGazedUpon(GazeHeadController head) => gazingHeads.Contains(head);

    internal bool IsInRange(GazeHeadController head) =>
        gazeCutoffRange == 0f || head.Target == this || Vector3.Distance(Transform.Position, head.Transform.Position) <= gazeCutoffRange;

    /// <summary>False from too far away.</summary>
    public bool GazeStart(GazeHeadController head)
    {
        if (!IsInRange(head)) return false;
        if (!gazingHeads.Add(head)) return true;

        OnSpecificGazeStart?.Invoke(this, head);
        if (gazingHeads.Count == 1) OnGazeStart?.Invoke(this);
        return true;
    }

    public void GazeEnd(GazeHeadController head)
    {
        if (!gazingHeads.Remove(head)) return;

        OnSpecificGazeEnd?.Invoke(this, head);
        if (gazingHeads.Count == 0) OnGazeEnd?.Invoke(this);
    }
}
