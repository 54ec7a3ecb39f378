namespace QuillfenVR;

/// <summary>Lets the mouth of a face follow the player's voice. While it is on, the microphone is open, and never else.</summary>
public class VoiceListener : Component, ILipSyncContext
{
    [Authored] private AvatarLipSyncController mouth;
    [Authored] private PlayerAvatarController avatar;

    private readonly float[] heard = new float[Microphone.Rate / 10];
    private readonly VisemeReader reader = new();
    private Microphone microphone;

    public bool IsPlaying => microphone is not null;
    public ReadOnlySpan<float> Visemes => reader.Visemes;
    public float LaughterScore => 0f;

    protected override void OnEnabled()
    {
        microphone = Microphone.Open();
        mouth.LipSyncContext = this;
    }

    protected override void OnDisabled()
    {
        microphone?.Dispose();
        microphone = null;
    }

    protected override void OnFrame()
    {
        if (microphone is not null) reader.Read(heard.AsSpan(0, microphone.Read(heard)), Time.Delta);
        else avatar.EnableLipSync(false); // nobody listens
    }
}
