using System.Collections;

/// <summary>A hoop that pulses when something flies through it.</summary>
public class HoopGoal : Component
{
    /// <summary>Its size over the time of a pulse.</summary>
    [Authored] private Curve scoreTweenCurve = new([]);
    [Authored] private float scoreTweenTime = 0.2f; // seconds

    // Its circle: where it begins, in turns; metres from the middle; seconds for one turn.
    [Authored] private float circleStart, circleOffset = 1f, loopTime = 1f;

    private Routine scoreTweenRoutine;

    public event Action<HoopGoal> OnScored = delegate { };

    public float CircleStart => circleStart;
    public float CircleOffset => circleOffset;
    public float LoopTime => loopTime;

    protected override void OnTriggerEntered(Collider other)
    {
        if (scoreTweenRoutine is { IsRunning: true }) return;

        scoreTweenRoutine = Start(ScoreTweenRoutine());
        OnScored(this);
    }

    private IEnumerator ScoreTweenRoutine()
    {
        try
        {
            yield return Wait.Over(scoreTweenTime, way => Transform.LocalScale = Vector3.One * scoreTweenCurve.Evaluate(way));
        }
        finally
        {
            Transform.LocalScale = Vector3.One * scoreTweenCurve.Evaluate(1f);
        }
    }
}
