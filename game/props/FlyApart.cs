/// <summary>What the pieces of something broken do first: they fly off to all sides.</summary>
public class FlyApart : Component
{
    // Metres and degrees a second.
    [Authored] private float outwards = 1.1f, upwards = 0.7f, spin = 500f;

    protected override void OnStarted()
    {
        foreach (var piece in AllBelow<Body>())
        {
            var way = (piece.Transform.Position - Transform.Position).Normalized;
            piece.Velocity = (way * (outwards * SharedRandom.Range(0.6f, 1.2f))) + (Vector3.Up * (upwards * SharedRandom.Range(0.4f, 1.2f)));
            piece.AngularVelocity = SharedRandom.OnSphere * (spin * Maths.ToRadians * SharedRandom.Value);
        }
    }
}

/// <summary>Puts upright what was made by something that lay any way, such as an egg, and clear of the walls beside it: a pan's would throw it out.</summary>
public class StandUpright : Component
{
    private const int Sides = 8;
    private const float OffGround = 0.003f; // metres
    private const float LightestWall = 0.3f; // kilogrammes

    private static readonly int Walls = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "IgnoreHands", "Water");
    private readonly RayHit[] hits = new RayHit[16];

    /// <summary>Metres it needs to all sides.</summary>
    [Authored] private float room;

    protected override void OnCreated()
    {
        Transform.Rotation = Quaternion.Euler(0f, Transform.EulerAngles.y, 0f);
        for (int i = 0; i < Sides; i++)
        {
            var way = Quaternion.Euler(0f, 360f * i / Sides, 0f) * Vector3.Forward;
            Transform.Position -= way * (room - FindRoom(way));
        }
    }

    /// <summary>What is light gives way: an egg that lies there, or the shells of this one.</summary>
    private float FindRoom(Vector3 way)
    {
        float free = room;
        int count = Physics.RaycastAll(Transform.Position + (Vector3.Up * OffGround), way, hits, room, Walls);
        foreach (var hit in hits.AsSpan(0, count))
            if (hit.Body is not { IsKinematic: false, Mass: < LightestWall }) free = MathF.Min(free, hit.Distance);
        return free;
    }
}
