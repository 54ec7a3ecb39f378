namespace Tidewick.Engine;

/// <summary>Which files there are under the content folder, and what the ones that hold many assets hold.</summary>
internal sealed class ContentIndex
{
    private readonly string root;
    private readonly Dictionary<string, Dictionary<string, string>> filesByEnding = [];
    private readonly Dictionary<string, Task<Dictionary<string, Entry>>> booksByEnding = [];

    private readonly Dictionary<(string, string), (string, bool)[]> namedTemplates = [];

    public ContentIndex(string root)
    {
        this.root = root;
        if (!Directory.Exists(root))
        {
            Log.Error($"The game's content is missing: there is no folder '{root}'");
            return;
        }
        var kept = Task.Run(() => KeptBooks.Of(root));
        var books = new Dictionary<string, List<string>>();
        foreach (string file in Directory.EnumerateFiles(root, "*", SearchOption.AllDirectories))
        {
            string ending = Path.GetExtension(file).TrimStart('.'), path = PathOf(file);
            if (ending == "md") continue;
            if (!filesByEnding.TryGetValue(ending, out var files)) filesByEnding[ending] = files = [];
            bool isNew = files.TryAdd(path, file);
            if (!ending.EndsWith('s'))
            {
                if (!isNew) Log.Error($"{Short(file)}: {path} exists already, in {Short(files[path])}");
                continue;
            }
            if (!books.TryGetValue(ending, out var ofKind)) books[ending] = ofKind = [];
            ofKind.Add(file);
        }
        // Each kind on a thread of its own: by the time somebody asks, it is there.
        foreach (var (ending, files) in books)
            booksByEnding[ending[..^1]] = kept.ContinueWith(k => ReadBooks(files, k.GetAwaiter().GetResult()), TaskScheduler.Default);
        Opened = Task.WhenAll(booksByEnding.Values);
        Opened.ContinueWith(_ => kept.GetAwaiter().GetResult().Keep(), TaskScheduler.Default);
    }

    /// <summary>Ends when it is known where everything stands: until then, whoever asks for something waits.</summary>
    public Task Opened { get; } = Task.CompletedTask;

    /// <summary>Paths of all assets of a kind in a folder and below, in order.</summary>
    public IEnumerable<string> PathsIn(string folder, string ending)
    {
        string start = folder.Length == 0 || folder.EndsWith('/') ? folder : folder + "/";
        return Files(ending).Keys.Concat(Books(ending).Keys).Where(p => p.StartsWith(start, StringComparison.Ordinal))
            .Order(StringComparer.Ordinal).ToArray();
    }

    public string? FindRaw(string path, string ending) => Files(ending).GetValueOrDefault(path);

    public ContentFile? Find(string path, string ending)
    {
        if (FindRaw(path, ending) is { } file) return Read(file, static f => Sheet.Parse(File.ReadAllText(f))) is { } sheet ? new ContentFile(path, Short(file), sheet) : null;

        // A new one each time: those who read it leave notes on it.
        return Books(ending).TryGetValue(path, out var entry) ? new ContentFile(path, entry.File, entry.Read) : null;
    }

    /// <summary>The templates that a text names, in their order, each once. Found out once: there are thousands of words to look at.</summary>
    public IReadOnlyList<(string Path, bool IsLater)> TemplatesNamedIn(string path, string ending)
    {
        if (namedTemplates.TryGetValue((path, ending), out var known)) return known;

        var named = new HashSet<(string, bool)>();
        try
        {
            if (Find(path, ending) is { } text) Gather(text, text.Sheet);
        }
        catch (SheetException)
        {
            // Told when it is loaded.
        }
        return namedTemplates[(path, ending)] = [.. named];

        void Gather(ContentFile text, Sheet part)
        {
            foreach (var (word, value) in part.Entries)
            {
                if (word != "later") Gather(text, value);
                else if (Has(value.Text)) named.Add((value.Text, true));
            }
            foreach (var item in part.Items) Gather(text, item);

            // Components name templates in their fields, too.
            if (part.IsQuoted || part.Text is not [>= 'A' and <= 'Z', ..]) return;

            if (Has(text.Beside(part.Text))) named.Add((text.Beside(part.Text), false));
            else if (Has(part.Text)) named.Add((part.Text, false));
        }

        bool Has(string template) => Files("template").ContainsKey(template) || Books("template").ContainsKey(template);
    }

