using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Lowers the needle onto the disc on its plate, turns it, and then lets its music begin. A knob turns it down.</summary>
public class RecordPlayerController : Component
{
    private const float SecondsToNeedle = 1f, NeedleSpeed = 40f, TurnSpeed = 200f; // degrees a second

    [Authored] private AttachPoint vinylAttachPoint;
    [Authored] private GrabbableHinge volumeHingle;
    [Authored] private AudioSourceHelper musicAudioSource;

    /// <summary>Reads the disc, and is on while the needle is down.</summary>
    [Authored] private DJRecordPlayer player;
    [Authored] private Transform plate, needle;
    [Authored] private float needleAngle = 28f;

    private Routine playing;

    protected override void OnEnabled()
    {
        vinylAttachPoint.OnChildAttached += DiscAttached;
        vinylAttachPoint.OnChildDetached += DiscDetached;
        volumeHingle.OnAxisValueChanged += VolumeChanged;
        VolumeChanged(volumeHingle);
        if (vinylAttachPoint.HasChildren) DiscAttached(vinylAttachPoint, vinylAttachPoint.FirstAttachment);
    }

    protected override void OnDisabled()
    {
        vinylAttachPoint.OnChildAttached -= DiscAttached;
        vinylAttachPoint.OnChildDetached -= DiscDetached;
        volumeHingle.OnAxisValueChanged -= VolumeChanged;
    }

    /// <summary>All the way to the left is loudest.</summary>
    private void VolumeChanged(LimitedIndirectGrabbableController knob) => musicAudioSource.VolumeScale = 1f - knob.NormalizedAxisValue;

    private void DiscAttached(AttachPoint point, Attachment attachment)
    {
        Stop(playing);
        playing = Start(Play());
    }

    private void DiscDetached(AttachPoint point, Attachment attachment) => Stop(playing);

    private IEnumerator Play()
    {
        try
        {
            for (float since = 0f; ; since += Time.Delta)
            {
                player.Enabled = since >= SecondsToNeedle;
                needle.LocalRotation = Quaternion.Euler(0f, MathF.Min(since * NeedleSpeed, needleAngle), 0f);
                plate.Rotate(Vector3.Up * (TurnSpeed * Time.Delta));
                yield return null;
            }
        }
        finally
        {
            if (player) player.Enabled = false;
            if (needle) needle.LocalRotation = Quaternion.Identity;
        }
    }
}
