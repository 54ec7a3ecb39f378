namespace QuillfenVR;

/// <summary>What a climber hangs on, and pulls down. Without a headset, a hand stays there until the other one has the next hold.</summary>
public interface IHoldsOn
{
    /// <summary>Out of the wall.</summary>
    Vector3 Outwards { get; }
}
