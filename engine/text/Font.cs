namespace Tidewick.Engine;

/// <summary>A family of font files. Each letter comes from the first file that has it.</summary>
/// <remarks>In content files a list of font files, without their ending: <c>Japanese: [Fredoka-Medium MPlusRounded-Bold]</c>.</remarks>
public sealed class Font : Asset
{
    /// <summary>From line to line, where a text doesn't say otherwise; and the part of it above the baseline. In parts of the type's size.</summary>
    internal const float LineHeight = 1.2f, Ascent = 0.94f;

    private static Font? standard;

    private readonly List<FontFace> faces = [];

    /// <summary>For texts that name none.</summary>
    public static Font? Standard => standard != null ? standard : standard = Assets.Load<Font>("Standard");

    internal int FaceCount => faces.Count;

    internal static Font Read(ContentFile file)
    {
        var font = new Font();
        foreach (var name in file.Sheet.Items)
        {
            string path = Path.Combine(Folders.Content, "Fonts", name.Text + ".ttf");
            if (!File.Exists(path)) file.Fault(name.Line, "", $"there is no font file '{name}'");
            else if (FontFace.Load(path) is { } face) font.faces.Add(face);
        }
        return font;
    }

    /// <summary>The face for a character; the first one shows its sign for a missing letter.</summary>
    internal FontFace? FaceFor(int character)
    {
        foreach (var face in faces)
            if (face.Has(character)) return face;
        return faces.Count > 0 ? faces[0] : null;
    }
}
