namespace Tidewick.Engine;

/// <summary>One group of a mixer. Content files name it as <c>Music</c>, or as <c>Sounds/other/Music</c> when it isn't in the game's own mixer.</summary>
public sealed class MixerGroup : EngineObject
{
    internal MixerGroup(Mixer mixer, string name, int place) => (Mixer, Name, Place) = (mixer, name, place);

    public Mixer Mixer { get; }
    internal int Place { get; }

    internal static MixerGroup Read(Sheet sheet) => Named(sheet, static (mixer, name) => mixer.Find(name), "mixer group");

    /// <summary>Something of a mixer by its name in a content file.</summary>
    internal static T Named<T>(Sheet sheet, Func<Mixer, string, T?> find, string what) where T : EngineObject
    {
        int cut = sheet.Text.LastIndexOf('/');
        var mixer = cut < 0 ? Mixer.Main : Assets.Load<Mixer>(sheet.Text[..cut]);
        var found = mixer is null ? null : find(mixer, sheet.Text[(cut + 1)..]);
        return found ?? throw new SheetException(sheet.Line, $"there is no {what} '{sheet}'");
    }
}

/// <summary>A named setting of a whole mixer.</summary>
public sealed class MixerSnapshot : EngineObject
{
    internal MixerSnapshot(Mixer mixer, string name, float[] values) => (Mixer, Name, Values) = (mixer, name, values);

    public Mixer Mixer { get; }
    internal float[] Values { get; }

    /// <summary>Moves the mixer to these values over so many real seconds. Parameters that code has set stay with the code.</summary>
    public void Apply(float seconds = 0f) => Mixer.GoTo(this, seconds);

    internal static MixerSnapshot Read(Sheet sheet) => MixerGroup.Named(sheet, static (mixer, name) => mixer.FindSnapshot(name), "snapshot");
}
