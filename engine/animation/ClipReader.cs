/*
 * Turns the sheet of a content file into an AnimationClip. Read checks the clip's settings, reads
 * the events and lets ReadObject walk down the nested objects, which gathers tracks in a shared
 * list. Each value on the way goes through Curves, which uses Numbers for the single points and
 * Slope for the course between them. Ease and loop are taken from the sheet in the constructor
 * because Slope needs them, and the clip is put together last because its length may depend on the
 * latest key found.
 */
namespace Tidewick.Engine;

/// <summary>Reads animation clips; <c>content/Clips/README.md</c> teaches the notation.</summary>
internal sealed class ClipReader
{
    /// <summary>
    /// ReadObject also uses these words to tell an object from a component of the same name. Blend
    /// shapes and members aren't here, as they carry names of their own.
    /// </summary>
    private static readonly Dictionary<string, TrackKind> Kinds = new()
    {
        ["at"] = TrackKind.Position, ["turn"] = TrackKind.Rotation, ["scale"] = TrackKind.Scale,
        ["shift"] = TrackKind.Shift, ["bend"] = TrackKind.Bend, ["stretch"] = TrackKind.Stretch, ["active"] = TrackKind.Active,
    };

    private readonly ContentFile file;
    private readonly List<ClipTrack> tracks = [];
    private readonly string ease;
    private readonly bool isLoop;
    /// <summary>
    /// The latest last key of the courses so far, in seconds; stays 0 while there are only single
    /// values.
    /// </summary>
    private float end;

    private ClipReader(ContentFile file)
    {
        this.file = file;
        ease = file.Sheet["ease"]?.Text ?? "soft";
        isLoop = file.Sheet["wrap"]?.Text is "loop";
    }

    public static AnimationClip Read(ContentFile file)
    {
        var reader = new ClipReader(file);
        var sheet = file.Sheet;
        // Without an entry the ease is "soft", which passes, so the entry is there whenever this
        // is reached. The same goes for wrap.
        if (reader.ease is not ("soft" or "linear" or "step")) file.Fault(sheet["ease"]!.Line, "ease", "ease is soft, linear or step");
        if (!Enum.TryParse(sheet["wrap"]?.Text ?? "once", ignoreCase: true, out ClipWrap wrap))
            file.Fault(sheet["wrap"]!.Line, "wrap", $"wrap is one of {string.Join(", ", Enum.GetNames<ClipWrap>()).ToLowerInvariant()}");

        // The sort is stable: events at the same time keep their order in the sheet.
        var events = (sheet["events"]?.Entries ?? []).Select(e => ReadEvent(e.Key, e.Value)).OrderBy(e => e.Time).ToArray();
        reader.ReadObject(sheet, "", isRoot: true);
        // A length in the sheet wins, then the last key. A clip of single values only has neither
        // and gets 1.
        return new()
        {
            Length = sheet["length"]?.Number ?? (reader.end > 0 ? reader.end : 1),
            FrameRate = sheet["rate"]?.Number ?? 30,
            Wrap = wrap,
            Layer = (int)(sheet["layer"]?.Number ?? 0),
            Tracks = [.. reader.tracks],
            Events = events,
        };
    }

    private static ClipEvent ReadEvent(string time, Sheet call)
    {
        if (!Sheet.Word(time).TryNumber(out float at)) throw new SheetException(call.Line, $"'{time}' is not a time");
        if (call is { IsList: true, Items.Count: not 2 }) throw new SheetException(call.Line, $"'{call}' is not a call: write Method or [Method argument]");

        // Without an argument it stays null, which later asks for a method without parameters.
        return call.IsList ? new(at, call.Items[0].Text, call.Items[1].Text) : new(at, call.Text, null);
    }

