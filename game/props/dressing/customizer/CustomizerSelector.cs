using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Opens the page of the customizer that its chooser points to, and brings out what belongs to it.</summary>
public class CustomizerSelector : Component
{
    private const int SkinPage = 0, HairPage = 1, BeardPage = 2;
    private const float RollsFrom = 0.5f, UntilItRolls = 0.5f, SecondsToRoll = 1f;

    [Authored] private GrabbableSlider chooserSlider;
    [Authored] private CustomizerSkinVisor skinVisorCustomizer;

    /// <summary>The parts in the order of the chooser.</summary>
    [Authored] private CustomizerPart[] customizers = [];
    [Authored] private TogglablePart chooserPart, skinWheelPart, visorWheelPart, gridPart, primaryColorWheelPart, secondaryColorWheelPart, directionalSwitchPart, scrollBarPart;
    [Authored] private CustomizerDisplayGrid displayGrid;
    [Authored] private GrabbableSlider scrollSlider;
    [Authored] private AudioSourceHelper controlsMotionAudio;

    private bool hasStarted, hasRolled;
    private Routine rolling;

    protected override void OnEnabled()
    {
        chooserSlider.OnSnapIndexSelected += Chosen;
        scrollSlider.OnAxisValueChanged += Scrolled;
        if (hasStarted) RefreshAnimation(instant: true); // the guest may come back with other hair, or none
    }

    protected override void OnStarted()
    {
        hasStarted = true;
        RefreshAnimation(instant: true);
    }

    protected override void OnDisabled()
    {
        chooserSlider.OnSnapIndexSelected -= Chosen;
        scrollSlider.OnAxisValueChanged -= Scrolled;
    }

    private void Chosen(GrabbableSlider chooser, int page) => RefreshAnimation(instant: false);
    private void Scrolled(LimitedIndirectGrabbableController slider) => displayGrid.SetNormalizedScroll(slider.NormalizedAxisValue);

    public void RefreshAnimation(bool instant)
    {
        int page = Math.Max(chooserSlider.CurrentSnapIndex, SkinPage); // the chooser may have yet to wake
        for (int i = 0; i < customizers.Length; i++) customizers[i].Enabled = i == page;

        bool isGrid = page != SkinPage, hasMoved = false;
        displayGrid.Enabled = isGrid;
        Set(chooserPart, skinVisorCustomizer.HasChangedVisor);
        Set(skinWheelPart, !isGrid);
        Set(visorWheelPart, !isGrid && skinVisorCustomizer.HasChangedSkin);
        Set(gridPart, isGrid);
        Set(primaryColorWheelPart, page is HairPage or BeardPage);
        Set(secondaryColorWheelPart, page == HairPage && Rig.Head.Avatar.CustomizationData.HairPartDefinition.Multicolored);
        Set(directionalSwitchPart, page == HairPage);
        Set(scrollBarPart, page == HairPage);
        if (hasMoved && !instant) controlsMotionAudio.Play();
        if (page == HairPage) ShowScroll();
        else Stop(rolling);

        void Set(TogglablePart part, bool isVisible) => hasMoved |= part.SetVisible(isVisible, instant);
    }

    /// <summary>The list is where its bar stands. The first time it rolls by itself: there is more of it.</summary>
    private void ShowScroll()
    {
        displayGrid.SetNormalizedScroll(scrollSlider.NormalizedAxisValue);
        if (!hasRolled) StartOnce(ref rolling, Roll());
    }

    private IEnumerator Roll()
    {
        yield return null; // the bar wakes

        scrollSlider.SetNormalizedAxisValue(RollsFrom, suppressSounds: true);
        scrollSlider.TweenToNormalizedAxisValue(1f, SecondsToRoll, UntilItRolls, CommonCurves.Deceleration, suppressSounds: true);
        yield return Wait.Seconds(UntilItRolls + SecondsToRoll);

        hasRolled = true;
    }
}
