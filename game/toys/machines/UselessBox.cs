using System.Collections;
using QuillfenVR;

/// <summary>Switched on, it does one thing: a hand comes out and switches it off again.</summary>
public class UselessBox : Component
{
    /// <summary>The switch's detent.</summary>
    private const int Off = 1;

    // What the hand's animator knows.
    private static readonly int GripID = Animator.Hash("grip"), ThumbDownID = Animator.Hash("thumbDown");

    // Set in the template.
    [Authored] private ClipPlayer _switchAnimation;
    [Authored] private AnimationClip _switchFlipClip, _retractHandClip;
    [Authored] private Animator _handAnimator;
    [Authored] private GrabbableHinge _switchHinge;

    private Routine answer;

    protected override void OnEnabled()
    {
        _handAnimator.SetFloat(GripID, 1f);
        _handAnimator.SetBool(ThumbDownID, true);
        _switchHinge.OnHingeActivated += Switch_OnActivated;
    }

    protected override void OnDisabled() => _switchHinge.OnHingeActivated -= Switch_OnActivated;

    private void Switch_OnActivated(GrabbableHinge hinge)
    {
        StartOnce(ref answer, SwitchOff());
    }

    private IEnumerator SwitchOff()
    {
        try
        {
            foreach (var clip in (AnimationClip[])[_switchFlipClip, _retractHandClip])
            {
                _switchAnimation.PlayForwards(clip);
                yield return Wait.Seconds(clip.Length);
            }
        }
        finally
        {
            // The clips only moved its looks.
            _switchAnimation.Stop();
            _switchAnimation.SetToNormalizedTimeAndSample(_switchFlipClip, 0f);
            _switchHinge.SetSnapIndex(Off, suppressEvents: false);
        }
    }
}
