using System.Collections;

namespace Tidewick.Engine;

/// <summary>Loads what a scene or a template is made of before it is built, a little each frame, the innermost first.</summary>
/// <remarks>Keep it until that is there: nothing else holds on to what it has read.</remarks>
public sealed class ReadAhead(string name, string ending = "scene")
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
        string? path = ending == "scene" ? SceneList.PathOf(name) : name;
        if (path is null || Assets.IsSceneAhead(path)) yield break;
        if (IsInPlay)
        {
            // Not while somebody waits for the first picture.
            while (WorldDrawing.Current is { IsResting: true }) yield return null;
            yield return null;
        }

        int before = Work;
        foreach (var template in TemplatesIn(path, ending))
        {
            read.Add(template);
            if (Work - before < (IsInPlay ? AssetsInPlay : AssetsInTheDark)) continue;

            yield return null;
            before = Work;
        }
    }

    /// <summary>To look at what has been read already costs something, too. Without a picture no frame can stutter: there
    /// the way to a place takes as many frames whatever an earlier world has read.</summary>
    private int Work => (WorldDrawing.Current is null ? 0 : Assets.Count) + (seen.Count / 8);

    private IEnumerable<SceneObject> TemplatesIn(string path, string ending)
    {
        foreach (var (template, isLater) in Assets.TemplatesNamedIn(path, ending))
        {
            if (!isLater)
            {
                if (!seen.Add(template)) continue;

                foreach (var inner in TemplatesIn(template, "template")) yield return inner;
                if (Assets.Load<SceneObject>(template) is { } read) yield return read;
            }
            // Its parts only: to put a whole place together takes too long for a frame that somebody sees, and on the way there it is dark.
            else if (IsInPlay)
            {
                foreach (var part in TemplatesIn(template, "template")) yield return part;
            }
        }
    }
}
