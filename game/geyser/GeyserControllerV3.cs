/*
 * Runs a machine from its first panel to the show of the geyser. Controls carry the index of their
 * panel, so SectionActivated knows which panel to check, and it opens the next one when all
 * controls there are done. On the last panel it starts the collapse instead, a coroutine that goes
 * through confetti, earthquake, collapse, swelling water and song, and puts water and music back
 * in its finally block. The flag collapsing is set there and not cleared, so one machine collapses
 * once and from then on is saved as if new.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A contraption of panels that open one after the other. The last one is too much for it: it collapses, and the geyser bursts.</summary>
public class GeyserControllerV3 : GeyserFountainShow, ISetByHand
{
    private const float RumblesOnAfterCollapse = 6f, CollapsesAfter = 2f, FountainSpeed = 1.3f, ShowTime = 16.923077f; // seconds
    private const float StrongestPulse = 1000f, FountainFadeIn = 4f, FountainFadeOut = 3.5f, LowPitch = 0.85f, FountainPitch = 1.05f;

    public class controlSectionSection
    {
        /// <summary>How its panel opens.</summary>
        public AnimationClip clipToEnable;
        /// <summary>
        /// Must not be empty when soundOnEnable is set, as that sound plays at the first control.
        /// </summary>
        public GeyserControlSection[] controls = [];
        public SoundClip soundOnEnable;

        /// <summary>
        /// Counted for the saved value, and checked so that a panel does not open a second time
        /// when a control is turned off and on again.
        /// </summary>
        internal bool sectionEnabled;
    }

    [Authored] private SoundClip completeSectionClip;
    [Authored] private controlSectionSection[] controlSections = [];
    [Authored] private ClipPlayer animator;
    [Authored] private AnimationClip collapseMachineAnimation, revealAnimation;
    [Authored] private AudioSourceHelper CollapseMachineSound;
    [Authored] private ParticleSystem completeParticleSystem;
    [Authored] private SoundClip completeAudioClip, confettiSound;
    [Authored] private Transform[] confettiPositions = [];
    [Authored] private AudioSourceHelper fountainSFX, earthquakeSFX;

    /// <summary>How loud the earthquake is, and how strong in the hands, from its start to its end.</summary>
    [Authored] private Curve earthquakeCurve = CommonCurves.Arc;

    /// <summary>Its events carry this kind of item.</summary>
    [Authored] private WorldItemData tempWIData;

    /// <summary>From 0 on, this panel is open, too.</summary>
    [Authored] private int testStartFromIndex = -1;
    [Authored] private GoalData geyserContraptionGoal;

    private HapticInfoObject[] earthquakeHaptics = [];
    private bool collapsing, hasBeenRevealedAfterComplete;

    /// <summary>
    /// Without a goal the machine counts as not finished.
    /// </summary>
    private bool WasFinishedBefore => geyserContraptionGoal != null && GoalManager.Instance.IsGoalCompleted(geyserContraptionGoal);

    protected override void OnCreated()
    {
        // All controls of a panel share its index; they are not numbered one by one.
        for (int i = 0; i < controlSections.Length; i++)
            foreach (var control in controlSections[i].controls) control.SetControlSectionIndex(i);
        // By Open and not ActivateSection, so the first panel opens without its sound.
        if (controlSections.Length > 0) Open(controlSections[0]);
        if (testStartFromIndex >= 0) ActivateSection(controlSections[testStartFromIndex]);
    }

    protected override void OnEnabled()
    {
        // Done once at most, or a later enabling would put panels that were opened since back into
        // this pose.
        if (!hasBeenRevealedAfterComplete && WasFinishedBefore)
        {
            animator.SetToNormalizedTimeAndSample(revealAnimation, 0f);
            hasBeenRevealedAfterComplete = true;
        }
        // Finds the fountain's player and calms the water; the collapse relies on that player
        // later.
        base.OnEnabled();
        foreach (var section in controlSections)
            foreach (var control in section.controls) control.OnSectionActivated += SectionActivated;
        // Loaded ahead of the collapse, which plays it at once.
        earthquakeSFX.Clip.Load();
    }

    protected override void OnDisabled()
    {
        foreach (var section in controlSections)
            foreach (var control in section.controls) control.OnSectionActivated -= SectionActivated;
    }

    /// <summary>
    /// With 4 panels and 3 of them open this is (3 - 1) / 4 = 0.5, which Restore turns back into
    /// index 2. The 0 of a collapsing machine leaves just the first panel open.
    /// </summary>
    float ISetByHand.NormalizedAxisValue => collapsing ? 0f : (controlSections.Count(static s => s.sectionEnabled) - 1f) / controlSections.Length;

    /// <summary>What has collapsed stands anew another day.</summary>
    float[] ISetByHand.Parts => collapsing ? null : GeyserControlSection.PartsOf(controlSections.SelectMany(static s => s.controls));

    public void Restore(float normalizedValue) => Restore(normalizedValue, parts: null);

    public void Restore(float normalizedValue, float[] parts)
    {
        int last = (int)MathF.Round(normalizedValue * controlSections.Length);
        foreach (var section in controlSections.Take(last + 1))
        {
            section.sectionEnabled = true;
            // Takes the end of the clip without playing it, so restored panels stand open at once
            // and make no sound.
            animator.SetToNormalizedTimeAndSample(section.clipToEnable, 1f);
        }
        // Without parts, the last open panel is still to be done and those before it are done.
        // With parts, values are read from the front, so those of panels still closed are simply
        // left over.
        GeyserControlSection.Restore(controlSections.Take(parts is null ? last : last + 1).SelectMany(static s => s.controls), parts);
    }

    private void Open(controlSectionSection section)
    {
        // Set before the check below, since a panel without a clip counts as open, too.
        section.sectionEnabled = true;
        if (section.clipToEnable == null) return;

        animator.Clip = section.clipToEnable;
        animator.Play();
    }

    protected virtual void ActivateSection(controlSectionSection section)
    {
        Open(section);
        if (section.soundOnEnable != null) AudioManager.Instance.Play(section.soundOnEnable, section.controls[0].Transform.Position);
    }

    /// <summary>The last panel needs only one of its controls.</summary>
    private void SectionActivated(int index)
    {
        // Heard for each control that gets done, not only when the whole panel is.
        this.PlayHere(completeSectionClip, 0.5f);
        // Has to be known before the next panel is looked at, as index + 1 would be past the end
        // for the last one. More controls done there during the collapse only make the sound
        // above.
        bool isLast = index == controlSections.Length - 1;
        if (isLast && !collapsing) CollapseMachine();
        else if (!isLast && !controlSections[index + 1].sectionEnabled && Array.TrueForAll(controlSections[index].controls, static c => c.Active))
            ActivateSection(controlSections[index + 1]);
    }

    private void CollapseMachine()
    {
        WorldEventsManager.Instance.EventOccurredSingleItem(tempWIData, WorldEvents.ACTIVATED);
        // Set before the coroutine waits, so a second control done in those first seconds does not
        // start another collapse.
        collapsing = true;
        Start(Async_CollapseMachine());
    }

    private IEnumerator Async_CollapseMachine()
    {
        bool hasCollapsed = false;
        try
        {
            this.PlayHere(completeAudioClip);
            completeParticleSystem.Play();
            foreach (var spot in confettiPositions) AudioManager.Instance.Play(confettiSound, spot.Position, 0.5f, SharedRandom.Range(0.9f, 1.1f));
            // The rumble starts 2 seconds before the machine moves. With a collapse of 5 seconds
            // it lasts 5 + 6 = 11, while the machine is down after 2 + 5 = 7, so it goes on for 4
            // more.
            PlayEarthquake(collapseMachineAnimation.Length + RumblesOnAfterCollapse);
            yield return Wait.Seconds(CollapsesAfter);

            animator.Clip = collapseMachineAnimation;
            animator.Play();
            CollapseMachineSound.Play();
            yield return Wait.Seconds(collapseMachineAnimation.Length);

            // From here on the machine is in its end pose; before this, the finally block has to
            // put it there.
            hasCollapsed = true;
            BeginShow();
            fountainAnimation.PlayForwards(InflationAnimation, speedModifier: FountainSpeed);
            PlayFountainSound();
            // Speed shortens the clip: 2.6 seconds of it are over after 2.6 / 1.3 = 2.
            yield return Wait.Seconds(InflationAnimation.Length / FountainSpeed);

            fountainAnimation.PlayForwards(ShowAnimation, speedModifier: FountainSpeed);
            yield return Wait.Seconds(ShowTime);

            fountainSFX.FadeOutAndStop(FountainFadeOut);
        }
        finally
        {
            // Also for who goes away in the middle of it.
            if (!hasCollapsed) animator.SetToNormalizedTimeAndSample(collapseMachineAnimation, 1f);
            CalmFountain();
            EndSong();
            // Answers the ACTIVATED of CollapseMachine, whether the show ran to its end or was cut
            // short.
            WorldEventsManager.Instance?.EventOccurredSingleItem(tempWIData, WorldEvents.DEACTIVATED);
        }
    }

    private void PlayFountainSound()
    {
        // Silent and low before it plays, so both fades start from there: volume from 0 to 1 and
        // pitch from 0.85 to 1.05, over the same time.
        fountainSFX.VolumeScale = 0f;
        fountainSFX.PitchScale = LowPitch;
        fountainSFX.Play();
        fountainSFX.ApplyVolumeFadeToValue(1f, FountainFadeIn);
        fountainSFX.ApplyPitchFadeToValue(FountainPitch, FountainFadeIn);
    }

    private void PlayEarthquake(float rumbleTime) => Start(EarthquakeASync(rumbleTime));

    private IEnumerator EarthquakeASync(float rumbleTime)
    {
        earthquakeSFX.VolumeScale = 0f;
        earthquakeSFX.PitchScale = LowPitch;
        earthquakeSFX.Play();
        earthquakeSFX.FadeOutAndStop(earthquakeCurve, rumbleTime);
        // The pitch is up after half the rumble, 5.5 seconds of 11, while the volume follows the
        // curve to the end.
        earthquakeSFX.ApplyPitchFadeToValue(1f, rumbleTime * 0.5f);

        var hands = Rig.Hands;
        // One for each hand and in the order of the hands, because they are removed by the same
        // index.
        earthquakeHaptics = [.. hands.Select(h => h.InteractionHandController.HapticsController.AddNewHaptic(new HapticInfoObject(0f, rumbleTime)))];
        try
        {
            yield return Wait.Over(rumbleTime, progress =>
            {
                // A curve value of 0.5 gives a pulse of 500.
                foreach (var haptic in earthquakeHaptics) haptic.PulseRateMicroSec = earthquakeCurve.Evaluate(progress) * StrongestPulse;
            });
        }
        finally
        {
            // Runs as well when the coroutine is stopped halfway, so that no haptic stays behind
            // in a hand.
            for (int i = 0; i < earthquakeHaptics.Length; i++) hands[i].InteractionHandController.HapticsController.RemoveHaptic(earthquakeHaptics[i]);
        }
    }
}
