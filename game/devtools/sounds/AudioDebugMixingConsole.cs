/*
 * Lets a hand change one sound source with knobs and buttons while its numbers are shown. The
 * first desk to be created registers itself as the instance, takes the test source and waits out
 * of reach, with a ball hung beside the head; releasing the ball calls MoveMixingConsole. Each
 * frame, OnFrame first carries held knobs to the source, then lets UpdateKey edit the curve, and
 * last refreshes the texts, so these show what was just set. The source is the place where values
 * are kept: a knob in nobody's hand is turned to follow it.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A desk of knobs and buttons for one sound source. Here: the source and its list; beside it: the keys of its curves.</summary>
public partial class AudioDebugMixingConsole : Component
{
    /// <summary>Where the desk waits until it is called.</summary>
    private static readonly Vector3 OutOfReach = new(1f, 4f, 0f);

    /// <summary>Where the ball is, as seen from the head.</summary>
    private static readonly Vector3 BesideTheEyes = new(0.39f, 0.02f, 0.52f);

    /// <summary>Metres from the head, once it is called.</summary>
    private const float Ahead = 0.5f;

    /// <summary>The pitch at the upper end of its knob.</summary>
    private const float HighestPitch = 2f;

    /// <summary>
    /// Set by the first desk in OnCreated and emptied when that desk is destroyed, so another can
    /// take its place later.
    /// </summary>
    private static readonly PerWorld<AudioDebugMixingConsole> instance = new();

    [Authored] private AudioDebugListManager listManager;
    [Authored] private Text objectName, baseVol, basePitch, volScale, pitchScale, playOnStartText, outputText;
    [Authored] private PushableButton btn_NextPage, btn_PrevPage, btn_Play, btn_Loop, btn_ShowPlaying, btn_PrevKey, btn_NextKey;
    [Authored] private GrabbableHinge knob_Volume, knob_Pitch;
    [Authored] private SceneObject movingBall;
    [Authored] private AudioSourceHelper testAudioSourceHelper;

    /// <summary>
    /// The one source that knobs, buttons and curve keys write to; it changes only in
    /// SetNewAudioSourceHelper, along with the curves copied from it.
    /// </summary>
    private AudioSourceHelper selectedAudioSourceHelper;
    /// <summary>
    /// The state last written to the texts, compared each frame so that they are written only on a
    /// change.
    /// </summary>
    private SourceState shown;

    /// <summary>There is one in the program.</summary>
    public static AudioDebugMixingConsole Instance => instance.Value;

    // ---- life ----
    protected override void OnCreated()
    {
        // A second desk destroys itself and returns before it registers or takes a source, so the
        // first one stays in charge.
        if (Instance != null)
        {
            Log.Warning("There was more than one Audio Debug Mixing Console, and so it was destroyed. Click the message to see the first and only console.", Instance);
            Destroy(SceneObject);
            return;
        }
        instance.Value = this;
        SetNewAudioSourceHelper(testAudioSourceHelper);
    }

    protected override void OnStarted()
    {
        // The desk stays active while it waits, and only its position keeps it from the user.
        Transform.Position = OutOfReach;
        MoveBall();
    }

    protected override void OnEnabled()
    {
        // Each handler added here is taken off in OnDisabled. One left on would run twice after
        // the next enabling, and a loop button that toggles twice changes nothing.
        btn_NextPage.OnButtonPushed += NextPageButtonPushed;
        btn_PrevPage.OnButtonPushed += PrevPageButtonPushed;
        btn_Play.OnButtonPushed += OnPlayButtonPushed;
        btn_Loop.OnButtonPushed += OnLoopButtonPushed;
        btn_ShowPlaying.OnButtonPushed += OnShowPlayingButtonPushed;
        btn_PrevKey.OnButtonPushed += PrevKeyButtonPushed;
        btn_NextKey.OnButtonPushed += NextKeyButtonPushed;
        knob_curveSelector.OnSnapIndexSelected += OnNewCurveSelected;
        // The ball is asked for first because it can be gone: a motion ball destroys its own
        // object once it has called the desk.
        if (movingBall != null) movingBall.SetActive(true);
    }

    protected override void OnDisabled()
    {
        btn_NextPage.OnButtonPushed -= NextPageButtonPushed;
        btn_PrevPage.OnButtonPushed -= PrevPageButtonPushed;
        btn_Play.OnButtonPushed -= OnPlayButtonPushed;
        btn_Loop.OnButtonPushed -= OnLoopButtonPushed;
        btn_ShowPlaying.OnButtonPushed -= OnShowPlayingButtonPushed;
        btn_PrevKey.OnButtonPushed -= PrevKeyButtonPushed;
        btn_NextKey.OnButtonPushed -= NextKeyButtonPushed;
        knob_curveSelector.OnSnapIndexSelected -= OnNewCurveSelected;
        if (movingBall != null) movingBall.SetActive(false);
    }

    protected override void OnDestroyed()
    {
        // A surplus desk comes through here too, and must not clear the instance that belongs to
        // the first.
        if (ReferenceEquals(Instance, this)) instance.Value = null;
        if (movingBall != null) Destroy(movingBall);
    }

    protected override void OnFrame()
    {
        if (selectedAudioSourceHelper == null) return;

        if (knob_Volume.IsHeld) selectedAudioSourceHelper.Volume = ShareOf(knob_Volume);
        // The knob's share is stretched over 0 to 2, so its middle is the normal pitch of 1.
        if (knob_Pitch.IsHeld) selectedAudioSourceHelper.Pitch = ShareOf(knob_Pitch) * HighestPitch;
        UpdateKey();
        RefreshDataConsoleText();
    }

    // ---- its place ----

    /// <summary>Whoever lets go of the ball has the desk before the eyes.</summary>
    public void MoveBall()
    {
        // As a child of the head the ball goes wherever the user looks, and its pose is given in
        // the head's own space.
        movingBall.Transform.SetParent(Rig.Head.Transform);
        movingBall.Transform.SetLocalPose(BesideTheEyes, Quaternion.Identity);
    }

    public void MoveMixingConsole()
    {
        var head = Rig.Head.Transform;
        // Without its upward part, the direction of view leaves the desk upright and at the height
        // of the head, however far the head is tilted. Normalizing restores the full half metre
        // that the tilt would shorten.
        var way = Vector3.ProjectOnPlane(head.Forward, Vector3.Up).Normalized;
        Transform.SetPose(head.Position + (way * Ahead), Quaternion.LookRotation(way, Vector3.Up));
    }

    // ---- the source ----
    public void SetNewAudioSourceHelper(AudioSourceHelper source)
    {
        (selectedAudioSourceHelper, shown) = (source, default);
        // The source must exist, for its name is read at once.
        objectName.Value = source.SceneObject.Name;
        // The curves are copied before one is shown, as the next call draws from the copies. The
        // kind of curve chosen before stays chosen for the new source.
        CopyAllCurves(source);
        SetSelectedSourceCurveType(selectedSourceCurveType);
    }

    public void RefreshDataConsoleText()
    {
        // Stands before the early return because the list's filter is no part of SourceState, and
        // a change of it alone would go unnoticed.
        Light(btn_ShowPlaying, listManager.ShowPlayingOnly);
        var state = SourceState.Of(selectedAudioSourceHelper);
        if (state == shown) return;

        shown = state;
        baseVol.Value = SourceState.Number(state.Volume);
        basePitch.Value = SourceState.Number(state.Pitch);
        volScale.Value = SourceState.Number(state.VolumeScale);
        pitchScale.Value = SourceState.Number(state.PitchScale);
        playOnStartText.Value = state.PlaysWhenEnabled.ToString(CultureInfo.InvariantCulture);
        outputText.Value = state.OutputName;
        Light(btn_Play, state.IsPlaying);
        Light(btn_Loop, state.IsLooping);
        // A held knob is left alone, or it would be turned against the hand that is setting it.
        if (!knob_Volume.IsHeld) knob_Volume.SetNormalizedAxisValue(state.Volume, suppressSounds: true);
        if (!knob_Pitch.IsHeld) knob_Pitch.SetNormalizedAxisValue(state.Pitch / HighestPitch, suppressSounds: true);
    }

    private static void Light(PushableButton button, bool isOn) => button.Get<MeshRenderer>().Tint = SourceState.Light(isOn);
    /// <summary>
    /// The clamp keeps a knob that reports more than its range from pushing a volume above 1 or a
    /// key out of the square.
    /// </summary>
    private static float ShareOf(GrabbableHinge knob) => Maths.Clamp01(knob.NormalizedAxisValue);

    // ---- buttons ----
    private void OnPlayButtonPushed(PushableButton button) => AudioDebugSourceManipulator.TogglePlaying(selectedAudioSourceHelper);
    private void OnLoopButtonPushed(PushableButton button) => selectedAudioSourceHelper.Loop = !selectedAudioSourceHelper.Loop;
    private void OnShowPlayingButtonPushed(PushableButton button) => listManager.SetShowPlayingOnly(!listManager.ShowPlayingOnly);
    private void NextPageButtonPushed(PushableButton button) => listManager.GoToNextPage();
    private void PrevPageButtonPushed(PushableButton button) => listManager.GoToPrevPage();
    private void NextKeyButtonPushed(PushableButton button) => SetSelectedParameterPoint(selectedParameterPoint + 1);
    /// <summary>
    /// May ask for -1; SetSelectedParameterPoint turns that into the last key.
    /// </summary>
    private void PrevKeyButtonPushed(PushableButton button) => SetSelectedParameterPoint(selectedParameterPoint - 1);
}
