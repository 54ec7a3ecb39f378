using QuillfenVR;
using static QuillfenVR.PlayerAvatarController;

/// <summary>A dial for the skin and one for the eyes. Who turns them for the first time is shown what comes next.</summary>
public class CustomizerSkinVisor : CustomizerPart
{
    [Authored] private CustomizerSelector customizerSelector;
    [Authored] private ColorDial skinColorDial, visorColorDial;
    [Authored] private AvatarColorPaletteCollection defaultSkinColorPaletteCollection, defaultVisorColorPaletteCollection;

    /// <summary>At the mark of a dial that nobody has turned yet.</summary>
    [Authored] private AvatarColorPaletteData firstSkinColorPalette, firstVisorColorPalette;
    [Authored] private GoalData doSkinCustomizationGoal, doSkinVisorCustomizationGoal;

    /// <summary>Shows a new guest what to slide next.</summary>
    [Authored] private ClipPlayer selectorHandleAnim;

    private bool hasHandleAnimationPlayed;

    public bool HasChangedSkin => IsDone(doSkinCustomizationGoal);
    public bool HasChangedVisor => IsDone(doSkinVisorCustomizationGoal);

    private static bool IsDone(GoalData goal) => ProgressionManager.IsFreeplay || GoalManager.Instance.IsGoalCompleted(goal);

    protected override void OnEnabled()
    {
        if (HasChangedSkin) Show(skinColorDial, defaultSkinColorPaletteCollection, ColorableAvatarPart.Skin);
        else Tease(skinColorDial, defaultSkinColorPaletteCollection, firstSkinColorPalette);
        if (HasChangedVisor) Show(visorColorDial, defaultVisorColorPaletteCollection, ColorableAvatarPart.Visor);
        else Tease(visorColorDial, defaultVisorColorPaletteCollection, firstVisorColorPalette);
        skinColorDial.OnNextSnap += UpdateSkinColor;
        visorColorDial.OnNextSnap += UpdateVisorColor;
    }

    protected override void OnDisabled()
    {
        skinColorDial.OnNextSnap -= UpdateSkinColor;
        visorColorDial.OnNextSnap -= UpdateVisorColor;
    }

    /// <summary>Any first turn is to a new colour.</summary>
    private static void Tease(ColorDial dial, AvatarColorPaletteCollection colors, AvatarColorPaletteData first) =>
        dial.Show(new AvatarColorPaletteCollection { Datas = [first, .. colors.Datas] }, 0);

    /// <summary>From there one gets to the first colour, or backwards to the last.</summary>
    private static int Begin(ColorDial dial, AvatarColorPaletteCollection colors, int teased)
    {
        int index = teased == 1 ? 0 : colors.Datas.Length - 1;
        dial.Show(colors, index);
        return index;
    }

    private void UpdateSkinColor(int index)
    {
        if (!HasChangedSkin) index = Begin(skinColorDial, defaultSkinColorPaletteCollection, index);
        Dye(defaultSkinColorPaletteCollection.Datas[index], ColorableAvatarPart.Skin);
        Complete(HasChangedSkin, doSkinCustomizationGoal);
    }

    private void UpdateVisorColor(int index)
    {
        if (!HasChangedVisor) index = Begin(visorColorDial, defaultVisorColorPaletteCollection, index);
        Dye(defaultVisorColorPaletteCollection.Datas[index], ColorableAvatarPart.Visor, ColorableAvatarPart.Glasses); // frames go with the eyes
        Complete(HasChangedVisor, doSkinVisorCustomizationGoal);
        if (hasHandleAnimationPlayed) return;

        hasHandleAnimationPlayed = true;
        selectorHandleAnim.Play(); // on each visit once
    }

    private void Complete(bool isDone, GoalData goal)
    {
        if (isDone) return;

        GoalManager.Instance.CompleteGoal(goal);
        customizerSelector.RefreshAnimation(instant: false);
    }
}
