using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

/// <summary>A dial for the skin and one for the eyes. Who turns them for the first time is shown what comes next.</summary>
public class CustomizerSkinVisor : CustomizerPart
{
    [Authored] private CustomizerSelector customizerSelector;
    [Authored] private ColorDial skinColorDial, visorColorDial;
    [Authored] private AvatarColorPaletteCollection defaultSkinColorPaletteCollection, defaultVisorColorPaletteCollection;
    [Authored] private GoalData doSkinCustomizationGoal, doSkinVisorCustomizationGoal;

    public bool HasChangedSkin => IsDone(doSkinCustomizationGoal);
    public bool HasChangedVisor => IsDone(doSkinVisorCustomizationGoal);

    private static bool IsDone(GoalData goal) => ProgressionManager.IsFreeplay || GoalManager.Instance.IsGoalCompleted(goal);

    protected override void OnEnabled()
    {
        Show(skinColorDial, defaultSkinColorPaletteCollection, ColorableAvatarPart.Skin);
        Show(visorColorDial, defaultVisorColorPaletteCollection, ColorableAvatarPart.Visor);
        skinColorDial.OnNextSnap += UpdateSkinColor;
        visorColorDial.OnNextSnap += UpdateVisorColor;
    }

    protected override void OnDisabled()
    {
        skinColorDial.OnNextSnap -= UpdateSkinColor;
        visorColorDial.OnNextSnap -= UpdateVisorColor;
    }

    private void UpdateSkinColor(int index)
    {
        Dye(defaultSkinColorPaletteCollection.Datas[index], ColorableAvatarPart.Skin);
        Complete(HasChangedSkin, doSkinCustomizationGoal);
    }

    private void UpdateVisorColor(int index)
    {
        Dye(defaultVisorColorPaletteCollection.Datas[index], ColorableAvatarPart.Visor, ColorableAvatarPart.Glasses); // frames go with the eyes
        Complete(HasChangedVisor, doSkinVisorCustomizationGoal);
    }

    private void Complete(bool isDone, GoalData goal)
    {
        if (isDone) return;

        GoalManager.Instance.CompleteGoal(goal);
        customizerSelector.RefreshAnimation(instant: false);
    }
}
