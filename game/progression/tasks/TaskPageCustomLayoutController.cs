/// <summary>A page whose subtasks stand where its author put them.</summary>
public class TaskPageCustomLayoutController : TaskPageController
{
    [Authored] private List<SubtaskDisplayController> customSubtaskDisplayControllers = [];

    public override void Setup(PageData page)
    {
        base.Setup(null);
        if (page == null) return;

        for (int i = 0; i < Math.Min(page.SubtaskDatas.Count, customSubtaskDisplayControllers.Count); i++)
        {
            customSubtaskDisplayControllers[i].SceneObject.SetActive(true);
            customSubtaskDisplayControllers[i].Setup(page.SubtaskDatas[i], LookOf(page.SubtaskDatas[i]), DoneOf(page.SubtaskDatas[i]));
        }
    }

    public override SubtaskDisplayController GetSubtaskDisplayFromSubtaskGoalData(SubtaskData subtask) => customSubtaskDisplayControllers.Find(d => d.CurrentSubtaskData == subtask);
}
