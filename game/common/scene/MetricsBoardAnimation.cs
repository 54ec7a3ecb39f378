using QuillfenVR;

/// <summary>Plays the clip that fits what the player has achieved.</summary>
public class MetricsBoardAnimation : Component
{
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip anim1, anim2, anim3;
    [Authored] private GoalData goal1, goal2, goal3;

    protected override void OnEnabled() =>
        anim.Play((goal3.IsComplete || goal2.IsComplete ? anim3 : goal1.IsComplete ? anim2 : anim1).Name);
}
