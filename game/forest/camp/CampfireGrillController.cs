/*
 * Keeps a grill's swing clip, its two groups of objects and the flag on in step with a lever or
 * with calls from a brain. Lever events go through Follow, which either poses the grill at once
 * with ShowAtOnce or hands over to Turn. EnableCampfire and DisableCampfire go to Turn directly
 * and leave the lever where it is. Turn is the path with movement, sound and report; ShowAtOnce is
 * silent.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Brain;

/// <summary>Swings over the fire when its lever is down, and away when it is up.</summary>
public class CampfireGrillController : BrainControlledModule
{
    [Authored] private GrabbableHinge onOffSwitch;
    [Authored] private WorldItem thisWorldItem;
    [Authored] private SceneObject[] activeWhenOff = [], activeWhenOn = [];
    [Authored] private ClipPlayer grillAnimation;
    [Authored] private AnimationClip showGrillClip;
    [Authored] private SoundClip showGrillSound;

    private bool on;

    private ClipState Swing => grillAnimation[showGrillClip.Name];

    protected override void OnEnabled()
    {
        base.OnEnabled();
        ShowAtOnce();
        onOffSwitch.OnLowerLocked += Switch_OnLowerLocked;
        onOffSwitch.OnUpperLocked += Switch_OnUpperLocked;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        onOffSwitch.OnLowerLocked -= Switch_OnLowerLocked;
        onOffSwitch.OnUpperLocked -= Switch_OnUpperLocked;
    }

    private void Switch_OnLowerLocked(GrabbableHinge hinge, bool isInitial) => Follow(isInitial);
    private void Switch_OnUpperLocked(GrabbableHinge hinge, bool isInitial) => Follow(isInitial);

    private void Follow(bool isInitial)
    {
        if (isInitial) ShowAtOnce(); // a saved game has put the lever there
        else Turn(onOffSwitch.IsLowerLocked);
    }

    private void ShowAtOnce()
    {
        on = onOffSwitch.IsLowerLocked;
        // At speed 0 the clip is just a pose: time 1 for on, 0 for off. The state is enabled for
        // the one sample and then switched off again.
        var swing = Swing;
        (swing.Enabled, swing.Weight, swing.Speed, swing.NormalizedTime) = (true, 1f, 0f, on ? 1f : 0f);
        grillAnimation.Sample();
        swing.Enabled = false;
        ShowState();
    }

    public void EnableCampfire() => Turn(true);
    public void DisableCampfire() => Turn(false);

    [BrainEffectOutcomes("true", "false")]
    public void IsCampfireOn(BrainEffectInstance requestingEffect) => Complete(requestingEffect, on ? "true" : "false");

    private void Turn(bool isOn)
    {
        // Asked for the state it is in, it neither plays the sound again nor reports twice.
        if (on == isOn) return;

        on = isOn;
        // On from where it is, should it still be swinging.
        float from = grillAnimation.IsPlaying ? Swing.NormalizedTime : isOn ? 0f : 1f;
        // One clip serves both ways, speed -1 running it backwards. Turned off at 0.4 of the
        // swing, it goes back from 0.4; at rest it starts from 1.
        grillAnimation.Play(showGrillClip.Name);
        (Swing.Speed, Swing.NormalizedTime) = (isOn ? 1f : -1f, from);
        AudioManager.Instance.Play(showGrillSound, Transform);
        ShowState();
        thisWorldItem.Report(isOn ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
    }

    private void ShowState()
    {
        foreach (var thing in activeWhenOff) thing.SetActive(!on);
        foreach (var thing in activeWhenOn) thing.SetActive(on);
    }
}
