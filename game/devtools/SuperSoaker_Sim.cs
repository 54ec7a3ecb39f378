/// <summary>Stands in for a water gun: whatever lava lies in its way turns to stone, more with each frame.</summary>
public class SuperSoaker_Sim : Component
{
    /// <summary>The way of the jet, in the world.</summary>
    [Authored] private Vector3 raycastDirection = new(0f, -10f, 0f);
    [Authored] private int layerMask = PhysicsWorld.AllLayers;

    protected override void OnFrame()
    {
        if (Physics.Raycast(Transform.Position, raycastDirection.Normalized, out var hit, layers: layerMask, triggers: true)
            && hit.Collider.GetAbove<LavaSurface>() is { } lava)
        {
            lava.AddStoneAtPoint(hit.Point);
        }
    }
}