    /// <summary>Has the runtime load the classes of all that a scene is made of, and reads the texts on the way. Builds nothing, so it may
    /// run beside a thread that does, and soon is ahead of it.</summary>
    public void MeetClasses(string scene)
    {
        var seen = new HashSet<string>();
        try
        {
            if (Find(scene, "scene") is not { } text) return;
            foreach (var (_, thing) in text.Sheet.Entries) Meet(text, thing);
        }
        catch (SheetException)
        {
            // Told when it is built.
        }

        void Meet(ContentFile text, Sheet thing)
        {
            if (thing.Text.Length > 0) Open(text, thing);
            foreach (var (word, value) in thing.Entries)
            {
                if (word == "from") Open(text, value);
                else if (word == "inside") foreach (var (_, child) in value.Entries) Meet(text, child);
                else if (char.IsUpper(word[0]) && ClassTable.Find(word, typeof(Component)) is { } type)
                {
                    AuthoredFields.Of(type);
                    Follow(text, value);
                }
            }
        }

        // Fields name templates, too.
        void Follow(ContentFile text, Sheet value)
        {
            if (value.Text is [>= 'A' and <= 'Z', ..]) Open(text, value);
            foreach (var item in value.Items) Follow(text, item);
            foreach (var (_, field) in value.Entries) Follow(text, field);
        }

        void Open(ContentFile text, Sheet name)
        {
            string beside = text.Beside(name.Text);
            if (seen.Add(beside) && (Find(beside, "template") ?? Find(name.Text, "template")) is { } template && seen.Add(template.Path + ".template"))
                Meet(template, template.Sheet);
        }
    }

    /// <summary>What has been read of a text takes several times its room.</summary>
    public void Forget()
    {
        foreach (string ending in booksByEnding.Keys)
            foreach (var entry in Books(ending).Values) entry.Forget();
    }

    private Dictionary<string, string> Files(string ending) => filesByEnding.GetValueOrDefault(ending) ?? [];
    private Dictionary<string, Entry> Books(string ending) => booksByEnding.GetValueOrDefault(ending)?.GetAwaiter().GetResult() ?? [];

    private Dictionary<string, Entry> ReadBooks(List<string> files, KeptBooks kept)
    {
        var books = new Dictionary<string, Entry>();
        foreach (string file in files.Order(StringComparer.Ordinal))
        {
            string path = PathOf(file), folder = path[..(path.LastIndexOf('/') + 1)], shortName = Short(file);
            if (Read(file, kept.Get) is not { } book) continue;

            foreach (var part in book.Parts)
            {
                string name = folder + part.Name;
                if (!books.TryAdd(name, new Entry(shortName, book, part))) Log.Error($"{shortName}:{part.Line}: {name} exists already, in {books[name].File}");
            }
        }
        return books;
    }

    /// <summary>The path by which a file's asset is known. Folders in small letters only keep files together: they aren't part of it.</summary>
    private string PathOf(string file)
    {
        string path = Path.ChangeExtension(Short(file), null);
        for (int start = 0, end; (end = path.IndexOf('/', start)) >= 0;)
        {
            if (path.AsSpan(start, end - start).ContainsAnyExceptInRange('a', 'z')) start = end + 1;
            else path = path.Remove(start, end + 1 - start);
        }
        return path;
    }

    /// <summary>A file's path under the content folder.</summary>
    private string Short(string file) => file[root.Length..].Replace('\\', '/').TrimStart('/');

    private T? Read<T>(string file, Func<string, T> read) where T : class
    {
        try
        {
            return read(file);
        }
        catch (SheetException fault)
        {
            Log.Error($"{Short(file)}:{fault.Line}: {fault.Message}");
            return null;
        }
    }

    private sealed class Entry(string file, Book book, BookPart part)
    {
        private Sheet? text;

        public string File => file;

        /// <summary>What it says: mostly asked for several times in a row, and then never again.</summary>
        public Sheet Read() => text ??= book.Read(part);

        public void Forget() => text = null;
    }
}
