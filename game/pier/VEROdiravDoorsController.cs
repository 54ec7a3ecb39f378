/// <summary>Two doors that slide open while robots pass.</summary>
public class VEROdiravDoorsController : Component
{
    // Each slides along its own forward axis.
    [Authored] private Transform leftDoor, rightDoor;

    // Metres and seconds.
    [Authored] private float openDistance = 1f, openDuration = 0.2f, closeDuration = 0.2f;

    /// <summary>
    /// Holds a robot once, however many of its colliders enter, so a single Remove takes it out.
    /// </summary>
    private readonly List<Bot> botsCurrentlyWalkingThroughDoors = [];
    /// <summary>
    /// World positions taken at creation, so the doors have to stand closed then.
    /// </summary>
    private Vector3 posStartLeftDoor, posStartRightDoor;
    /// <summary>
    /// Tells which way the doors were last sent, not whether they have arrived.
    /// </summary>
    private bool areDoorsOpen;

    protected override void OnCreated() => (posStartLeftDoor, posStartRightDoor) = (leftDoor.Position, rightDoor.Position);

    protected override void OnDisabled()
    {
        botsCurrentlyWalkingThroughDoors.Clear();
        areDoorsOpen = false;
        // A tween left running would move the doors away again from the closed positions set next.
        foreach (var door in (Transform[])[leftDoor, rightDoor]) door.StopTweens();
        (leftDoor.Position, rightDoor.Position) = (posStartLeftDoor, posStartRightDoor);
    }

    /// <summary>Robots look and reach farther than they are wide; only their bodies count.</summary>
    protected override void OnTriggerEntered(Collider other)
    {
        if (other.IsTrigger || other.GetAbove<Bot>() is not { } bot || botsCurrentlyWalkingThroughDoors.Contains(bot)) return;

        botsCurrentlyWalkingThroughDoors.Add(bot);
        if (!areDoorsOpen) Slide(open: true);
    }

    /// <summary>
    /// Only takes the robot off the list; OnFrame decides about closing, so leaving and vanishing
    /// end the same way.
    /// </summary>
    protected override void OnTriggerLeft(Collider other)
    {
        if (!other.IsTrigger && other.GetAbove<Bot>() is { } bot) botsCurrentlyWalkingThroughDoors.Remove(bot);
    }

    /// <summary>A robot may also vanish between the doors.</summary>
    protected override void OnFrame()
    {
        if (!areDoorsOpen) return;

        botsCurrentlyWalkingThroughDoors.RemoveAll(static b => b == null || !b.IsActive);
        if (botsCurrentlyWalkingThroughDoors.Count == 0) Slide(open: false);
    }

    private void Slide(bool open)
    {
        areDoorsOpen = open;
        Slide(leftDoor, posStartLeftDoor, open);
        Slide(rightDoor, posStartRightDoor, open);
    }

    /// <summary>
    /// Both targets are reckoned from the closed position, not from where the door is now. A door
    /// caught halfway through closing, 0.5 metres out, still opens to 1 metre and not to 1.5. The
    /// old tween is stopped first so that two do not pull at one door.
    /// </summary>
    private void Slide(Transform door, Vector3 start, bool open)
    {
        door.StopTweens();
        if (open) door.MoveTo(start + (door.Forward * openDistance), openDuration).Ease(Easing.CubicOut);
        else door.MoveTo(start, closeDuration).Ease(Easing.CubicIn);
    }
}
