namespace Experimental;

/// <summary>A folder or a file, as the browser lists it.</summary>
public sealed class PhysicalFileBrowserItem(string title, string path, bool isFolder)
{
    private static readonly EnumerationOptions Own = new() { AttributesToSkip = FileAttributes.ReparsePoint }; // links could lead round in circles, or out

    public string Title => title;
    public string Path => path;
    public bool IsFolder => isFolder;
    public bool IsExpanded { get; set; }

    /// <summary>Folders first.</summary>
    public List<PhysicalFileBrowserItem> ContainedItems { get; } = [];

    /// <summary>Reads all that lies below. What may not be read counts as empty.</summary>
    public void LoadDirectory()
    {
        ContainedItems.Clear();
        var folder = new DirectoryInfo(path);
        foreach (var inner in folder.EnumerateDirectories("*", Own).OrderBy(static d => d.Name, StringComparer.OrdinalIgnoreCase))
        {
            var item = new PhysicalFileBrowserItem(inner.Name, inner.FullName, isFolder: true);
            ContainedItems.Add(item);
            item.LoadDirectory();
        }
        foreach (var file in folder.EnumerateFiles("*", Own).OrderBy(static f => f.Name, StringComparer.OrdinalIgnoreCase))
            if (file.Extension != ".meta") ContainedItems.Add(new(file.Name, file.FullName, isFolder: false));
    }
}
