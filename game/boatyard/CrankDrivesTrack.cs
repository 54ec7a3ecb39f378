/// <summary>Moves a track as far as a crank is turned.</summary>
public class CrankDrivesTrack : Component
{
    [Authored] private Transform crank;
    [Authored] private LoopingTrack track;
    [Authored] private float metresPerTurn = 0.4f;

    private Vector3 lastWay;

    protected override void OnStarted() => lastWay = crank.Right;

    // After the crank has moved.
    protected override void OnLateFrame()
    {
        float degrees = Vector3.SignedAngle(lastWay, crank.Right, crank.Up);
        lastWay = crank.Right;
        if (degrees != 0f) track.MoveTrack(degrees / 360f * metresPerTurn);
    }
}
