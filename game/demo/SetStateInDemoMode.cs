using QuillfenVR;

/// <summary>Some things are only there in a demo, others only outside it.</summary>
public class SetStateInDemoMode : Component
{
    [Authored] private SceneObject[] activeInDemo = [], inactiveInDemo = [];

    protected override void OnCreated()
    {
        bool isDemo = ProgressionManager.IsDemo;
        Array.ConvertAll(activeInDemo, Made).SetActive(isDemo);
        Array.ConvertAll(inactiveInDemo, Made).SetActive(!isDemo);
    }

    /// <summary>What a placeholder has put up stands for it.</summary>
    private static SceneObject Made(SceneObject thing) =>
        thing.TryGet(out ComponentTemplateSpawner spawner) && spawner.LastSpawnedObject is { } made ? made : thing;
}
