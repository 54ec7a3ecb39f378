namespace Tidewick.Engine;

/// <summary>Keeps the anchors of two bodies between a least and a greatest distance, like a rubber band.</summary>
public sealed class SpringJoint : BodyLink
{
    private const int AllAxes = 7;

    [Authored] private float spring = 10f;
    [Authored] private float damper = 0.2f;
    [Authored] private float minDistance;
    [Authored] private float maxDistance;

    /// <summary>Newtons for each metre too far or too near.</summary>
    public float Spring { get => spring; set => Set(out spring, value); }
    public float Damper { get => damper; set => Set(out damper, value); }
    public float MinDistance { get => minDistance; set => Set(out minDistance, value); }
    public float MaxDistance { get => maxDistance; set => Set(out maxDistance, value); }

    private protected override bool IsElastic => true;

    private protected override void Describe(List<JointRule> rules)
    {
        if (spring <= 0 && damper <= 0) return;

        rules.Add(new(JointMeasure.Distance, AllAxes)
        {
            Min = minDistance > 0 ? minDistance : float.NegativeInfinity, Max = MathF.Max(minDistance, maxDistance), Spring = spring, Damper = damper,
        });
    }
}
