using QuillfenVR;

// A pointer knows where the shot should go, and the slingshot how high to aim for it.
public partial class SlingshotController : IDrawnByOtherHand, IWorksByTrigger
{
    private const float SlowestShot = 10f; // m/s: an arm draws what is heavy farther than a pointer does

    private Vector3 mark;

    public Ray Draw => new(tensionPoint.Position, -Transform.Forward);

    public float LongestDraw => 0.35f;

    public Vector3 Mark { set => mark = value; }

    public void Load(InteractionHandController hand) => hand.GrabGrabbable(acornGrabber.Get<GrabbableItem>());

    /// <summary>As strong as the pull, but towards the mark, and an apple gets there as well. What is out of reach gets the best throw that there is.</summary>
    private Vector3 AimAtMark(Body shot, Vector3 impulse)
    {
        if (thisPickupable.CurrInteractableHand is not { IsLedByPointer: true }) return impulse;

        float speed = MathF.Max(SlowestShot, impulse.Length / shot.Mass);
        if (PhysicalProjectilePathPlanner.CalculateTrajectorySolutionsForFixedSpeed(shot.Position, speed, mark, out var low, out _) > 0) return low * shot.Mass;
        return (MathUtils.SetY(mark - shot.Position, 0f).Normalized + Vector3.Up).Normalized * (speed * shot.Mass);
    }
}
