namespace Tidewick.Engine;

/// <summary>What an animator can show, and what leads from one state to the next.</summary>
/// <remarks>
/// <code>
/// Shut: { clip: doorshut when: !IsOpen from: Open }     // a layer starts with its first state
/// Open: { clip: dooropen when: IsOpen }                 // a bool or trigger leads here
/// Knock: { clip: doorshake when: Knock from: Shut then: Shut }   // after the clip's end, back
/// Creak: { clip: doorcreak when: [!IsOpen [wind &gt; 2]] from: Shut fade: .5 }
/// Turn: { clip: doorknob time: knob }                   // shows the moment that a number names, 0 to 1
/// layers: { Thumb: { weight: 0 limit: thumb1 Up: { clip: thumbup } } }  // each above the ones before
/// </code>
/// Where several states could come, the first one does: one whose switch is always on needs <c>from</c>, or it takes over at once.
/// </remarks>
public sealed class AnimatorStates : Asset
{
    internal AnimatorLayer[] Layers { get; private init; } = [];

    public static AnimatorStates Read(ContentFile file)
    {
        var layers = new List<AnimatorLayer> { ReadLayer(file, "Base", file.Sheet) };
        foreach (var (name, layer) in file.Sheet["layers"]?.Entries ?? []) layers.Add(ReadLayer(file, name, layer));
        return new() { Layers = [.. layers] };
    }

    private static AnimatorLayer ReadLayer(ContentFile file, string name, Sheet sheet)
    {
        var states = new List<AnimatorState>();
        foreach (var (stateName, state) in sheet.Entries)
        {
            if (!state.IsMap || stateName == "layers") continue;

            try
            {
                states.Add(ReadState(stateName, state));
            }
            catch (SheetException fault)
            {
                file.Fault(fault.Line, stateName, fault.Message);
            }
        }
        return new(name, sheet["weight"]?.Number ?? 1, Words(sheet["limit"]), [.. states]);
    }

    private static AnimatorState ReadState(string name, Sheet sheet)
    {
        string path = sheet["clip"]?.Text ?? throw new SheetException(sheet.Line, "a state needs a clip");
        if (Assets.Load<AnimationClip>(path) is not { } clip) throw new SheetException(sheet.Line, $"there is no clip '{path}'");

        return new(name, Animator.Hash(name), clip)
        {
            Speed = sheet["speed"]?.Number ?? 1,
            Fade = sheet["fade"]?.Number ?? 0.15f,
            TimeParameter = sheet["time"] is { } time ? Animator.Hash(time.Text) : null,
            Next = sheet["then"] is { } next ? Animator.Hash(next.Text) : null,
            From = [.. Words(sheet["from"]).Select(Animator.Hash)],
            Conditions = [.. (sheet["when"] is not { } when ? [] : when.IsList ? when.Items : [when]).Select(ReadCondition)],
        };
    }

    private static AnimatorCondition ReadCondition(Sheet sheet)
    {
        if (!sheet.IsList)
        {
            bool isNegated = sheet.Text.StartsWith('!');
            return new(Animator.Hash(sheet.Text.TrimStart('!')), isNegated ? '<' : '>', 0.5f);
        }
        if (sheet.Items is not [var name, { Text: "<" or ">" } sign, var number])
            throw new SheetException(sheet.Line, $"'{sheet}' is not a condition: write Name, !Name or [name > 1]");
        return new(Animator.Hash(name.Text), sign.Text[0], number.Number);
    }

    private static string[] Words(Sheet? sheet) => sheet is null ? [] : sheet.IsList ? [.. sheet.Items.Select(i => i.Text)] : [sheet.Text];
}

internal sealed record AnimatorLayer(string Name, float Weight, string[] Limits, AnimatorState[] States);

internal sealed record AnimatorState(string Name, int Hash, AnimationClip Clip)
{
    public float Speed { get; init; }
    public float Fade { get; init; }
    public int? TimeParameter { get; init; }
    public int? Next { get; init; }
    public int[] From { get; init; } = [];
    public AnimatorCondition[] Conditions { get; init; } = [];
}

/// <summary>A parameter below or above a number. Switches count as 0 and 1.</summary>
internal readonly record struct AnimatorCondition(int Parameter, char Sign, float Number)
{
    public bool Holds(float value) => Sign == '<' ? value < Number : value > Number;
}