    /// <summary>
    /// Takes each entry as a pose value, blend shapes, a component's members or an object below, in
    /// this order. Objects below call this again with a longer path: "hand" within "arm" becomes
    /// "arm/hand".
    /// </summary>
    private void ReadObject(Sheet sheet, string target, bool isRoot = false)
    {
        foreach (var (word, value) in sheet.Entries)
        {
            // Read deals with these itself. Further down they have no special meaning.
            if (isRoot && word is "wrap" or "length" or "layer" or "rate" or "ease" or "events") continue;

            try
            {
                if (Kinds.TryGetValue(word, out var kind)) Add(new(target, kind, Curves(value, kind)));
                else if (word == "shapes")
                    foreach (var (shape, weight) in value.Entries) Add(new(target, TrackKind.BlendShape, Curves(weight, TrackKind.BlendShape), Name: shape));
                else if (!value.IsMap) throw new SheetException(value.Line, $"'{word}' means nothing here; an object's values stand in braces");
                // An object may have the name of a component: its pose tells.
                else if (ClassTable.Find(word, typeof(Component)) is not null && !value.Entries.Any(static e => Kinds.ContainsKey(e.Key)))
                    foreach (var (member, course) in value.Entries) Add(new(target, TrackKind.Member, Curves(course, TrackKind.Member), word, member));
                else ReadObject(value, target.Length == 0 ? word : $"{target}/{word}");
            }
            catch (SheetException fault)
            {
                // An object further down catches its own faults, so the path leads to the
                // innermost entry.
                file.Fault(fault.Line, target.Length == 0 ? word : $"{target}/{word}", fault.Message);
            }
        }

        void Add(ClipTrack track) => tracks.Add(track);
    }

    /// <summary>
    /// Turns points with several numbers into one curve for each number: [0 1 0] and then [0 3 0]
    /// give three curves, the second with the keys 1 and 3.
    /// </summary>
    private Curve[] Curves(Sheet sheet, TrackKind kind)
    {
        // A list is one value for all the time, not several in a row.
        var points = sheet.IsMap ? CourseReader.Points(sheet) : [(0, sheet)];
        if (points.Count == 0) throw new SheetException(sheet.Line, "no values");

        // A single value holds for any time, so it says nothing about the length.
        if (points.Count > 1) end = MathF.Max(end, points[^1].Time);
        float[][] values = [.. points.Select(p => Numbers(p.Value, kind))];
        // Each curve takes one number from every point, so none may be short. This matters for
        // members, whose lists may have any length.
        if (values.Any(v => v.Length != values[0].Length)) throw new SheetException(sheet.Line, "all values need as many numbers");

        var curves = new Curve[values[0].Length];
        for (int i = 0; i < curves.Length; i++)
        {
            var keys = new CurveKey[points.Count];
            for (int k = 0; k < keys.Length; k++) keys[k] = new CurveKey(points[k].Time, values[k][i]);
            // Has to wait until all keys are filled, as a slope depends on the neighbours.
            Slope(keys);
            curves[i] = new Curve(keys);
        }
        return curves;
    }

    private static float[] Numbers(Sheet value, TrackKind kind)
    {
        if (value.IsList)
        {
            // A member's list is measured against itself, so it always fits.
            int wanted = kind switch { TrackKind.Member => value.Items.Count, TrackKind.BlendShape or TrackKind.Active => 1, _ => 3 };
            return value.Items.Count == wanted ? value.Numbers : throw new SheetException(value.Line, $"'{value}' should have {wanted} numbers");
        }
        // A single word or number is spread by kind: a turn of 90 becomes [0, 90, 0], a bend of 90
        // [90, 0, 0] and a scale of 2 [2, 2, 2].
        float number = value.Text switch { "true" => 1, "false" => 0, _ => value.Number };
        return kind switch
        {
            TrackKind.Rotation => [0, number, 0],
            TrackKind.Bend => [number, 0, 0],
            TrackKind.Scale or TrackKind.Stretch => [number, number, number],
            TrackKind.Position or TrackKind.Shift => throw new SheetException(value.Line, $"'{value}' is not a place [x y z]"),
            _ => [number],
        };
    }

    private void Slope(CurveKey[] keys)
    {
        int last = keys.Length - 1;
        for (int i = 0; i <= last; i++)
        {
            // The missing side of an end key counts as flat. Keys of 0, 2, 2, a second apart, give
            // the middle one 2 before and 0 after.
            float before = i > 0 ? Rise(i - 1) : 0, after = i < last ? Rise(i) : 0;
            if (ease == "step") keys[i].outSlope = float.PositiveInfinity;
            else if (ease == "linear") (keys[i].inSlope, keys[i].outSlope) = (before, after);
            else
            {
                // A loop has no ends: its last key leads on to its first.
                if (isLoop && last > 0 && (i == 0 || i == last)) (before, after) = (Rise(last - 1), Rise(0));
                // One slope for both sides, so the course has no kink at the key. In a loop the
                // first and last key get the same one, which carries the movement over the seam.
                keys[i].inSlope = keys[i].outSlope = CourseReader.Slope(before, after);
            }
        }

        // Two keys at the same time would divide by zero; the least gap makes a jump of 1 a slope
        // of 100000 instead.
        float Rise(int from) => (keys[from + 1].value - keys[from].value) / MathF.Max(1e-5f, keys[from + 1].time - keys[from].time);
    }
}
