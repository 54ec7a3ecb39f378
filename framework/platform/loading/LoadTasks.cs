/*
 * Holds the concrete steps of the start. The base class calls DoTask once a step may begin, and
 * the step reports its end through FinishTask, either at once or from a routine that it runs on
 * the LoadController. The last step waits for the rest of the list and then moves on to another
 * scene group.
 */
using System.Collections;
using PSC;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>Loads what lives as long as the program.</summary>
public class QuillfenVR_LoadTask : LoadTask
{
    [Authored] private SceneObject _vrStoragePrefab;

    public override void DoTask()
    {
        if (_vrStoragePrefab == null)
        {
            Log.Error("No QuillfenVRStorage prefab specified on QuillfenVR LoadTask!", this);
            // Finishing despite the error keeps the tasks that wait for this one from waiting for
            // ever.
            FinishTask();
            return;
        }
        SpawnUtils.SpawnFromTemplate(_vrStoragePrefab);
        LoadController.Start(WaitThenFinish());
    }

    /// <summary>
    /// The base class ends a task by itself only when DoTask throws. A routine started from there
    /// has to reach FinishTask on its own.
    /// </summary>
    private IEnumerator WaitThenFinish()
    {
        while (!QuillfenVRStorage.Instance || !QuillfenVRStorage.Instance.IsCoreLoaded) yield return null;

        FinishTask();
    }
}

/// <summary>Finds out which assets saved games can name.</summary>
public class SerializationHelperInit_LoadTask : LoadTask
{
    public override void DoTask()
    {
        SerializationHelper.Initialize();
        FinishTask();
    }
}

/// <summary>Chooses the layout in which scenes are arranged, by the size of the play area.</summary>
public class EngineXRSelectPlayspace_LoadTask : LoadTask
{
    [Authored] private List<LayoutConfiguration> _availableLayouts = [];
    [Authored] private LayoutConfiguration _defaultLayout;

    public override void DoTask()
    {
        var area = Input.Headset.PlayArea;
        // An area of (0, 0) gives null and so the default layout. Otherwise the first search is
        // tried, then the smallest layout, and the default only if both return null.
        var chosen = area == Vector2.Zero ? null
            : PlaySpaceSizeUtilities.GetLargestLayoutBasedOnLargestXSize(_availableLayouts, area.x, area.y)
                ?? PlaySpaceSizeUtilities.GetSmallestLayoutBasedonSmallestXSize(_availableLayouts);
        Room.DefaultLayoutToLoad = chosen ?? _defaultLayout;
        FinishTask();
    }
}

/// <summary>Has the shaders of this platform made ready, if they never were.</summary>
public class AVPShaderWarmup_LoadTask : LoadTask
{
    public override void DoTask() => LoadController.Start(WarmUp());

    private IEnumerator WarmUp()
    {
        yield return null;

        // Both components must sit with the LoadController and variant lists must be found. If any
        // of these is missing, the task finishes without warming up.
        if (LoadController.TryGet(out QuillfenShaderWarmUp warmUp) && LoadController.TryGet(out PlatformDependentShaderWarmUp shaders)
            && shaders.TryGetShaderVariantInfoLists(out var found))
        {
            warmUp.Warmup(found.ShaderVariantInfoLists);
            while (warmUp.IsRunning) yield return null;
        }
        FinishTask();
    }
}

/// <summary>Leaves the loading scene for the first place of the game, when all else is done.</summary>
public class LoadScene_LoadTask : LoadTask
{
    private const float SCREEN_FADE_TIME = 1f;

    /// <summary>For builds that always begin elsewhere.</summary>
    [Authored] private string nextSceneGroupNameOverride = "";

    /// <summary>
    /// Leaves itself out, as it is still waiting while it asks. Two tasks with this rule in one
    /// list would wait for each other for ever.
    /// </summary>
    public override bool CanStart() => LoadController.LoadTasks.All(task => task == this || task.Status == LoadTaskStatus.Finished);

    public override void DoTask()
    {
        Log.Info("All LoadTasks finished! Proceeding with game load");
        if (LoadMessageController.HasPrevError) LoadMessageController.Display("", LoadMessageType.Success);

        var scenes = MultiSceneController.Instance;
        bool isFixed = nextSceneGroupNameOverride.Length > 0;
        // The authored name wins over the runtime override, which is empty when unset or unknown;
        // then the next group in order is taken. Only the authored name fades out first.
        string group = isFixed ? nextSceneGroupNameOverride : RuntimeOverridesManager.LoadSceneGroup;
        if (group.Length == 0) group = GroupAfterThisOne(scenes);
        scenes.DoSceneGroupTransition(group, isFixed ? SCREEN_FADE_TIME : 0f, SCREEN_FADE_TIME, needToFadeOut: isFixed);
        FinishTask();
    }

    private string GroupAfterThisOne(MultiSceneController scenes)
    {
        var groups = scenes.SceneGroups.ToList();
        int here = groups.IndexOf(scenes.GetGroupBySceneName(LoadController.SceneObject.Scene.Name));
        // Wraps around: of three groups, index 2 leads to 0. A group that is not found has index
        // -1, which also leads to 0, the first. The list must not be empty, since the remainder by
        // zero throws.
        return groups[(here + 1) % groups.Count].Name;
    }
}
