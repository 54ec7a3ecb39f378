namespace Tidewick.Engine;

public enum Mood { Calm, Happy, Sad, Angry, Bored }

/// <summary>How somebody sounds when they speak.</summary>
public sealed class SpeechVoice : Asset
{
    [Authored] private double hz = 200;
    [Authored] private double throat = 1;
    [Authored] private double ring = 90;
    [Authored] private double metal = 0.3;
    [Authored] private double pace = 1;
    [Authored] private double tilt = 0.8;
    [Authored] private double even = 1;
    [Authored] private double flute = 0.1;
    [Authored] private double wobble = 0.15;

    /// <summary>Their middle pitch.</summary>
    public double Hz => hz;

    /// <summary>0.78 is a large body, 1.25 a small one.</summary>
    public double Throat => throat;

    /// <summary>Hz of the shell that they speak in, and how much of it is heard.</summary>
    public double Ring => ring;
    public double Metal => metal;

    /// <summary>Factor of how fast they speak.</summary>
    public double Pace => pace;

    /// <summary>How fast their overtones fade; low ones buzz.</summary>
    public double Tilt => tilt;

    /// <summary>How much of every second overtone is left: little sounds hollow.</summary>
    public double Even => even;

    /// <summary>How much of a pure tone is in it.</summary>
    public double Flute => flute;

    /// <summary>Semitones by which the pitch is never quite steady.</summary>
    public double Wobble => wobble;

    internal static SpeechVoice Read(ContentFile file)
    {
        var voice = new SpeechVoice();
        new ValueReader(file).Fill(voice, file.Sheet, null, "");
        return voice;
    }
}
