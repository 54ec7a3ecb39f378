using System.Collections.Concurrent;
using System.Runtime.InteropServices;

namespace Tidewick.Engine;

/// <summary>All books of a content folder in one file: a start opens that instead of a thousand, and knows what stands where.</summary>
/// <remarks>A book that has changed since is read itself, and kept in its new form once there is time.</remarks>
internal sealed class KeptBooks
{
    /// <summary>Raise it when the file is written in another way, or the notation puts the parts of a text elsewhere.</summary>
    private const ulong Version = 1;

    /// <summary>Each content folder has one. The oldest go first.</summary>
    private const int MostFiles = 8;

    /// <summary>A file that was written a moment ago may be written again without looking any younger.</summary>
    private static readonly TimeSpan Settled = TimeSpan.FromSeconds(2);

    private readonly string place;
    private readonly Dictionary<string, (Stamp Stamp, Book Book)> known = [];
    private readonly ConcurrentDictionary<string, (Stamp Stamp, Book Book)> present = [];
    private bool hasNews;

    /// <param name="place">The one file, which need not be there yet.</param>
    public KeptBooks(string place)
    {
        this.place = place;
        try
        {
            if (File.Exists(place)) Open(File.ReadAllBytes(place));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Info($"The kept texts can't be read: {fault.Message}");
        }
    }

    /// <summary>What was kept of a content folder.</summary>
    public static KeptBooks Of(string root)
    {
        var sum = new Fingerprint();
        sum.Add(root.AsSpan());
        return new KeptBooks(Path.Combine(Folders.Cache, "texts", sum.ToString()));
    }

    /// <exception cref="SheetException">The text breaks the notation, as far as that can be seen.</exception>
    public Book Get(string file)
    {
        // Before the text: what is written in between is noticed next time.
        var stamp = Stamp.Of(file);
        if (known.TryGetValue(file, out var kept) && kept.Stamp == stamp) return (present[file] = kept).Book;

        hasNews = true;
        var book = Book.Read(file);
        if (DateTime.UtcNow - new DateTime(stamp.Written, DateTimeKind.Utc) > Settled) present[file] = (stamp, book);
        return book;
    }

    /// <summary>Call it when all books have been asked for.</summary>
    public void Keep()
    {
        if (hasNews || present.Count < known.Count) SpareTime.Use(Write);
    }

    private void Open(byte[] bytes)
    {
        if (bytes.Length < sizeof(ulong) || MemoryMarshal.Read<ulong>(bytes) != SumOf(bytes)) return;

        using var reader = new BinaryReader(new MemoryStream(bytes) { Position = sizeof(ulong) });
        int text = reader.ReadInt32();
        for (int left = reader.ReadInt32(); left > 0; left--)
        {
            string file = reader.ReadString();
            var stamp = new Stamp(reader.ReadInt64(), reader.ReadInt64());
            var parts = new BookPart[reader.ReadInt32()];
            for (int i = 0; i < parts.Length; i++) parts[i] = new(reader.ReadString(), reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
            known[file] = (stamp, new Book(bytes.AsMemory(text, (int)stamp.Length), parts));
            text += (int)stamp.Length;
        }
    }

    internal void Write()
    {
        var list = new MemoryStream();
        using var writer = new BinaryWriter(list);
        writer.Write(0ul);
        writer.Write(0);
        writer.Write(present.Count);
        var books = present.ToArray();
        foreach (var (file, (stamp, book)) in books)
        {
            writer.Write(file);
            writer.Write(stamp.Length);
            writer.Write(stamp.Written);
            writer.Write(book.Parts.Length);
            foreach (var part in book.Parts)
            {
                writer.Write(part.Name);
                writer.Write(part.Start);
                writer.Write(part.Length);
                writer.Write(part.Line);
            }
        }
        int start = (int)list.Length;
        foreach (var (_, (_, book)) in books) writer.Write(book.Text.Span);
        byte[] bytes = list.ToArray();
        MemoryMarshal.Write(bytes.AsSpan(sizeof(ulong)), start);
        MemoryMarshal.Write(bytes, SumOf(bytes));
        try
        {
            var folder = Directory.CreateDirectory(Path.GetDirectoryName(place)!);
            // Under another name first, so that nobody ever reads half a file.
            string draft = $"{place}.{Environment.ProcessId}";
            File.WriteAllBytes(draft, bytes);
            File.Move(draft, place, overwrite: true);
            foreach (var old in folder.GetFiles().OrderByDescending(static f => f.LastWriteTimeUtc).Skip(MostFiles)) old.Delete();
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Info($"Texts can't be kept for the next start: {fault.Message}");
        }
    }

    private static ulong SumOf(byte[] bytes)
    {
        var sum = new Fingerprint();
        sum.Add(Version);
        sum.Add(bytes.AsSpan(sizeof(ulong)));
        return sum.Value;
    }

    private readonly record struct Stamp(long Length, long Written)
    {
        public static Stamp Of(string file)
        {
            var info = new FileInfo(file);
            return new(info.Length, info.LastWriteTimeUtc.Ticks);
        }
    }
}
