/// <summary>No two bubbles are of one size.</summary>
public class BuoyancyBubbleMeshController : Component
{
    /// <summary>
    /// OnEnabled gives all of these the same size, taken from the first one's x scale.
    /// </summary>
    [Authored] private Transform[] scalers = [];

    /// <summary>
    /// Read once in OnCreated, so factors don't pile up when enabled again.
    /// </summary>
    private float initialScale = 1f;

    protected override void OnCreated()
    {
        if (scalers.Length > 0) initialScale = scalers[0].LocalScale.x;
    }

    protected override void OnEnabled()
    {
        float factor = SharedRandom.Range(0.85f, 1.1f);
        foreach (var scaler in scalers) scaler.LocalScale = Vector3.One * (initialScale * factor);
    }
}
