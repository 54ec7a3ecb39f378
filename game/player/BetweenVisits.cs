using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>In the place between two visits nothing is saved. The next visit takes up where the last one ended.</summary>
public class BetweenVisits : Component
{
    protected override void OnEnabled()
    {
        SaveStateManager.Instance.OnPreprocessSave += Refuse;
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += BeginVisit;
    }

    protected override void OnDisabled()
    {
        SaveStateManager.Instance?.OnPreprocessSave -= Refuse;
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= BeginVisit;
    }

    private void Refuse(ProposedSave save) => save.SetShouldSave(false);

    private void BeginVisit(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        // Pictures of the other life stay on the disk until somebody looks at them.
        bool isForWork = to.Name == Scenes.VERODIRAV;
        if (SaveStateManager.Instance.SaveStateIndex >= 0)
            SaveStateManager.Instance.LoadSaveState(new(TextureTags.DLC, isForWork ? SaveableTextureTagsFilterType.Include : SaveableTextureTagsFilterType.Exclude));
    }
}
