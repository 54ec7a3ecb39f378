using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>A job: what the board says about it, and the brain that runs it.</summary>
/// <remarks>What has been done of a task is kept on its shared pages and subtasks, until it is generated anew. It is never saved.</remarks>
[Content(Home = "Tasks")]
public class TaskData : NamedAsset
{
    /// <summary>One of several objectives, or at times none.</summary>
    public class Objective
    {
        [Authored] public List<ObjectiveData> objectiveDatas = [];
        [Authored] public float chanceRequired = 1f;

        public Objective() { }
        public Objective(IEnumerable<ObjectiveData> candidates, float chance) => (objectiveDatas, chanceRequired) = ([.. candidates], chance);
    }

    public const float MINIMUM_SECS_OF_TASK_COMPLETE_GRAPHIC = 2f;

    [Authored] private string taskHeader = "", description = "";
    [Authored] private Sprite icon;
    [Authored] private BrainData brainTemplate;

    /// <summary>How likely the task is taken when its turn comes, from 0 to 1.</summary>
    [Authored] private float chanceToRun = 1f;

    /// <summary>One item of each is drawn for an endless task, and one voice.</summary>
    [Authored] private List<WorldItemDataCollection> worldItemCollections = [];
    [Authored] private List<InfiniteBotProfile> botProfiles = [];
    [Authored] private List<Objective> objectives = [];
    [Authored] private bool _completesPSNActivity;
    [Authored] private string _psnActivityObjectId = "";

    private readonly List<ObjectiveData> selectedObjectiveDatas = [];
    private readonly List<PageData> selectedPageDatas = [];

    public string TaskHeader => taskHeader;
    public string Description => description;
    public Sprite Icon => icon;
    public BrainData BrainTemplate => brainTemplate;
    public float ChanceToRun => chanceToRun;
    public List<WorldItemDataCollection> WorldItemCollections => worldItemCollections;
    public List<InfiniteBotProfile> BotProfiles => botProfiles;
    public List<Objective> Objectives => objectives;
    public string ID => Name;
    public bool CompletesPSNActivity => _completesPSNActivity;
    public string PSNActivityObjectID => _psnActivityObjectId;

    // What the last generation chose.
    public List<ObjectiveData> SelectedObjectiveDatas => selectedObjectiveDatas;
    public List<PageData> SelectedPageDatas => selectedPageDatas;
    public bool AllSelectedObjectiveDatasComplete => selectedObjectiveDatas.TrueForAll(static o => o.AllPagesComplete);

    public virtual TaskData GetTaskData() => this;

    /// <summary>Chooses the objectives anew, with nothing done yet.</summary>
    public void GenerateTask()
    {
        selectedObjectiveDatas.Clear();
        selectedPageDatas.Clear();
        foreach (var slot in objectives)
        {
            if (SharedRandom.Value > slot.chanceRequired) continue;

            if (slot.objectiveDatas.Count == 0) Log.Warning($"Missing objective data in list in task: {ID}", this);
            else if (MathUtils.Random(slot.objectiveDatas).Alive is { } chosen) selectedObjectiveDatas.Add(chosen);
        }
        foreach (var objective in selectedObjectiveDatas)
        {
            objective.GenerateObjective();
            selectedPageDatas.AddRange(objective.Pages);
        }
    }

    public void ReplacePage(PageData pageToOverride, PageData newPage)
    {
        int place = selectedPageDatas.IndexOf(pageToOverride);
        if (place < 0) return;

        selectedPageDatas[place] = newPage;
        newPage.GeneratePage();
    }

    public void ReplaceObjective(ObjectiveData objectiveToOverride, ObjectiveData newObjective)
    {
        int place = selectedObjectiveDatas.IndexOf(objectiveToOverride);
        if (place < 0) return;

        selectedObjectiveDatas[place] = newObjective;
        newObjective.GenerateObjective();
    }

    /// <summary>An independent task with the same candidates.</summary>
    public TaskData Clone()
    {
        var copy = (TaskData)Activator.CreateInstance(GetType());
        (copy.Name, copy.taskHeader, copy.description, copy.icon, copy.brainTemplate, copy.chanceToRun) = (Name, taskHeader, description, icon, brainTemplate, chanceToRun);
        (copy.worldItemCollections, copy.botProfiles, copy.objectives) = ([.. worldItemCollections], [.. botProfiles], [.. objectives]);
        (copy._completesPSNActivity, copy._psnActivityObjectId) = (_completesPSNActivity, _psnActivityObjectId);
        return copy;
    }
}
