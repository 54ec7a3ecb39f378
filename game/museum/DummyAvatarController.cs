using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>A mannequin that looks like the guest of a saved game.</summary>
public class DummyAvatarController : Component
{
    private static readonly Color NoColor = new(0.5f, 0.5f, 0.5f, 1f);

    [Authored] private PlayerAvatarController avatarController;

    private AvatarCustomizationData customizationState;

    /// <summary>A game without a look of its own leaves the mannequin as it is.</summary>
    public void Init(SaveState save)
    {
        if (LookIn(save) is not { } look) return;

        customizationState = look;
        avatarController.ApplyCustomizationData(look, saveChange: true);
    }

    public Color GetVisorColor() => customizationState is { VisorColorPalette: { } palette } ? palette.MainColor : NoColor;

    public static AvatarCustomizationData LookIn(SaveState save) => save.GetStateOfGlobalPersistentItem("PlayersHead")
        ?.GetPropertyStateValueByKey(typeof(PlayerPropertyItem).AssemblyQualifiedName, nameof(PlayerPropertyItem.CustomizationData)) as AvatarCustomizationData;
}
