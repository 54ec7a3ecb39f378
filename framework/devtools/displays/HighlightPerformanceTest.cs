namespace QuillfenVR;

/// <summary>Two ways to keep highlights on moving things, to be compared in a profiler: copying each pose (left), or hanging on them (right).</summary>
public class HighlightPerformanceTest : Component
{
    [Authored] private Transform methodA_TargetRoot;

    // Paired by place.
    [Authored] private List<Transform> methodA_Targets = [];
    [Authored] private List<Transform> methodA_Highlights = [];
    [Authored] private Transform methodB_TargetRoot;
    [Authored] private Transform methodB_HighlightRoot;

    protected override void OnFrame()
    {
        float height = MathF.Sin(Time.Now);
        methodA_TargetRoot.Position = new Vector3(-2f, height, 0f);
        for (int i = 0; i < methodA_Targets.Count; i++)
        {
            var (target, highlight) = (methodA_Targets[i], methodA_Highlights[i]);
            highlight.MatchPositionAndRotation(target);
            highlight.LocalScale = target.WorldScale;
        }
        methodB_TargetRoot.Position = new Vector3(2f, height, 0f);
        if (Input.Keys[Key.RightBracket].WentDown) Hang(methodB_TargetRoot);
        if (Input.Keys[Key.LeftBracket].WentDown) Hang(Transform);
    }

    private void Hang(Transform parent)
    {
        methodB_HighlightRoot.SetParent(parent);
        methodB_HighlightRoot.SetToDefaultPosRotScale();
    }
}
