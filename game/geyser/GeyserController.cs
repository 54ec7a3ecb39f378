/*
 * Turns strokes of a slider into pressure and, once that is full, into a timed show. In each frame
 * GeyserUpdate_Async lets pressure leak, adds downward strokes and has ApplyPumpValue pass a
 * smoothed value to animation, needle and sounds. At 1 it calls Spray, which raises OnPumpComplete
 * and starts Show. The true pressure is normalizedInflation, the shown one
 * currentlyAppliedPressure. After a spray, pumping begins again only through ResetPumpController.
 */
using System.Collections;
using QuillfenVR;

/// <summary>A pump that drives the geyser. Its pressure leaks away, so one has to be quick; once it is full the water bursts out.</summary>
public class GeyserController : GeyserFountainShow
{
    private const float _SMOOTHINGCONST = 0.025f; // of the gap, 90 times a second
    private const float TreeFadeTime = 1f, ShowFadeTime = 2f, FountainSoundsFor = 22f, FountainFadeOut = 3.5f, FirstPressure = 0.01f;

    [Authored] private WorldItem worldItem;
    [Authored] private GrabbableSlider pump;
    [Authored] private float inflationScale = 1f;

    /// <summary>Lost in a second.</summary>
    [Authored] private float inflationDecay;
    [Authored] private PushableButton resetButton;
    [Authored] private TwoSidedSliderOrHingeSoundController pumpSoundController;
    [Authored] private MultiLayerSoundController fountainSFXMultiLayer;

    /// <summary>Tells of the pressure to whoever has no eyes for the geyser.</summary>
    [Authored] private Transform needle;
    [Authored] private FloatRange needleAngles = new(110f, -110f);

    private float normalizedInflation, currentlyAppliedPressure, increment;
    private bool hasSprayed;
    private MultiLayerSoundController multiLayeredSound;
    private Routine geyserCoroutine, sprayCoroutine;

    /// <summary>The geyser sprays.</summary>
    public event Action OnPumpComplete = delegate { };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        multiLayeredSound = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MultiLayerSoundController>(SpeakerTree);
        // With an animation of 20 seconds and a scale of 1, a full stroke adds 1/20, or 0.05.
        increment = 1f / InflationAnimation.Length;
        resetButton.OnButtonPushed += ResetButton_OnButtonPushed;
        if (!hasSprayed) geyserCoroutine = Start(GeyserUpdate_Async());
    }

    protected override void OnDisabled() => resetButton.OnButtonPushed -= ResetButton_OnButtonPushed;

    private void ResetButton_OnButtonPushed(PushableButton pushed) => ResetPumpController();

    /// <summary>Back to no pressure at all, whatever it does.</summary>
    public void ResetPumpController()
    {
        // Both routines must end first, or an old one could run on beside the one started below.
        Stop(geyserCoroutine);
        Stop(sprayCoroutine);
        EndSong();
        normalizedInflation = 0f;
        // Not 0: the gap of 0.01 to the true pressure is above the 0.0005 in ApplyPumpValue, so
        // the next step samples the inflation animation near its start. Without a gap it would
        // return at once and sample nothing.
        currentlyAppliedPressure = FirstPressure;
        hasSprayed = false;
        TellPressure(0f);
        CalmFountain();
        pumpSoundController.Enabled = true;
        worldItem.Report(WorldEvents.DEACTIVATED);
        geyserCoroutine = Start(GeyserUpdate_Async());
    }

    private IEnumerator GeyserUpdate_Async()
    {
        // Begins where the handle is now, so that its resting place doesn't count as a stroke.
        float previous = pump.NormalizedAxisValue;
        while (normalizedInflation < 1f)
        {
            ApplyPumpValue();
            // The leak comes before the stroke, so a stroke that reaches 1 ends the loop before
            // any of it is lost. The floor keeps an idle pump at 0.
            normalizedInflation = MathF.Max(0f, normalizedInflation - (inflationDecay * Time.Delta));
            float current = pump.NormalizedAxisValue;
            // From 0.8 down to 0.5 adds 0.3 times increment and scale; on the way up the
            // difference is negative and is cut to 0.
            normalizedInflation += MathF.Max(0f, previous - current) * increment * inflationScale; // only the way down presses
            previous = current;
            yield return null;
        }
        Spray();
    }

    private void ApplyPumpValue()
    {
        if (MathF.Abs(normalizedInflation - currentlyAppliedPressure) < 0.0005f) return;

        // Keeps the smoothing the same at any frame rate: at 90 frames a second the exponent is 1
        // and 0.025 of the gap is closed, at 45 it is 2 and the share is 1 - 0.975 * 0.975, about
        // 0.049.
        currentlyAppliedPressure = Maths.Lerp(currentlyAppliedPressure, normalizedInflation, 1f - MathF.Pow(1f - _SMOOTHINGCONST, 90f * Time.Delta));
        fountainAnimation.SetToNormalizedTimeAndSample(InflationAnimation, currentlyAppliedPressure);
        TellPressure(currentlyAppliedPressure);
    }

    private void TellPressure(float pressure)
    {
        TurnNeedle(pressure);
        fountainSFXMultiLayer.SetNormalizedValue(pressure);
        multiLayeredSound.SetNormalizedValue(pressure);
    }

    private void TurnNeedle(float pressure) => needle.LocalRotation = Quaternion.Euler(0f, 0f, needleAngles.Lerp(pressure));

    private void Spray()
    {
        // Keeps OnEnabled from starting to pump again until a reset clears it.
        hasSprayed = true;
        TurnNeedle(1f); // what was shown lags behind
        DesktopPlayer.Show(fountainAnimation.Transform.Position + Vector3.Up);
        OnPumpComplete();
        multiLayeredSound.FadeOutAndStopAllSounds(TreeFadeTime);
        sprayCoroutine = Start(Show());
        pumpSoundController.Enabled = false;
        worldItem.Report(WorldEvents.ACTIVATED);
    }

    private IEnumerator Show()
    {
        try
        {
            // CrossFade finds the clip by its name, so it must be added before the first show;
            // later shows find it there.
            if (fountainAnimation[ShowAnimation.Name] == null) fountainAnimation.AddClip(ShowAnimation);
            fountainAnimation.CrossFade(ShowAnimation.Name, ShowFadeTime);
            BeginShow();
            yield return Wait.Seconds(FountainSoundsFor);

            fountainSFXMultiLayer.FadeOutAndStopAllSounds(FountainFadeOut);
        }
        finally
        {
            // In the finally block, so that it also runs if the routine is disposed midway.
            // ResetPumpController makes the same two calls, so both must bear being called twice.
            CalmFountain();
            EndSong();
        }
    }
}
