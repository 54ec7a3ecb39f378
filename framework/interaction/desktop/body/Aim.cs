namespace QuillfenVR.Desktop;

/// <summary>Where the pointer leads, in the play space: from the eyes along a way, and to the first thing there.</summary>
internal readonly record struct Aim(Vector3 Eye, Vector3 Way, bool Touches, RayHit Hit)
{
    public void Deconstruct(out Vector3 eye, out Vector3 way) => (eye, way) = (Eye, Way);
}
