/// <summary>The shape of a mouth for each mood.</summary>
public class BotMouthData : Asset
{
    [Authored] private MouthLineSettings mouthNormalSettings = new(), mouthHappySettings = new(), mouthSadSettings = new(), mouthAngrySettings = new();
    [Authored] private MouthLineSettings mouthShiftySettings = new(), mouthTechnoSettings = new(), mouthBoredSettings = new();

    /// <summary>None where a picture stands in for the face.</summary>
    public MouthLineSettings GetMouthLineSettingsForEmote(BotFaceEmote emote) => emote switch
    {
        BotFaceEmote.Idle => mouthNormalSettings,
        BotFaceEmote.Happy => mouthHappySettings,
        BotFaceEmote.Sad => mouthSadSettings,
        BotFaceEmote.Angry => mouthAngrySettings,
        BotFaceEmote.Shifty => mouthShiftySettings,
        BotFaceEmote.Techno => mouthTechnoSettings,
        BotFaceEmote.Bored => mouthBoredSettings,
        _ => null,
    };
}

/// <summary>A mouth is a line that waves. What comes with the volume is for a volume of 100.</summary>
public class MouthLineSettings
{
    private static readonly PropertyName Volume = "_Volume", Frequency = "_Frequency", Slide = "_SlideAutomatically", Slid = "_Slid";

    [Authored] private float amplitude = 1f, frequency = 1.5f, slideAutomatically = 1f;
    [Authored] private float volumeBasedAmplitudeAdd = 5f, volumeBasedFrequencyAdd, volumeBasedSlideAutomaticallyAdd = 100f;

    public void ApplyToPropertyBlock(PropertyBlock block, float volume)
    {
        block.SetFloat(Volume, With(amplitude, volumeBasedAmplitudeAdd, volume));
        block.SetFloat(Frequency, With(frequency, volumeBasedFrequencyAdd, volume));
        float slide = With(slideAutomatically, volumeBasedSlideAutomaticallyAdd, volume);
        block.SetFloat(Slid, GoOn(block.GetFloat(Slid), block.GetFloat(Slide), slide));
        block.SetFloat(Slide, slide);
    }

    /// <summary>Writes into the renderer's own material.</summary>
    public void ApplyToRenderer(Renderer renderer, float volume)
    {
        var material = renderer.Material;
        material.SetFloat(Volume, With(amplitude, volumeBasedAmplitudeAdd, volume));
        material.SetFloat(Frequency, With(frequency, volumeBasedFrequencyAdd, volume));
        float slide = With(slideAutomatically, volumeBasedSlideAutomaticallyAdd, volume);
        material.SetFloat(Slid, GoOn(material.GetFloat(Slid), material.GetFloat(Slide), slide));
        material.SetFloat(Slide, slide);
    }

    /// <summary>The shader multiplies the speed by all the time there was: what a new one makes of that is taken off again.</summary>
    private static float GoOn(float slid, float from, float to) => slid + ((from - to) * Time.Now);

    private static float With(float atRest, float added, float volume) => atRest + (added / 100f * volume);
}
