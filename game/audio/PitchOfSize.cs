using QuillfenVR;

/// <summary>A thing that has grown sounds deeper than when it was made.</summary>
/// <param name="pitches">For each size, as a multiple of the first. Without any it sounds as ever.</param>
public class PitchOfSize(PhysicsItem thing, Curve pitches)
{
    private readonly float first = SizeOf(thing);

    public float Now => pitches.Count > 0 ? pitches.Evaluate(SizeOf(thing) / first) : 1f;

    private static float SizeOf(PhysicsItem thing) => thing.LocalBounds.Size.Length * thing.Transform.WorldScale.x;
}
