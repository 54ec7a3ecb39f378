namespace Tidewick.Engine;

public enum ParticleSource
{
    /// <summary>One point; forward.</summary>
    Point,

    /// <summary>A disc that widens forward.</summary>
    Cone,

    /// <summary>A ball; outward.</summary>
    Sphere,

    /// <summary>The forward half of a ball; outward.</summary>
    Dome,

    /// <summary>A disc across the forward axis; outward.</summary>
    Ring,

    /// <summary>A box; forward.</summary>
    Box,

    /// <summary>A mesh's surface; along its normals.</summary>
    Mesh,
}

/// <summary>The side of its object that a system points to.</summary>
public enum ParticleAim { Forward, Up, Down }

/// <summary>Where particles come to life and which way they start.</summary>
/// <remarks>In content files a list in this order will do: <c>[cone .05 20 up]</c>.</remarks>
public sealed class ParticleShape
{
    public ParticleSource source;

    /// <summary>Metres.</summary>
    public float radius = 0.1f;

    /// <summary>Degrees that a cone leans outward.</summary>
    public float angle = 25f;
    public ParticleAim aim;

    /// <summary>Particles come only from the surface of a ball, or the rim of a disc.</summary>
    public bool isHollow;

    /// <summary>The sides of a box, metres.</summary>
    public Vector3 size = Vector3.One;
    public Mesh? mesh;

    /// <summary>Picks a place and a direction of length 1.</summary>
    internal void Pick(ref ParticleDice dice, out Vector3 position, out Vector3 direction)
    {
        PickAhead(ref dice, out position, out direction);
        if (aim != ParticleAim.Forward) (position, direction) = (Turn(position), Turn(direction));
    }

    /// <summary>A quarter turn about x.</summary>
    private Vector3 Turn(Vector3 v) => aim == ParticleAim.Up ? new(v.x, v.z, -v.y) : new(v.x, -v.z, v.y);

    private void PickAhead(ref ParticleDice dice, out Vector3 position, out Vector3 direction)
    {
        (position, direction) = (Vector3.Zero, Vector3.Forward);
        switch (source)
        {
            case ParticleSource.Cone:
                var spot = Disc(ref dice);
                position = spot * radius;
                var (sin, cos) = MathF.SinCos(angle * Maths.ToRadians);
                direction = new Vector3(spot.x * sin, spot.y * sin, cos).Normalized;
                break;
            case ParticleSource.Sphere or ParticleSource.Dome:
                direction = dice.Direction();
                if (source == ParticleSource.Dome) direction.z = MathF.Abs(direction.z);
                position = direction * (radius * (isHollow ? 1f : MathF.Cbrt(dice.Next())));
                break;
            case ParticleSource.Ring:
                var place = Disc(ref dice);
                position = place * radius;
                direction = ((Vector3)place).Normalized;
                break;
            case ParticleSource.Box:
                position = Vector3.Scale(size, new Vector3(dice.Next() - 0.5f, dice.Next() - 0.5f, dice.Next() - 0.5f));
                break;
            case ParticleSource.Mesh when mesh != null:
                PickOnMesh(mesh, ref dice, out position, out direction);
                break;
        }
    }

    private Vector2 Disc(ref ParticleDice dice)
    {
        float distance = isHollow ? 1f : MathF.Sqrt(dice.Next());
        var (sin, cos) = MathF.SinCos(dice.Next() * MathF.Tau);
        return new Vector2(cos * distance, sin * distance);
    }

    private static void PickOnMesh(Mesh mesh, ref ParticleDice dice, out Vector3 position, out Vector3 direction)
    {
        (position, direction) = (Vector3.Zero, Vector3.Forward);
        var corners = mesh.Triangles();
        if (corners.Length < 3) return;

        int triangle = Math.Min((int)(dice.Next() * (corners.Length / 3)), (corners.Length / 3) - 1) * 3;
        var points = mesh.Positions;
        Vector3 a = points[corners[triangle]], b = points[corners[triangle + 1]], c = points[corners[triangle + 2]];
        float along = dice.Next(), across = dice.Next();
        if (along + across > 1f) (along, across) = (1f - along, 1f - across);
        position = a + ((b - a) * along) + ((c - a) * across);
        direction = Vector3.Cross(b - a, c - a).Normalized;
    }
}

/// <summary>Chance for looks only. Effects must not shift the game's own draws, or a seeded run would depend on what is in sight.</summary>
internal struct ParticleDice(int seed)
{
    private uint state = ((uint)seed * 0x9E3779B9u) | 1u;

    /// <summary>0 to 1.</summary>
    public float Next()
    {
        state ^= state << 13;
        state ^= state >> 17;
        state ^= state << 5;
        return (state >> 8) / 16777216f;
    }

    public Vector3 Direction()
    {
        float z = (Next() * 2f) - 1f, radius = MathF.Sqrt(1f - (z * z));
        var (sin, cos) = MathF.SinCos(Next() * MathF.Tau);
        return new(radius * cos, radius * sin, z);
    }
}
