namespace Tidewick.Engine;

/// <summary>Pushes away from a point, less with distance, not at all from beyond the radius (0: no end, no decrease).</summary>
/// <param name="Lift">Metres that the point is taken to lie lower, to throw things up.</param>
public readonly record struct Explosion(Vector3 From, float Force, float Radius, float Lift = 0f)
{
    public void Push(Body body, ForceKind kind = ForceKind.Force)
    {
        var (nearest, distance) = (body.WorldCenterOfMass, float.PositiveInfinity);
        foreach (var collider in body.Matter.Colliders)
        {
            var point = collider.ClosestPoint(From);
            float away = Vector3.Distance(point, From);
            if (away < distance) (nearest, distance) = (away > 0 ? point : nearest, away);
        }
        if (!float.IsFinite(distance)) distance = Vector3.Distance(nearest, From);
        if (Radius > 0 && distance >= Radius) return;

        float strength = Radius > 0 ? Force * (1f - (distance / Radius)) : Force;
        body.AddForceAt((nearest - (From - new Vector3(0, Lift, 0))).Normalized * strength, nearest, kind);
    }
}
