namespace Tidewick.Engine;

/// <summary>A family of font files. Each letter comes from the first file that has it.</summary>
/// <remarks>In content files a list of font files, without their ending: <c>Japanese: [Fredoka-Medium MPlusRounded-Bold]</c>.</remarks>
public sealed class Font : Asset
{
    /// <summary>From line to line, where a text doesn't say otherwise; and the part of it above the baseline. In parts of the type's size.</summary>
    internal const float LineHeight = 1.2f, Ascent = 0.94f;

    private static Font? standard;

    // Opened on other threads: a file with thousands of signs takes a while.
    private readonly List<Task<FontFace?>> files = [];

    /// <summary>For texts that name none.</summary>
    public static Font? Standard => standard != null ? standard : standard = Assets.Load<Font>("Standard");

    internal int FaceCount => files.Count;

    internal static Font Read(ContentFile file)
    {
        var font = new Font();
        foreach (var name in file.Sheet.Items)
        {
            string path = Path.Combine(Folders.Content, "Fonts", name.Text + ".ttf");
            if (!File.Exists(path)) file.Fault(name.Line, "", $"there is no font file '{name}'");
            else font.files.Add(Task.Run(() => FontFace.Load(path)));
        }
        return font;
    }

    /// <summary>The face for a character; the first one shows its sign for a missing letter.</summary>
    internal FontFace? FaceFor(int character)
    {
        FontFace? first = null;
        foreach (var file in files)
        {
            if (file.GetAwaiter().GetResult() is not { } face) continue;
            if (face.Has(character)) return face;

            first ??= face;
        }
        return first;
    }
}
