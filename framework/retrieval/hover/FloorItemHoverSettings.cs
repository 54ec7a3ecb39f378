namespace QuillfenVR;

/// <summary>How things on the floor come up to a hand that reaches down for them.</summary>
public class FloorItemHoverSettings
{
    [Authored] public SceneObject hoverEffectPrefab;

    /// <summary>One for each hand.</summary>
    [Authored] public FloorItemHoverHandZone handZonePrefab;

    // Metres above the floor: at which a thing may still begin to rise, and to which it may rise,
    // the latter multiplied for the metres between it and the nearest hand, as seen from above.
    [Authored] public float maxHeightToBeginHovering = 0.5f, maxHeightAboveGround = 0.55f;
    [Authored] public Curve maxHeightMultiplierByHandDistance = Curve.Constant(1f);

    /// <summary>Metres left between a thing and the palm.</summary>
    [Authored] public float desiredDistanceToHand = 0.04f;

    /// <summary>Metres a second, up or down, at which a thing counts as lying still; and the real seconds that it must do so.</summary>
    [Authored] public float dropVelocityIgnoreThreshold = 0.55f, dropVelocityTimeRequired = 0.6f;

    /// <summary>The share of the way up that is made good in a second.</summary>
    [Authored] public float hoverUpForceModifier = 10f;

    /// <summary>Divide what a floating thing has of spin and sideways motion, in a <see cref="Time.UsualStep"/>.</summary>
    [Authored] public float angularVelocityDamping = 1.5f, lateralVelocityDamping = 1.3f;

    /// <summary>Degrees from where the head points: a thing beyond the first is out of sight until it is back within the second.</summary>
    [Authored] public float lookAngleToIgnoreAt = 36.6f, lookAngleToRefocusAt = 30.3f;
}

/// <summary>Settings that one platform has for itself.</summary>
public class FloorItemHoverPlatformSpecificSettings
{
    public PlatformType platformType;

    /// <summary>None for any.</summary>
    public HardwareType hardwareType;
    public FloorItemHoverSettings settings;
}
