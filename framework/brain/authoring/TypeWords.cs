namespace QuillfenVR.Brain;

/// <summary>Types as authors write them: a class by its name, and words for the simple ones.</summary>
internal static class TypeWords
{
    private static readonly Dictionary<string, Type> Simple = new()
    {
        ["bool"] = typeof(bool), ["int"] = typeof(int), ["float"] = typeof(float), ["text"] = typeof(string),
    };

    public static string Of(Type type) => Simple.FirstOrDefault(s => s.Value == type).Key ?? type.Name;

    public static Type Find(Sheet word) => Simple.GetValueOrDefault(word.Text) ?? ClassTable.Find(word.Text)
        ?? throw new SheetException(word.Line, $"there is no class '{word}'; other types are {string.Join(", ", Simple.Keys)}");
}
