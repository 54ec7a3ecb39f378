/// <summary>Ground that gives way a little: nothing rolls on it for long, not even downhill.</summary>
public class SoftGround : Component
{
    private const float Creeping = 0.1f, Tipping = 0.01f, SinksIn = 0.5f; // metres per second, and seconds
    private const float Leaning = 0.05f, LittleTurn = 0.1f; // metres aside for each one up
    private const float Toppling = 8f; // radians per second in a second
    private const float Upright = 8f; // degrees

    /// <summary>What a rolling thing loses at its rim in a second, in metres per second: an egg rests on the slope on which a ball does.</summary>
    [Authored] private float drag = 3.8f;

    private readonly List<Guest> touching = [];
    private Collider ground;

    protected override void OnStarted() => ground = Get<Collider>();

    protected override void OnContactBegan(Contact contact) => touching.Add(new(contact.Other, HasEdges(contact.OtherBody), 0f));
    protected override void OnContactEnded(Contact contact)
    {
        if (touching.FindIndex(t => t.Collider == contact.Other) is >= 0 and var i) touching.RemoveAt(i);
    }

    protected override void OnPhysicsStep()
    {
        // What was switched off or taken along has left without a word.
        touching.RemoveAll(static t => t.Collider == null || !t.Collider.IsTouched);
        for (int i = 0; i < touching.Count; i++)
        {
            var guest = touching[i];
            var body = guest.Collider.Body;
            if (body == null || body.IsAsleep || !body.IsBorneBy(ground, out var foot, out var up)) continue;

            float height = MathF.Max(-Vector3.Dot(foot, up), 0.01f);
            var below = EdgeBelow(body, height, up);
            bool isStuck = below is not null && IsUpright(body);
            var tipping = !isStuck && below is { } edge ? Topple(body, foot, edge)
                : guest.HasEdges ? TippingOf(body, foot, up) : Vector3.Zero;
            var rolling = body.AngularVelocity - tipping;
            float spin = rolling.Length, left = spin - (drag / height * Time.Delta);
            body.AngularVelocity = left > 0f ? tipping + (rolling * (left / spin)) : tipping;

            // Each step would set it rolling again.
            bool isCalm = left <= 0f && body.Velocity.Length < Creeping && tipping.Length * body.Spread < Tipping;
            float calmFor = isCalm ? guest.CalmFor + Time.Delta : 0f;
            if (calmFor >= SinksIn || (isCalm && isStuck && !guest.HasEdges)) body.Sleep(); // a stick's round end would roll away below it
            touching[i] = guest with { CalmFor = calmFor < SinksIn ? calmFor : 0f };
        }
    }

    /// <summary>Its turning over an edge on which it leans. That goes on, or a can would stay on its rim.</summary>
    private static Vector3 TippingOf(Body body, Vector3 foot, Vector3 up)
    {
        var axis = Vector3.Cross(foot, up);
        return axis.Length > Leaning * foot.Length ? Vector3.Project(body.AngularVelocity, axis) : Vector3.Zero;
    }

    /// <summary>What one sticks into the sand stands there, however thin it is.</summary>
    private static bool IsUpright(Body body) => Vector3.Angle(body.Rotation * Vector3.Up, Vector3.Up) < Upright;

    /// <summary>Helps it fall: near the angle at which it balances, its weight alone wouldn't get it going.</summary>
    private static Vector3 Topple(Body body, Vector3 foot, Vector3 edge)
    {
        float side = Vector3.Dot(Vector3.Cross(foot, Vector3.Up), edge);
        body.AddTorque(edge.Normalized * MathF.CopySign(Toppling, side), ForceKind.Acceleration);
        return Vector3.Project(body.AngularVelocity, edge);
    }

    /// <summary>The edge on which it stands: turned a little about that, either way, it touches the ground where it did. What lies flat or is round has none.</summary>
    private static Vector3? EdgeBelow(Body body, float height, Vector3 up)
    {
        var ahead = Vector3.Cross(up, body.Transform.Right + body.Transform.Up).Normalized;
        var (one, other) = (WayBelow(body, up, ahead), WayBelow(body, up, Vector3.Cross(up, ahead)));
        var edge = one.Length > other.Length ? one : other;
        float still = height * LittleTurn * 1.5f; // a ball's place runs a third farther
        if (edge.Length < still) return Vector3.ProjectOnPlane(body.AngularVelocity, up); // a corner: it may fall any way

        return WayBelow(body, up, edge.Normalized).Length < still ? edge : null;
    }

    /// <summary>How far the place where it touches the ground runs over it when it turns a little to and fro.</summary>
    private static Vector3 WayBelow(Body body, Vector3 up, Vector3 axis)
    {
        var aside = Vector3.Cross(axis, up) * LittleTurn;
        return body.Outermost(aside - up) - body.Outermost(-aside - up);
    }

    private static bool HasEdges(Body body) =>
        body is not null && body.AllBelow<Collider>().Any(static c => !c.IsTrigger && !c.IsRound);

    private readonly record struct Guest(Collider Collider, bool HasEdges, float CalmFor);
}
