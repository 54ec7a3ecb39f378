using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Dresses the player like a mannequin. Only the looks are copied: hands, saved games and physics know nothing of them.</summary>
public class AvatarController : Component
{
    /// <summary>The player's body, which is where the mannequin's origin is on the mannequin.</summary>
    [Authored] private Replica bust;

    public Replica Bust => bust;

    protected override void OnEnabled() => SaveStateManager.Instance.OnWillLoadSaveState += SaveStateManager_OnWillLoadSaveState;

    protected override void OnDisabled() => SaveStateManager.Instance?.OnWillLoadSaveState -= SaveStateManager_OnWillLoadSaveState;

    /// <summary>Another guest has another mannequin.</summary>
    private void SaveStateManager_OnWillLoadSaveState(SaveState state) => bust.Clear();

    /// <summary>In place of what the player wore before.</summary>
    public void OnMannequinChanged(MannequinController mannequin)
    {
        if (mannequin == null) return;

        bust.CopyFrom(mannequin.Transform, [.. mannequin.Get<AttachItem>().AttachPoints.Where(static p => p.HasChildren).Select(static p => p.FirstAttachedItem.Transform)]);
        // Unseen by the player's own eyes.
        foreach (var renderer in bust.AllBelow<Renderer>()) renderer.SceneObject.Layer = Layers.EXTERNAL_CAMERA_ONLY_INT;
    }
}
