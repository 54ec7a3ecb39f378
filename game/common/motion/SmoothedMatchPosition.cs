/// <summary>Floats after another object.</summary>
public class SmoothedMatchPosition : Component
{
    [Authored] private Transform transformToMatch;
    [Authored] private bool positionIsLocal = true;
    [Authored] private float matchSpeed = 1f, positionMultiplier = 1f;

    protected override void OnFrame()
    {
        // Share of the remaining gap closed in this frame: at a matchSpeed of 1 and a frame of
        // 0.02 s it is 0.02, so the approach slows as the gap shrinks.
        float share = Time.Delta * matchSpeed;
        if (positionIsLocal) Transform.LocalPosition = Vector3.Lerp(Transform.LocalPosition, transformToMatch.LocalPosition * positionMultiplier, share);
        else Transform.Position = Vector3.Lerp(Transform.Position, transformToMatch.Position * positionMultiplier, share);
    }
}
