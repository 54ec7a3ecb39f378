namespace Tidewick.Engine;

/// <summary>Holds two bodies together as if they were one.</summary>
public sealed class FixedJoint : BodyLink
{
    private protected override void Describe(List<JointRule> rules)
    {
        for (int axis = 0; axis < 3; axis++)
        {
            rules.Add(new(JointMeasure.Slide, axis));
            rules.Add(new(axis == MainAxis ? JointMeasure.Twist : JointMeasure.Swing, axis));
        }
    }
}
