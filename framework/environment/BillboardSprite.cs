namespace QuillfenVR;

/// <summary>Keeps an object turned to the player's head.</summary>
public class BillboardSprite : Component
{
    private Transform pointToLookAt;

    protected override void OnEnabled()
    {
        if (Rig.Alive is { } rig) pointToLookAt = rig.Head.Transform;
    }

    protected override void OnFrame()
    {
        if (pointToLookAt != null) Transform.LookAt(pointToLookAt.Position);
    }
}
