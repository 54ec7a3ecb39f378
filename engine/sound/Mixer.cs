using Tidewick.Engine.Mixing;

namespace Tidewick.Engine;

/// <summary>Groups that sources play into, with their levels and effects; parameters and snapshots by name.</summary>
/// <remarks>
/// Every value has a name: <c>Music.volume</c>, <c>Reverb.room</c>. A .mixer file gives those that aren't as usual,
/// the names under which code sets some of them, and snapshots that change several at once.
/// </remarks>
public sealed class Mixer : Asset
{
    private const string Speakers = "speakers", Reverb = "Reverb";

    private readonly List<MixerGroup> groups = [];
    private readonly List<MixerSnapshot> snapshots = [];
    private readonly Dictionary<string, int> parameters = [];
    private int[] parents = [];

    // Those in force, those from which the way to the present snapshot began, and which of them code has set.
    private float[] values = [], start = [], own = [];
    private bool[] isHeld = [];
    private MixerSnapshot? target;
    private float seconds, passed;

    /// <summary>The game's own, from Sounds/main.mixer.</summary>
    public static Mixer? Main => Assets.Load<Mixer>("Sounds/main");

    internal ReadOnlySpan<float> Values => values;

    public MixerGroup? Find(string group) => groups.Find(g => g.Name == group);
    public MixerSnapshot? FindSnapshot(string name) => snapshots.Find(s => s.Name == name);

    /// <summary>Sets a parameter, in its unit: dB, Hz or a factor. A name that the mixer doesn't know changes nothing and gives false.</summary>
    /// <remarks>From then on snapshots leave it alone.</remarks>
    public bool Set(string parameter, float value)
    {
        if (!parameters.TryGetValue(parameter, out int place) || !float.IsFinite(value)) return false;

        World.Current.Sound.DeskOf(this);
        values[place] = value;
        isHeld[place] = true;
        return true;
    }

    public bool TryGet(string parameter, out float value)
    {
        World.Current.Sound.DeskOf(this);
        bool isKnown = parameters.TryGetValue(parameter, out int place);
        value = isKnown ? values[place] : 0;
        return isKnown;
    }

    /// <summary>For a world that begins: with the mixer's own values, whatever the last one has set.</summary>
    internal Desk NewDesk()
    {
        own.CopyTo(values, 0);
        Array.Clear(isHeld);
        target = null;
        return new(parents);
    }

    /// <summary>How much of what plays into a group reaches the room: what is turned down echoes
    /// less. The room itself is heard through the first group.</summary>
    internal float ToRoom(int group)
    {
        float volume = 0;
        for (; parents[group] >= 0; group = parents[group]) volume += values[(group * Channel.ValueCount) + (int)ChannelValue.Volume];
        return volume == 0 ? 1 : Decibels.ToGain(volume);
    }

    internal void GoTo(MixerSnapshot snapshot, float inSeconds)
    {
        World.Current.Sound.DeskOf(this); // from now on it is heard, and moves with the frames
        (target, seconds, passed) = (snapshot, inSeconds, 0);
        values.CopyTo(start, 0);
        Advance(0);
    }

    internal void Advance(float realSeconds)
    {
        if (target is null) return;

        passed += realSeconds;
        float way = passed >= seconds ? 1 : passed / seconds;
        for (int i = 0; i < values.Length; i++)
            if (!isHeld[i]) values[i] = Maths.Lerp(start[i], target.Values[i], way);
        if (way == 1) target = null;
    }

    internal static Mixer Read(ContentFile file)
    {
        var mixer = new Mixer();
        mixer.ReadGroups(file);
        mixer.values = mixer.ReadValues(file, "values", file.Sheet["values"], Desk.UsualValues(mixer.groups.Count));
        (mixer.start, mixer.isHeld, mixer.own) = (new float[mixer.values.Length], new bool[mixer.values.Length], [.. mixer.values]);
        foreach (var (name, value) in file.Sheet["parameters"]?.Entries ?? [])
            if (mixer.Find(file, "parameters", value.Text, value.Line) is { } place) mixer.parameters[name] = place;
        foreach (var (name, changes) in file.Sheet["snapshots"]?.Entries ?? [])
            mixer.snapshots.Add(new MixerSnapshot(mixer, name, mixer.ReadValues(file, $"snapshots/{name}", changes, [.. mixer.values])));
        return mixer;
    }

    private void ReadGroups(ContentFile file)
    {
        var into = new List<int>();
        foreach (var (name, above) in file.Sheet["groups"]?.Entries ?? [])
        {
            int parent = groups.FindIndex(g => g.Name == above.Text);
            if (parent < 0 && above.Text != Speakers)
                file.Fault(above.Line, $"groups/{name}", $"there is no group '{above}' above it; the first plays into the {Speakers}");
            groups.Add(new MixerGroup(this, name, groups.Count));
            into.Add(parent);
        }
        parents = [.. into];
    }

    private float[] ReadValues(ContentFile file, string where, Sheet? sheet, float[] into)
    {
        foreach (var (name, value) in sheet?.Entries ?? [])
        {
            if (Find(file, where, name, value.Line) is not { } place) continue;
            if (!value.TryNumber(out into[place])) file.Fault(value.Line, $"{where}/{name}", $"'{value}' is not a number");
        }
        return into;
    }

    private int? Find(ContentFile file, string where, string name, int line)
    {
        int dot = name.IndexOf('.'), group = dot < 0 ? -1 : groups.FindIndex(g => g.Name == name[..dot]);
        if (group >= 0 && Enum.TryParse<ChannelValue>(name[(dot + 1)..], ignoreCase: true, out var ofGroup)) return (group * Channel.ValueCount) + (int)ofGroup;
        if (dot > 0 && name[..dot] == Reverb && Enum.TryParse<ReverbValue>(name[(dot + 1)..], ignoreCase: true, out var ofRoom))
            return (groups.Count * Channel.ValueCount) + (int)ofRoom;

        file.Fault(
            line,
            where,
            $"there is no '{name}'; a group has {string.Join(", ", Enum.GetNames<ChannelValue>())}, {Reverb} has {string.Join(", ", Enum.GetNames<ReverbValue>())}");
        return null;
    }
}
