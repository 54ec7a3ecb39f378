/// <summary>Which of two trees' parameters match.</summary>
public class FractalTreeScore
{
    public bool iterations, ratio1, ratio2, angle1, angle2, jitter;

    public bool AreAllRight => iterations && ratio1 && ratio2 && angle1 && angle2 && jitter;
}
