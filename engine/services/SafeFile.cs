namespace Tidewick.Engine;

/// <summary>Writes files so that neither a crash nor a full disk leaves half of one.</summary>
public static class SafeFile
{
    /// <summary>The old content stays until the new one is whole.</summary>
    public static void Write(string path, ReadOnlySpan<byte> content)
    {
        string draft = path + ".new";
        WriteThrough(draft, content);
        File.Move(draft, path, overwrite: true);
    }

    /// <summary>Returns when the file is on the disk, not only on its way there. Of one that doesn't fit, nothing stays.</summary>
    public static void WriteThrough(string path, ReadOnlySpan<byte> content)
    {
        try
        {
            using var stream = new FileStream(path, FileMode.Create, FileAccess.Write, FileShare.None, bufferSize: 0);
            stream.Write(content);
            stream.Flush(flushToDisk: true);
        }
        catch (IOException)
        {
            File.Delete(path);
            throw;
        }
    }
}
