using QuillfenVR;

/// <summary>Shows the way that a bot would take from one thing to another. J finds it anew, after they have moved.</summary>
public class NavNetworkUsageExample : Component
{
    private const float Thin = 0.01f;

    [Authored] private Transform source, target;
    [Authored] private Key findKey = Key.J;

    private readonly List<Vector3> path = [];

    protected override void OnStarted() => FindPath();

    protected override void OnLateFrame()
    {
        if (Input.Keys[findKey].WentDown) FindPath();
        DebugGraphics.SetColor(Color.White);
        for (int i = 1; i < path.Count; i++) DebugGraphics.DrawLine(path[i - 1], path[i], Thin);
    }

    private void FindPath() => NavManager.Instance.FindPath(source.Position, target.Position, path);
}
