/// <summary>A teacher's weight, with a ring that shows how long the pose is still to be held.</summary>
public class YogaDumbbell : Component
{
    [Authored] private Renderer progressMeter;

    public Renderer ProgressMeter => progressMeter;
}
