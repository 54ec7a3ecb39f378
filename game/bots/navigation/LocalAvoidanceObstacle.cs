/*
 * Gives a body a kind and a radius and enters it with LocalAvoidanceManager, which finds it for
 * agents of the other kind. It registers when enabled, when started or when the manager is
 * created, whichever first finds a manager; isRegistered keeps that to one entry.
 */
namespace QuillfenVR;

public enum ObstacleAgentType { Human, Bot }

/// <summary>A body that those of the other kind keep clear of.</summary>
public class LocalAvoidanceObstacle : Component
{
    [Authored] private ObstacleAgentType agentType;
    [Authored] private float radius = 0.5f;

    private Vector3 positionThisFrame;
    /// <summary>
    /// Below any frame number, so the first read looks the position up.
    /// </summary>
    private int lastFrameCheckedPosition = -1;
    private bool isRegistered;

    public ObstacleAgentType AgentType => agentType;
    public float Radius => radius;

    /// <summary>Looked up once a frame.</summary>
    public Vector3 Position
    {
        get
        {
            if (lastFrameCheckedPosition < Time.FrameCount) (lastFrameCheckedPosition, positionThisFrame) = (Time.FrameCount, Transform.Position);
            return positionThisFrame;
        }
    }

    protected override void OnEnabled() => TryToRegister();
    protected override void OnStarted() => TryToRegister();

    protected override void OnDisabled()
    {
        // Takes out only what was registered, or the manager would log an error.
        if (isRegistered) LocalAvoidanceManager.Instance?.UnregisterObstacle(this);
        isRegistered = false;
    }

    public void TryToRegister()
    {
        if (isRegistered || !LocalAvoidanceManager.Instance) return;

        LocalAvoidanceManager.Instance.RegisterObstacle(this);
        isRegistered = true;
    }
}
