using Experimental;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Moves are made up by hand here: whoever moves a little host about sees a large one do the
/// same, in the same clothes. Let go, and it goes on with that, also the next day.</summary>
public class BotAnimationEditor : PropertyItem
{
    private enum EditorStates { Idle, Recording, Playback }

    // Seconds by which the large host lags behind.
    public const float DEFAULT_POS_SMOOTHING = 0.15f, DEFAULT_ROT_SMOOTHING = 0.05f;

    private const float ShortestDance = 0.7f;

    [Authored] private SimpleMocapRecorder recorder;
    [Authored] private MotionCaptureDataContainer mocapData;

    /// <summary>What is moved, and recorded. It carries the large host.</summary>
    [Authored] private Transform recordTarget;
    [Authored] private BotStatueController dancer;
    [Authored] private FakeBot face;
    [Authored] private OneShotEffect dressEffect;

    /// <summary>Metres around the target within which hands count.</summary>
    [Authored] private float reach = 4.5f;

    /// <summary>How much farther the large host moves than the little one, and how far at most.</summary>
    [Authored] private float enlargement = 1.7f, farthest = 0.55f;

    private EditorStates state;
    private BotStatueController puppet;
    private Vector3 puppetStart, velocity;
    private Quaternion puppetTurn;
    private float playbackTime;

    [SaveAndLoad]
    private float[] Dance
    {
        get => mocapData.Samples;
        set => mocapData.Samples = value;
    }

    protected override void OnDisabled()
    {
        LetGo();
        base.OnDisabled();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (mocapData.TotalLength > 0f) Play();
    }

    protected override void OnFrame()
    {
        var held = FindPuppet();
        if (held != puppet)
        {
            LetGo();
            if (held != null) Lead(held);
        }
        if (state == EditorStates.Recording) Follow();
        else if (state == EditorStates.Playback)
        {
            // There and back again, so that it has no end.
            playbackTime += Time.Delta;
            mocapData.SampleOntoTransform(recordTarget, Maths.PingPong(playbackTime / mocapData.TotalLength, 1f));
        }
    }

    private BotStatueController FindPuppet()
    {
        if (!QuillfenVRStorage.Instance) return null;

        foreach (var hand in Rig.Hands)
            if (hand.InteractionHandController.CurrGrabbedItem is { } item
                && item.TryGet(out BotStatueController figure)
                && Vector3.Distance(item.Transform.Position, recordTarget.Position) < reach)
            {
                return figure;
            }

        return null;
    }

    private void Lead(BotStatueController held)
    {
        (puppet, puppetStart, puppetTurn) = (held, held.Transform.Position, held.Transform.Rotation);
        if (held.CostumeData != null && held.CostumeData != dancer.CostumeData)
        {
            dancer.Setup(held.CostumeData);
            if (dressEffect != null) OneShotEffectManager.Instance.PlayEffect(dressEffect, recordTarget.Position);
        }
        face.SetEmote(BotFaceEmote.Techno);
        recorder.StartRecording();
        state = EditorStates.Recording;
    }

    private void Follow()
    {
        var home = recordTarget.Parent;
        var place = home.Position + Vector3.ClampLength((puppet.Transform.Position - puppetStart) * enlargement, farthest);
        var turn = puppet.Transform.Rotation * puppetTurn.Inverse * home.Rotation;
        recordTarget.SetPose(
            Vector3.SmoothDamp(recordTarget.Position, place, ref velocity, DEFAULT_POS_SMOOTHING),
            Quaternion.Slerp(recordTarget.Rotation, turn, Time.Delta / DEFAULT_ROT_SMOOTHING));
        if (!recorder.IsRecording) Play(); // that was long enough
    }

    private void LetGo()
    {
        puppet = null;
        if (state != EditorStates.Recording) return;

        recorder.StopRecording();
        Play();
    }

    private void Play()
    {
        playbackTime = mocapData.TotalLength; // from where it is
        state = mocapData.TotalLength < ShortestDance ? EditorStates.Idle : EditorStates.Playback;
        face.SetEmote(BotFaceEmote.Happy);
        StateChanged();
    }
}
