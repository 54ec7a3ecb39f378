/// <summary>Ground that gives way a little: nothing rolls on it for long, not even downhill.</summary>
public class SoftGround : Component
{
    private const float Creeping = 0.1f, SinksIn = 0.5f; // metres per second, and seconds

    /// <summary>What a rolling thing loses at its rim in a second, in metres per second: an egg rests on the slope on which a ball does.</summary>
    [Authored] private float drag = 2.4f;

    private readonly List<(Collider Collider, float CalmFor)> touching = [];

    protected override void OnContactBegan(Contact contact) => touching.Add((contact.Other, 0f));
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
            var (collider, calmFor) = touching[i];
            var body = collider.Body;
            if (body == null || body.IsAsleep) continue;

            float spin = body.AngularVelocity.Length, left = spin - (drag / MathF.Max(body.Spread, 0.01f) * Time.Delta);
            body.AngularVelocity = left > 0f ? body.AngularVelocity * (left / spin) : Vector3.Zero;

            // Each step would set it rolling again.
            calmFor = left <= 0f && body.Velocity.Length < Creeping ? calmFor + Time.Delta : 0f;
            if (calmFor >= SinksIn) body.Sleep();
            touching[i] = (collider, calmFor < SinksIn ? calmFor : 0f);
        }
    }
}
