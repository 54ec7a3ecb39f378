using System.Collections;

namespace Tidewick.Engine;

/// <summary>Loads what a scene is made of before it is built, a little each frame, the innermost first.</summary>
/// <remarks>Keep it until the scene is there: nothing else holds on to what it has read.</remarks>
public sealed class ReadAhead(string scene)
{
    // Templates, and all that they name. Counted, not timed, so that each machine takes the same frames for it.
    private const int AssetsInTheDark = 20, AssetsInPlay = 3;

    private readonly List<SceneObject> read = [];
    private readonly HashSet<string> seen = [];

    /// <summary>For a scene that is there already: takes what it builds later, and hardly any time of a frame.</summary>
    public bool IsInPlay { get; init; }

    /// <summary>A routine.</summary>
    public IEnumerator Run()
    {
        if (SceneList.PathOf(scene) is not { } path || Assets.IsSceneAhead(path) || Assets.TextOf(path, "scene") is not { } text) yield break;
        if (IsInPlay) yield return null;

        int before = Work;
        foreach (var template in TemplatesIn(text, text.Sheet))
        {
            read.Add(template);
            if (Work - before < (IsInPlay ? AssetsInPlay : AssetsInTheDark)) continue;

            yield return null;
            before = Work;
        }
    }

    /// <summary>To look at what has been read already costs something, too.</summary>
    private int Work => Assets.Count + (seen.Count / 8);

    private IEnumerable<SceneObject> TemplatesIn(ContentFile file, Sheet? sheet)
    {
        if (sheet is null) yield break;

        foreach (var (word, value) in sheet.Entries)
        {
            if (word != "later")
                foreach (var template in TemplatesIn(file, value)) yield return template;
            // Its parts only: to put a whole place together takes too long for a frame that somebody sees, and on the way there it is dark.
            else if (IsInPlay && Assets.TextOf(value.Text, "template") is { } place)
                foreach (var template in TemplatesIn(place, SheetOf(place))) yield return template;
        }
        foreach (var item in sheet.Items)
            foreach (var template in TemplatesIn(file, item)) yield return template;

        // Components name templates in their fields, too.
        if (sheet.Text is [>= 'A' and <= 'Z', ..] && !sheet.IsQuoted)
            foreach (var template in Load(file, sheet.Text)) yield return template;
    }

    private IEnumerable<SceneObject> Load(ContentFile user, string name)
    {
        if ((Assets.TextOf(user.Beside(name), "template") ?? Assets.TextOf(name, "template")) is not { } file || !seen.Add(file.Path)) yield break;

        foreach (var inner in TemplatesIn(file, SheetOf(file))) yield return inner;
        if (Assets.Load<SceneObject>(file.Path) is { } template) yield return template;
    }

    private static Sheet? SheetOf(ContentFile file)
    {
        try
        {
            return file.Sheet;
        }
        catch (SheetException)
        {
            return null; // told when it is loaded
        }
    }
}
