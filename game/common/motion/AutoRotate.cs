/// <summary>Tumbles slowly, to show itself from all sides.</summary>
public class AutoRotate : Component
{
    [Authored] private float degreesPerSecond = 40f;

    protected override void OnFrame()
    {
        float step = degreesPerSecond * Time.Delta;
        Transform.Rotate(new(step, 0f, 0f));
        Transform.Rotate(new(0f, 0f, step));
    }
}
