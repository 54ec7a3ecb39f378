/// <summary>Ground that gives way a little: nothing rolls on it for long, not even downhill.</summary>
public class SoftGround : Component
{
    /// <summary>What a rolling thing loses at its rim in a second, in metres per second: an egg rests on the slope on which a ball does.</summary>
    [Authored] private float drag = 2.4f;

    private readonly List<Collider> touching = [];

    protected override void OnContactBegan(Contact contact) => touching.Add(contact.Other);
    protected override void OnContactEnded(Contact contact) => touching.Remove(contact.Other);

    protected override void OnPhysicsStep()
    {
        // What was switched off or taken along has left without a word.
        touching.RemoveAll(static c => c == null || !c.IsTouched);
        foreach (var collider in touching)
        {
            var body = collider.Body;
            if (body == null || body.IsAsleep) continue;

            float spin = body.AngularVelocity.Length, left = spin - (drag / MathF.Max(body.Spread, 0.01f) * Time.Delta);
            body.AngularVelocity = left > 0f ? body.AngularVelocity * (left / spin) : Vector3.Zero;
        }
    }
}
