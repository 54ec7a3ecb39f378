public enum BirdLocationType { Ground, Air, Perch }

/// <summary>Where a bird can sit, or circle.</summary>
public class BirdLocationNode : Component
{
    [Authored] private BirdLocationType locationType;

    /// <summary>Metres of the circle in the air.</summary>
    [Authored] private float flyingRadius = 0.1f;

    public BirdLocationType LocationType => locationType;
    public float FlyingRadius => flyingRadius;
}
