namespace Tidewick.Bench;

/// <summary>From the command to the first picture with three times the content: what the game holds must not make the way into it longer.</summary>
public sealed class StartUpOfMore : StartUp
{
    private const int Times = 3;

    public override string Name => "the same with three times the content";

    public override void Prepare()
    {
        base.Prepare();
        string folder = Directory.CreateTempSubdirectory("tidewick").FullName;
        AppDomain.CurrentDomain.ProcessExit += (_, _) => Directory.Delete(folder, recursive: true);
        Copy(Path.GetDirectoryName(Game)!, folder);
        string content = Path.Combine(folder, "content");
        Copy(Folders.Content, content);
        // Last by name, so that the game goes on finding its own.
        for (int i = 2; i <= Times; i++) Copy(Folders.Content, Path.Combine(content, $"zz{i}"));
        Game = Path.Combine(folder, Path.GetFileName(Game));
        Rehearse();
        // Among copies of all its things, a saved game takes them for others, and logs faults.
        Directory.Delete(Path.Combine(Holiday, "User"), recursive: true);
    }

    private static void Copy(string from, string to)
    {
        foreach (string file in Directory.GetFiles(from, "*", SearchOption.AllDirectories))
        {
            string copy = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(file, copy);
        }
    }
}
