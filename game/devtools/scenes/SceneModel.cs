using QuillfenVR;
using QuillfenVR.RuntimeSceneSerialization;

/// <summary>At the push of a button, a small model of the scene as it looks now.</summary>
public class SceneModel : Component
{
    [Authored] private PushableButton button;

    /// <summary>Carries the model, and makes it small.</summary>
    [Authored] private Transform stand;

    protected override void OnEnabled() => button.OnButtonPushed += Build;
    protected override void OnDisabled() => button.OnButtonPushed -= Build;

    private void Build(PushableButton pushed)
    {
        foreach (var part in stand.Children.ToArray()) DestroyNow(part.SceneObject);
        string scene = SceneSerializer.SerializeScene(activeSceneOnly: true, includeInactive: false, prettyPrint: false);
        SceneSerializer.OnAppliedComponentState += SwitchOff;
        try
        {
            foreach (var root in SceneSerializer.DeserializeScene(scene, new SceneAssetList(World.Current.Scenes.Active)))
                root.Transform.SetParent(stand, keepWorldPose: false);
        }
        finally
        {
            SceneSerializer.OnAppliedComponentState -= SwitchOff;
        }
    }

    /// <summary>It gives no light, and nobody looks out of it.</summary>
    private static void SwitchOff(Component component, float progress)
    {
        if (component is Camera or Light) component.Enabled = false;
    }
}
