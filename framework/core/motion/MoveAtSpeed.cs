namespace QuillfenVR;

/// <summary>Travels steadily.</summary>
public class MoveAtSpeed : Component
{
    /// <summary>Metres a second.</summary>
    [Authored] private Vector3 moveSpeed;

    /// <summary>Along the object's own axes instead of the world's.</summary>
    [Authored] private bool relative = true;

    protected override void OnFrame() => Transform.Translate(moveSpeed * Time.Delta, inWorld: !relative);
}
