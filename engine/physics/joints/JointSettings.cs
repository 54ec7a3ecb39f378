namespace Tidewick.Engine;

public enum JointMotion { Locked, Limited, Free }

/// <summary>How far a joint lets its body go along an axis (metres) or turn about it (degrees).</summary>
public record struct JointLimit
{
    public float limit;

    /// <summary>The share of the speed that comes back from the end, 0 to 1.</summary>
    public float bounciness;

    /// <summary>Kept for those who read it back: the end acts in time by itself.</summary>
    public float contactDistance;

    public JointLimit(float limit, float bounciness = 0f, float contactDistance = 0f) =>
        (this.limit, this.bounciness, this.contactDistance) = (limit, bounciness, contactDistance);
}

/// <summary>Makes a limit soft; a spring of 0 leaves it hard.</summary>
public record struct JointSpring
{
    public float spring, damper;

    public JointSpring(float spring, float damper = 0f) => (this.spring, this.damper) = (spring, damper);
}

/// <summary>Pulls a joint's body to its target like a spring, never harder than the greatest force.</summary>
public record struct JointDrive
{
    public float spring, damper, maxForce;

    public JointDrive(float spring, float damper = 0f, float maxForce = float.PositiveInfinity) =>
        (this.spring, this.damper, this.maxForce) = (spring, damper, maxForce);
}

[Flags]
public enum JointProjection { None = 0, Position = 1, Rotation = 2 }
