using System.Text;

namespace QuillfenVR;

public static class StringUtils
{
    /// <summary>HotDog gives Hot and Dog. Commas in the text split it too.</summary>
    public static string[] SplitByCase(string text) => InsertByCase(text, ',').Split(',');

    /// <summary>HotDog gives Hot Dog; capitals in a row stay together.</summary>
    public static string SplitIntoWordsByCase(string text) => InsertByCase(text, ' ');

    public static string UppercaseFirst(string text) => string.IsNullOrEmpty(text) ? "" : char.ToUpper(text[0]) + text[1..];

    public static string EnsureTrailingSlash(string text) =>
        string.IsNullOrEmpty(text) ? "\\" : text[^1] is '/' or '\\' ? text : text + "\\";

    /// <summary>The names from a root down to one of the objects below it, with slashes between.</summary>
    public static string GetPathOfSceneObjectFromRoot(SceneObject child, SceneObject root) =>
        child == root ? child.Name : $"{GetPathOfSceneObjectFromRoot(child.Transform.Parent.SceneObject, root)}/{child.Name}";

    private static string InsertByCase(string text, char separator)
    {
        var result = new StringBuilder();
        for (int i = 0; i < text.Length; i++)
        {
            if (i > 0 && char.IsUpper(text[i]) && !char.IsUpper(text[i - 1])) result.Append(separator);
            result.Append(text[i]);
        }
        return result.ToString();
    }
}
