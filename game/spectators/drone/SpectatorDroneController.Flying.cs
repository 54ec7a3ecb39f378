/*
 * Moves the drone's body by forces in the physics step, while other code only states wishes.
 * SetVantage names a place and grants one push, Focus or an override view gives the heading, and
 * CalculateGoal turns both into a pose for the root. OnPhysicsStep then pushes and turns the body
 * towards that pose, in Automatic mode only and while nothing holds it. SnapToGoal takes the same
 * goal but skips the flight. SetUpFlight must have run before, as the goal rests on the offsets it
 * stores.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>How it flies: pushed towards its goal, and turned to whom it films.</summary>
public partial class SpectatorDroneController
{
    /// <summary>
    /// The squared limits spare a root: near is about 0.14 m, reached about 0.07 m, and a lean
    /// needs more than 0.1 m of sideways distance.
    /// </summary>
    private const float StillDrag = 100f, NearSquared = 0.02f, ReachedSquared = 0.005f, SmallestLeanSquared = 0.01f, SmallestTurn = 0.01f, LockedSpeed = 0.001f;
    private const float Gap = 0.1f;

    /// <summary>Metres that it takes up to each side, and up, with its screen unfolded.</summary>
    private static readonly Vector2 WithScreen = new(0.23f, 0.4f);

    // Set in the template: metres a second squared, and radians.
    [Authored] private float flyForce = 10f, flyLeanForce = 10f;

    /// <summary>Force for each degree that it looks past its goal.</summary>
    [Authored] private float bodyAimForce = 10f;

    /// <summary>The point that is to be at the vantage: the gimbal's middle.</summary>
    [Authored] private Transform trackingReferencePoint;
    [Authored] private ParticleSystem[] propellerPfx = [];
    [Authored] private VariedColor lockedPropellerColor = Color.White;
    [Authored] private RotateAtSpeed[] propellerPivots = [];
    [Authored] private SceneObject hum;

    private readonly MultiInputVariableInputFloat stillness = new();
    private Vector3 rootPosFromTrackingRefPoint, goalPos;
    private Quaternion rootRotFromTrackingRefPoint, goalRot;
    private VariedColor origPropellerColor;
    private VariedFloat origPropellerSpeed;
    private bool shouldMove;

    public Transform TrackingReferencePoint => trackingReferencePoint;
    public Vector3 Vantage { get; private set; }
    public Vector3 Focus { get; private set; }
    public bool HasReachedGoal { get; private set; }
    public bool IsNearGoal { get; private set; }

    private void SetUpFlight()
    {
        // Vantage and Focus are meant for the reference point, but forces move the root. These
        // offsets let CalculateGoal convert one into the other.
        rootPosFromTrackingRefPoint = trackingReferencePoint.ToLocalPoint(Transform.Position);
        rootRotFromTrackingRefPoint = trackingReferencePoint.Rotation.Inverse * Transform.Rotation;
        // The first system's colour and speed stand for the whole array. If it is empty nothing is
        // stored, and DressPropellers has nothing to restore.
        if (propellerPfx is [var first, ..]) (origPropellerColor, origPropellerSpeed) = (first.Color, first.Speed);
    }

    /// <summary>Each call gives it one push. It flies for as long as somebody goes on calling.</summary>
    public void SetVantage(Vector3 point)
    {
        Vantage = point;
        (HasReachedGoal, IsNearGoal, shouldMove) = (false, false, true);
    }

    /// <summary>
    /// In Automatic mode OnFrame sets Focus back to the player's head, so a point given here lasts
    /// only until the next frame.
    /// </summary>
    public void SetFocus(Vector3 point) => Focus = point;
    public void SetOverrideView(SpectatorDroneView view) => OverrideView = view;

    /// <summary>
    /// Reads mode and grip only when called, so it must run again whenever either changes. The drag
    /// is for a drone parked in Manual mode, not for one in a hand.
    /// </summary>
    private void UpdateStillness() => stillness.SetValue(Mode == SpectatorDroneMode.Manual && !IsHeld ? StillDrag : 0f);

    private void DressPropellers()
    {
        bool isLocked = Mode == SpectatorDroneMode.Manual;
        foreach (var wind in propellerPfx)
        {
            wind.StaysInWorld = !isLocked;
            wind.Speed = isLocked ? LockedSpeed : origPropellerSpeed;
            wind.Color = isLocked ? lockedPropellerColor : origPropellerColor;
        }
    }

    private void SpinPropellers(bool isOn)
    {
        foreach (var propeller in propellerPivots) propeller.Enabled = isOn;
        foreach (var wind in propellerPfx) wind.IsEmissionOn = isOn;
        hum.SetActive(isOn);
    }

    protected override void OnPhysicsStep()
    {
        if (Mode != SpectatorDroneMode.Automatic || IsHeld || attachItem.HasParent) return;

        CalculateGoal(seenFrom: trackingReferencePoint.Position);
        var body = physicsItem.PrimaryRigidbody;
        if (shouldMove) Push(body);
        (goalRot * body.Rotation.Inverse).ToAngleAxis(out float degrees, out var axis);
        // A rotation of 350 degrees counts as -10, so the body turns back the short way.
        degrees = AngleUtils.NormalizedAngle(degrees);
        if (MathF.Abs(degrees) > SmallestTurn) body.AddTorque(axis * (degrees * bodyAimForce), ForceKind.Acceleration);
    }

    /// <summary>Out of the way of what a game shows the player.</summary>
    /// <returns>None where it hides nothing.</returns>
    private Vector3? FindPlaceBesideBoards()
    {
        var (eyes, place) = (Head.Position, trackingReferencePoint.Position);
        foreach (var thing in CaptionManager.Instance.KeptClear)
        {
            if (thing is not KeptClear || thing.IsBeforeEyes || thing.IsFace) continue;

            var toBoard = thing.Middle - eyes;
            var sight = Quaternion.LookRotation(toBoard);
            // The drone's place as seen along the line from eyes to board: z is depth, x and y are
            // the distances off that line.
            var seen = sight.Inverse * (place - eyes);
            // The board's half width shrinks with depth. For one 4 m away and 1 m to each side, a
            // drone at 2 m has a share of 0.5 and needs 0.5 + 0.23 = 0.73 m of room.
            float share = seen.z / toBoard.Length, room = (thing.HalfSize.x * share) + WithScreen.x;
            if (toBoard.Length < thing.FarthestReader
                && share is > 0f and < 1f
                && MathF.Abs(seen.x) < room
                && MathF.Abs(seen.y) < (thing.HalfSize.y * share) + WithScreen.y)
            {
                // Moves out on the side where it already is, keeping height and depth. Gap takes
                // it to 0.83 m in that example, past the limit of 0.73, so that it doesn't count
                // as in the way again at once.
                return eyes + (sight * (seen with { x = MathF.CopySign(room + Gap, seen.x) }));
            }
        }
        return null;
    }

    /// <summary>Less and less within the last metre.</summary>
    private void Push(Body body)
    {
        var toGoal = goalPos - body.Position;
        float squared = Vector3.Dot(toGoal, toGoal);
        (IsNearGoal, HasReachedGoal) = (squared <= NearSquared, squared <= ReachedSquared);
        if (!HasReachedGoal)
        {
            // Beyond a metre the direction alone counts, so the default force gives 10; at half a
            // metre it gives 5.
            body.AddForce((squared > 1f ? toGoal.Normalized : toGoal) * flyForce, ForceKind.Acceleration);
            // The cross product is a level axis that tips the drone towards its goal. It is zero
            // for a goal straight above or below, which needs no lean.
            var lean = Vector3.Cross(Vector3.Up, toGoal);
            if (Vector3.Dot(lean, lean) > SmallestLeanSquared) body.AddTorque(lean * flyLeanForce, ForceKind.Acceleration);
        }
        // Without a new SetVantage the drone is content where it is now, rather than drawn on to
        // the old point.
        Vantage = trackingReferencePoint.Position;
        shouldMove = false;
    }

    /// <summary>It stays level: only where it looks counts.</summary>
    private void CalculateGoal(Vector3 seenFrom)
    {
        var way = Focus - seenFrom;
        // An override view outranks Focus. With Focus practically at the viewing point there is no
        // direction to look in, so the heading falls back to identity.
        var looking = OverrideView ? OverrideView.Transform.Rotation : Vector3.Dot(way, way) < 1e-10f ? Quaternion.Identity : Quaternion.LookRotation(way);
        var heading = Quaternion.Euler(0f, looking.EulerAngles.y, 0f);
        goalRot = heading * rootRotFromTrackingRefPoint;
        goalPos = (OverrideView ? OverrideView.Transform.Position : Vantage) + (heading * rootPosFromTrackingRefPoint);
    }

    /// <summary>There at once, and still.</summary>
    public void SnapToGoal()
    {
        if (Mode == SpectatorDroneMode.Automatic) Focus = Head.Position;
        // Measured from where it will be, not from where it is, since the heading to Focus differs
        // between the two.
        CalculateGoal(seenFrom: OverrideView ? OverrideView.Transform.Position : Vantage);
        physicsItem.PrimaryRigidbody.SetPose(goalPos, goalRot);
        // Follows the new pose, because the aim is reckoned from the reference point; the
        // onlookers' camera snaps only after that.
        AimCamera(atOnce: true);
        Eye.SnapToTarget();
        if (!physicsItem.PrimaryRigidbody.IsKinematic) physicsItem.PrimaryRigidbody.Halt();
    }
}
