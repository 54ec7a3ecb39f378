/// <summary>Keeps the object called VoiceSource on one group of the mixer, whoever makes it anew.</summary>
public class MixerChanger : Component
{
    private const string VoiceSource = "VoiceSource";

    [Authored] private MixerGroup mixer;

    private SoundSource voice;
    private MixerGroup usual;

    protected override void OnDisabled()
    {
        if (voice != null) voice.Output = usual;
        voice = null;
    }

    protected override void OnFrame()
    {
        if (voice == null)
        {
            voice = Array.Find(World.Current.Scenes.FindAll<SoundSource>(), static s => s.Name == VoiceSource);
            usual = voice?.Output;
        }
        if (voice != null && voice.Output != mixer) voice.Output = mixer;
    }
}
