/// <summary>Lets something hang a little below a neck. It turns with the player, but doesn't nod.</summary>
public class NeckPositioner : Component
{
    private const float Half = 0.5f, AlongNeck = 0.2f;

    /// <summary>The neck, and what hangs from it.</summary>
    [Authored] private Transform neckOffsetPosition, neckMovingTransform;

    /// <summary>Metres.</summary>
    [Authored] private float neckDropAmount = 0.2f;

    protected override void OnLateFrame()
    {
        var drop = (Vector3.Down * neckDropAmount) - (neckOffsetPosition.Up * (AlongNeck * neckDropAmount));
        neckMovingTransform.SetPose(neckOffsetPosition.Position + (drop * Half), Quaternion.Euler(0f, neckMovingTransform.Parent.Rotation.EulerAngles.y, 0f));
    }
}
