/*
 * Gives developers keyboard shortcuts that work while left shift is held, and only in freeplay.
 * OnFrame checks the digits 9 to 5 one by one: they toggle a bot, the task board, the covers and
 * forced detail, and spawn a template at a marked place. The board and the detail keep a flag
 * between presses, while the others go by the state of the object itself.
 */
using QuillfenVR;

/// <summary>For developers who film the job: left shift and a number hide what is in the way.</summary>
public class InfiniteModeShortcuts : Component
{
    private const float taskBoardYOffset = -1000f;

    // Set in the template.
    [Authored] private InfiniteModeManager manager;
    [Authored] private UniqueObjectData gigbotUnique, taskBoardUnique, spawnPrefabUOD;
    [Authored] private SceneObject[] cabanaCoverToggleGOs = [];
    [Authored] private SceneObject shortcutSpawnTemplate;

    private bool taskBoardHidden, forceBotHighLODs;

    protected override void OnCreated() => Enabled = ProgressionManager.IsFreeplay;

    protected override void OnFrame()
    {
        var keys = Input.Keys;
        if (!keys[Key.LeftShift].IsDown) return;

        if (keys[Key.Digit9].WentDown) Toggle(Find(gigbotUnique));
        if (keys[Key.Digit8].WentDown)
        {
            taskBoardHidden = !taskBoardHidden;
            // The board is moved, not switched off. The first press adds -1000 to its height and
            // the next adds 1000, which brings it back without its old position being stored.
            Find(taskBoardUnique).Transform.Position += Vector3.Up * (taskBoardHidden ? taskBoardYOffset : -taskBoardYOffset);
        }
        if (keys[Key.Digit7].WentDown)
            foreach (var cover in cabanaCoverToggleGOs) Toggle(cover);
        // Flips the flag and passes on the new value in one step.
        if (keys[Key.Digit6].WentDown) manager.ForceDetail(forceBotHighLODs = !forceBotHighLODs);
        // Without the marked place nothing is spawned.
        if (keys[Key.Digit5].WentDown && UniqueObjectManager.Instance.GetObjectByUniqueObjectData(spawnPrefabUOD) is { } place)
            SpawnUtils.SpawnFromTemplate(shortcutSpawnTemplate, place.Transform.Position, place.Transform.Rotation);
    }

    private static SceneObject Find(UniqueObjectData unique) => UniqueObjectManager.Instance.GetObjectByUniqueObjectData(unique).SceneObject;
    private static void Toggle(SceneObject thing) => thing.SetActive(!thing.ActiveSelf);
}
