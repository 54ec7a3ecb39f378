/// <summary>Ground that gives way a little: nothing rolls on it for long, not even downhill.</summary>
public class SoftGround : Component
{
    private const float Creeping = 0.1f, Tipping = 0.01f, SinksIn = 0.5f; // metres per second, and seconds
    private const float Leaning = 0.05f; // metres aside for each one up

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

            var tipping = guest.HasEdges ? TippingOf(body, foot, up) : Vector3.Zero;
            var rolling = body.AngularVelocity - tipping;
            float spin = rolling.Length, left = spin - (drag / MathF.Max(foot.Length, 0.01f) * Time.Delta);
            body.AngularVelocity = left > 0f ? tipping + (rolling * (left / spin)) : tipping;

            // Each step would set it rolling again.
            bool isCalm = left <= 0f && body.Velocity.Length < Creeping && tipping.Length * body.Spread < Tipping;
            float calmFor = isCalm ? guest.CalmFor + Time.Delta : 0f;
            if (calmFor >= SinksIn) body.Sleep();
            touching[i] = guest with { CalmFor = calmFor < SinksIn ? calmFor : 0f };
        }
    }

    /// <summary>Its turning over an edge on which it leans. That goes on, or a can would stay on its rim.</summary>
    private static Vector3 TippingOf(Body body, Vector3 foot, Vector3 up)
    {
        var axis = Vector3.Cross(foot, up);
        return axis.Length > Leaning * foot.Length ? Vector3.Project(body.AngularVelocity, axis) : Vector3.Zero;
    }

    private static bool HasEdges(Body body) =>
        body is not null && body.AllBelow<Collider>().Any(static c => !c.IsTrigger && c is not (SphereCollider or CapsuleCollider));

    private readonly record struct Guest(Collider Collider, bool HasEdges, float CalmFor);
}
