using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Steps through staged tasks with the space key, to show how they would go: done a little, done, the next one.</summary>
public class TaskStepper : Component
{
    /// <summary>What stands there for a task, and who asks for it.</summary>
    public class TaskSetup
    {
        [Authored] public SceneObject taskRoot;
        [Authored] public UniqueObjectData botData;
    }

    private const float SecondsUntilNext = 2f;

    // Set in the scene.
    [Authored] private TaskSetup[] taskSetups = [];
    [Authored] private Transform progressBarScaler;
    [Authored] private SceneObject taskCompleteRoot, taskActiveRoot;
    [Authored] private SoundClip progressClip, taskCompleteClip;

    private bool hasProgress, nextTaskInvoked;
    private int taskIndex;

    protected override void OnStarted() => SetupNextTask();

    protected override void OnDisabled() => TimeManager.CancelInvoke(SetupNextTask);

    protected override void OnEnabled()
    {
        if (nextTaskInvoked) SetupNextTask();
    }

    public void SetupNextTask()
    {
        nextTaskInvoked = false;
        Show(taskIndex);
    }

    protected override void OnFrame()
    {
        if (nextTaskInvoked || !Input.Keys[Key.Space].WentDown) return;

        hasProgress = !hasProgress;
        progressBarScaler.LocalScale = new Vector3(1f, hasProgress ? 1f : 0f, 1f);
        this.PlayHere(hasProgress ? progressClip : taskCompleteClip);
        if (hasProgress) return;

        taskIndex = (taskIndex + 1) % taskSetups.Length;
        nextTaskInvoked = true;
        Show(-1);
        TimeManager.Invoke(SetupNextTask, SecondsUntilNext);
    }

    /// <param name="task">-1 for none, when one has just been done.</param>
    private void Show(int task)
    {
        taskCompleteRoot.SetActive(task < 0);
        taskActiveRoot.SetActive(task >= 0);
        for (int i = 0; i < taskSetups.Length; i++)
        {
            taskSetups[i].taskRoot.SetActive(i == task);
            if (!UniqueObjectManager.Instance.UniqueObjectExists(taskSetups[i].botData)) continue;

            var bot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(taskSetups[i].botData);
            bot.SceneObject.SetActive(i == task);
            if (i == task) bot.LookAtPlayer(null);
        }
    }
}
