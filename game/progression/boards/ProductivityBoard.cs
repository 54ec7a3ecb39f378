/// <summary>Tells the progress of several goals at once.</summary>
public class ProductivityBoard : GoalListener
{
    [Authored] private SceneObject _visuals;
    [Authored] private GoalPercentageDisplay[] displays = [];

    public void ShowVisuals(bool show) => _visuals.SetActive(show);

    protected override void Refresh(bool immediate)
    {
        foreach (var display in displays) display.Refresh();
    }
}
