namespace Tidewick.Engine;

/// <summary>One live particle. Positions and velocities are in the space of its system: the world's, or its object's own.</summary>
public struct Particle
{
    public Vector3 position, velocity;
    public Color color;

    /// <summary>Metres across, before the system's growth over life.</summary>
    public float size;

    /// <summary>Degrees, and degrees a second.</summary>
    public float turn, spin;

    /// <summary>Seconds from birth to death, and seconds left. With none left it is gone by the next frame.</summary>
    public float life, remaining;

    /// <summary>Tells particles apart: 0 to 1, the same for all its life.</summary>
    internal float nature;
}

/// <summary>Values for particles emitted by hand. What is left out comes from the system.</summary>
public struct ParticleStart
{
    public Vector3? Position { get; set; }
    public Vector3? Velocity { get; set; }
    public Color? Color { get; set; }
    public float? Size { get; set; }
    public float? Life { get; set; }
    public float? Turn { get; set; }
}

/// <summary>Many particles at one moment of a system's run.</summary>
public struct ParticleBurst
{
    public VariedFloat count;

    /// <summary>Seconds after the start of each run.</summary>
    public float time;
}
