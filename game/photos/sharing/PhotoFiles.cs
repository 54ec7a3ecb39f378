using System.Collections;
using System.Globalization;

/// <summary>Writes photos into the player's own pictures, where other programs find them.</summary>
public static class PhotoFiles
{
    public const string Folder = "Tidewick";

    /// <param name="photos">They stay, whatever comes of it.</param>
    /// <param name="folder">Below the player's pictures.</param>
    /// <param name="written">Called for each photo once its file is there.</param>
    public static IEnumerator Write(IReadOnlyList<CameraPicture> photos, string folder, Action<CameraPicture, string> written)
    {
        string stamp = (DateTime.UtcNow - DateTime.UnixEpoch).TotalSeconds.ToString("G15", CultureInfo.InvariantCulture);
        for (int i = 0; i < photos.Count; i++)
        {
            if (!photos[i] || photos[i].PictureTexture is not { } picture) continue;

            string file = Path.Combine(Folders.Pictures, folder, $"{stamp}_{i}.png");
            var writing = Write(picture.GetFileAsync(), file);
            yield return writing.WaitForComplete();

            if (writing.GetAwaiter().GetResult() && photos[i]) written(photos[i], file);
        }
    }

    /// <returns>Whether it is there now.</returns>
    public static async Task<bool> Write(Task<byte[]> picture, string file)
    {
        if (await picture.ConfigureAwait(false) is not { } content) return false;

        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(file));
            SafeFile.Write(file, content);
            return true;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"A photo can't be written to {file}: {fault.Message}");
            return false;
        }
    }
}
