using QuillfenVR;

/// <summary>Lets the mouse lean a joystick's stick, wherever one looks: by its pushes alone. The keys that walk lean it, too.</summary>
public class JoyStickGrip : Component, ILeadsPointer, ISteers
{
    private const float LeanPerPush = 7f;

    /// <summary>A little more than the stick can, so that it gets there.</summary>
    private const float MostDegrees = 48f;

    private GrabbableItem stick;
    private Quaternion rest;
    private Vector2 lean;
    private float arm; // from the stick's foot to where it was taken
    private bool isLeantByKeys;

    public bool IsSteering => true;

    protected override void OnCreated() => (stick, rest) = (Get<GrabbableItem>(), Transform.LocalRotation);
    protected override void OnEnabled() => stick.OnGrabbed += Centre;
    protected override void OnDisabled() => stick.OnGrabbed -= Centre;

    private void Centre(GrabbableItem item, InteractionHandController hand) =>
        (lean, arm) = (Vector2.Zero, Vector3.Distance(hand.GetGrabPointPos(), Transform.Position));

    public void Turn(Vector2 push) => lean = Vector2.ClampLength(lean + (push * LeanPerPush), 1f);

    /// <summary>Without a key it stands upright again, unless the mouse leans it.</summary>
    public void Go(Vector2 way, bool isFast, float seconds)
    {
        bool isDown = way != Vector2.Zero;
        if (isDown || isLeantByKeys) lean = way;
        isLeantByKeys = isDown;
    }

    public bool TryFindWay(Ray sight, out Vector3 way)
    {
        var spot = rest * Quaternion.Euler(lean.y * MostDegrees, 0f, -lean.x * MostDegrees) * (Vector3.Up * arm);
        way = Transform.Position + Transform.Parent.ToWorldDirection(spot) - stick.CurrInteractableHand.GetGrabPointPos();
        return true;
    }

    public Vector3? FindWatched(Ray sight) => GameConsoleManager.Instance.Screen.Alive is { } screen ? screen.Position : null;
}
