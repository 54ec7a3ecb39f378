using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A panel of a wall, and the slider that brings it down.</summary>
public class RegionSelection
{
    [Authored] private SceneObject regionRoot, selectionSliderRoot;
    [Authored] private GrabbableSlider selectionSlider;

    public SceneObject RegionRoot => regionRoot;
    public GrabbableSlider SelectionSlider => selectionSlider;
    public SceneObject SelectionSliderRoot => selectionSliderRoot;
}

/// <summary>Shows one region at a time: the player pulls its slider down, and its panel follows.</summary>
public class ProgressWall : Component
{
    private const float Breath = 0.1f, RaisedSlider = 0.1f;

    /// <summary>Metres above a panel's lower edge: who looks there sees its title, and the sliders.</summary>
    private const float EyesAbove = 0.33f;

    [Authored] private RegionSelection[] regions = [];

    /// <summary>Seconds for each half: up with the old panel, down with the new one.</summary>
    [Authored] private float transitionDuration = 1f;
    [Authored] private SoundClip transitionSoundUp, transitionSoundDown;

    private RegionSelection currentSelection;
    private Routine transitionRoutine;

    protected override void OnCreated()
    {
        foreach (var region in regions)
        {
            region.RegionRoot.SetActive(false);
            region.RegionRoot.Transform.LocalPosition = Vector3.Up;
            region.SelectionSlider.OnLowerLocked += (_, isInitial) => Choose(region, isInitial);
        }
    }

    protected override void OnEnabled() => transitionRoutine = Start(ChangeTo(regions[0]));
    protected override void OnDisabled() => transitionRoutine = null;

    private void Choose(RegionSelection region, bool isInitial)
    {
        if (isInitial || transitionRoutine is not null || region == currentSelection) return;

        transitionRoutine = Start(ChangeTo(region));
        DesktopPlayer.Show(region.RegionRoot.Transform.Parent.ToWorldPoint(Vector3.Up * EyesAbove));
    }

    private IEnumerator ChangeTo(RegionSelection next)
    {
        foreach (var region in regions)
        {
            SetUsable(region, false);
            if (region != next) RaiseSlider(region);
        }
        if (currentSelection is { } old)
        {
            Play(transitionSoundUp);
            Move(old.RegionRoot, Vector3.Up);
        }
        Move(next.SelectionSliderRoot, Vector3.Up * RaisedSlider);
        yield return Wait.Seconds(transitionDuration + Breath);

        if (currentSelection is { } gone && gone != next) gone.RegionRoot.SetActive(false);
        currentSelection = next;
        next.RegionRoot.SetActive(true);
        Play(transitionSoundDown);
        Move(next.RegionRoot, Vector3.Zero);
        yield return Wait.Seconds(transitionDuration + Breath);

        foreach (var region in regions) SetUsable(region, region != next);
        transitionRoutine = null;
    }

    /// <summary>Brings a slider back up, to be pulled again. Who left during a change had pulled another one, too.</summary>
    private void RaiseSlider(RegionSelection region)
    {
        Move(region.SelectionSliderRoot, Vector3.Zero);
        if (region.SelectionSlider.NormalizedAxisValue < 1f) region.SelectionSlider.TweenToNormalizedAxisValue(1f, transitionDuration, suppressEvents: true);
    }

    private static void SetUsable(RegionSelection region, bool usable)
    {
        var grabbable = region.SelectionSlider.Grabbable;
        grabbable.LeaveHand(applyReleaseForces: true);
        grabbable.Enabled = usable;
    }

    private void Move(SceneObject thing, Vector3 to) => thing.Transform.MoveLocalTo(to, transitionDuration).Ease(Easing.QuadInOut);

    private void Play(SoundClip sound)
    {
        if (sound != null) this.PlayHere(sound);
    }
}
