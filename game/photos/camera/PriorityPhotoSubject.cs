using System.Collections;
using QuillfenVR;

/// <summary>Something that cameras look for first: too large or too far away to be found by chance, or a stand-in for another thing.</summary>
public class PriorityPhotoSubject : Component
{
    private const float PatienceForManager = 0.5f;

    // Set in the template.
    /// <summary>The one on this object, unless told.</summary>
    [Authored] private WorldItem associatedWorldItem;
    [Authored] private float maxVisibleDistance = 100f;

    /// <summary>Degrees outside the frame at which a target point still counts.</summary>
    [Authored] private float allowedOffscreenAngle = 10f;
    [Authored] private bool allowSubjectWithLowScore;

    /// <summary>What photos show instead of this item.</summary>
    [Authored] private UniqueObjectData optionalSubjectRedirect;

    /// <summary>Points to look at; none means the middle of this object, where a banana is solid, too.</summary>
    [Authored] private Transform[] optionalRaycastTarget = [];
    [Authored] private Transform optionalCenterPointOverride;
    [Authored] private bool overrideBoundsMagnitude;
    [Authored] private float forcedBoundsMagnitude = 1f;

    private Vector3[] raycastTargetPositions = [];
    private Collider solid;

    public WorldItem AssociatedWorldItem => associatedWorldItem;
    public float MaxVisibleDistance => maxVisibleDistance;
    public float AllowedOffscreenAngle => allowedOffscreenAngle;
    public bool AllowSubjectWithLowScore => allowSubjectWithLowScore;
    public UniqueObjectData OptionalSubjectRedirect => optionalSubjectRedirect;
    public Transform OptionalCenterPointOverride => optionalCenterPointOverride;
    public bool OverrideBoundsMagnitude => overrideBoundsMagnitude;
    public float ForceBoundsMagnitude => forcedBoundsMagnitude;

    protected override void OnCreated()
    {
        if (associatedWorldItem == null) associatedWorldItem = Get<WorldItem>();
        if (Get<Collider>() is { IsTrigger: false } shape) solid = shape;
    }

    protected override void OnEnabled()
    {
        RefreshRaycastTargetArray();
        Start(Register());
    }

    protected override void OnDisabled()
    {
        StopRoutines();
        CameraToolManager.Instance?._UnregisterPrioritySubject(this);
    }

    private IEnumerator Register()
    {
        while (!CameraToolManager.Instance) yield return Wait.Seconds(PatienceForManager);
        CameraToolManager.Instance._RegisterPrioritySubject(this);
    }

    public void SetRaycastTarget(Transform[] targets)
    {
        optionalRaycastTarget = targets ?? [];
        RefreshRaycastTargetArray();
    }

    public void SetAllowedOffscreenAngle(float degrees) => allowedOffscreenAngle = degrees;
    public void SetAllowSubjectWithLowScore(bool allow) => allowSubjectWithLowScore = allow;

    public void RefreshRaycastTargetArray()
    {
        int count = Math.Max(optionalRaycastTarget.Length, 1);
        if (raycastTargetPositions.Length != count) raycastTargetPositions = new Vector3[count];
    }

    /// <summary>Where the points are now. The array is written anew by the next call.</summary>
    public Vector3[] GetRaycastTargetPositions()
    {
        if (optionalRaycastTarget.Length == 0) raycastTargetPositions[0] = solid ? solid.Bounds.center : Transform.Position;
        for (int i = 0; i < optionalRaycastTarget.Length; i++) raycastTargetPositions[i] = optionalRaycastTarget[i].Position;
        return raycastTargetPositions;
    }
}
