using QuillfenVR;

/// <summary>Some things are only there in a demo, others only outside it.</summary>
public class SetStateInDemoMode : Component
{
    [Authored] private SceneObject[] activeInDemo = [], inactiveInDemo = [];

    protected override void OnCreated()
    {
        bool isDemo = ProgressionManager.Instance && ProgressionManager.Instance.CurrentGameMode == ProgressionManager.GameModes.Demo;
        activeInDemo.SetActive(isDemo);
        inactiveInDemo.SetActive(!isDemo);
    }
}
