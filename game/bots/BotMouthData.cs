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
    private static readonly PropertyName Volume = "_Volume", Frequency = "_Frequency", Slide = "_SlideAutomatically";

    [Authored] private float amplitude = 1f, frequency = 1.5f, slideAutomatically = 1f;
    [Authored] private float volumeBasedAmplitudeAdd = 5f, volumeBasedFrequencyAdd, volumeBasedSlideAutomaticallyAdd = 100f;

    public void ApplyToPropertyBlock(PropertyBlock block, float volume)
    {
        block.SetFloat(Volume, With(amplitude, volumeBasedAmplitudeAdd, volume));
        block.SetFloat(Frequency, With(frequency, volumeBasedFrequencyAdd, volume));
        block.SetFloat(Slide, With(slideAutomatically, volumeBasedSlideAutomaticallyAdd, volume));
    }

    /// <summary>Writes into the renderer's own material.</summary>
    public void ApplyToRenderer(Renderer renderer, float volume)
    {
        var material = renderer.Material;
        material.SetFloat(Volume, With(amplitude, volumeBasedAmplitudeAdd, volume));
        material.SetFloat(Frequency, With(frequency, volumeBasedFrequencyAdd, volume));
        material.SetFloat(Slide, With(slideAutomatically, volumeBasedSlideAutomaticallyAdd, volume));
    }

    private static float With(float atRest, float added, float volume) => atRest + (added / 100f * volume);
}
