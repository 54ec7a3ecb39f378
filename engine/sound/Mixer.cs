namespace Tidewick.Engine;

/// <summary>Groups that sources play into, with their levels and effects; parameters and snapshots by name.</summary>
public sealed class Mixer : Asset
{
    /// <summary>The mixer of the game, from Sounds/Main.mixer; null when there is none.</summary>
    public static Mixer? Main => null;

    public MixerGroup? Find(string group) => null;
    public MixerSnapshot? FindSnapshot(string name) => null;

    /// <summary>Sets a parameter, in its unit: dB, Hz or a factor. A name that the mixer doesn't know changes nothing and gives false.</summary>
    public bool Set(string parameter, float value) => false;
    public bool TryGet(string parameter, out float value)
    {
        value = 0;
        return false;
    }
}

/// <summary>One channel of a mixer.</summary>
public sealed class MixerGroup : EngineObject
{
    internal MixerGroup(Mixer mixer) => Mixer = mixer;

    public Mixer Mixer { get; }
}

/// <summary>A named setting of a whole mixer.</summary>
public sealed class MixerSnapshot : EngineObject
{
    internal MixerSnapshot(Mixer mixer) => Mixer = mixer;

    public Mixer Mixer { get; }

    /// <summary>Moves the mixer to these values over so many seconds. Parameters that code has set stay with the code.</summary>
    public void Apply(float seconds = 0f) { }
}
