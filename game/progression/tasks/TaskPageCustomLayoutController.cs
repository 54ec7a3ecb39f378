/// <summary>A page whose subtasks stand where its author put them.</summary>
public class TaskPageCustomLayoutController : TaskPageController
{
    [Authored] private List<SubtaskDisplayController> customSubtaskDisplayControllers = [];

    public override void Setup(PageData page)
    {
        // None makes the base hide the old displays without copying the prefab or laying out a
        // grid. It also clears PageData, which is why that is set afterwards.
        base.Setup(null);
        PageData = page;
        if (page == null) return;

        // The shorter list decides: 3 places and 5 subtasks show the first 3.
        for (int i = 0; i < Math.Min(page.SubtaskDatas.Count, customSubtaskDisplayControllers.Count); i++)
            Show(page.SubtaskDatas[i], customSubtaskDisplayControllers[i]);
    }
}
