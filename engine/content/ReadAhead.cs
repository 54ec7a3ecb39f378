using System.Collections;

namespace Tidewick.Engine;

/// <summary>Loads what a scene is made of before it is built, a few templates a frame, the innermost first.</summary>
/// <remarks>Keep it until the scene is there: nothing else holds on to what it has read.</remarks>
public sealed class ReadAhead(string scene)
{
    private const int TemplatesAFrame = 2;

    private readonly List<SceneObject> read = [];
    private readonly HashSet<string> seen = [];

    /// <summary>A routine.</summary>
    public IEnumerator Run()
    {
        if (SceneList.PathOf(scene) is not { } path || Assets.TextOf(path, "scene") is not { } text) yield break;

        foreach (var template in TemplatesIn(text, text.Sheet))
        {
            read.Add(template);
            if (read.Count % TemplatesAFrame == 0) yield return null;
        }
    }

    private IEnumerable<SceneObject> TemplatesIn(ContentFile file, Sheet? sheet)
    {
        foreach (var (word, value) in sheet?.Entries ?? [])
        {
            // A copy that changes nothing is written short, without "from".
            if (value.IsMap || value.IsList)
                foreach (var template in TemplatesIn(file, value)) yield return template;
            else if (word == "from" || char.IsUpper(word[0]))
                foreach (var template in Load(file, value.Text)) yield return template;
        }
    }

    private IEnumerable<SceneObject> Load(ContentFile user, string name)
    {
        if ((Assets.TextOf(name, "template") ?? Assets.TextOf(user.Beside(name), "template")) is not { } file || !seen.Add(file.Path)) yield break;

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
