using QuillfenVR.PNG;

namespace QuillfenVR.Saving;

/// <summary>A picture that is part of the player's progress: a photo, a painting. It is kept as a PNG file beside the save.</summary>
/// <remarks>Main thread only; but the file may be encoded and written elsewhere.</remarks>
public sealed class SaveableTexture : IDisposable
{
    public const string TextureTagsStartMarker = "<Tags", TextureTagsEndMarker = ">";
    public const string ImagesFolder = "Images";

    private readonly Lock gate = new();
    private int version, versionOnItsWay, versionOnDisk;
    private bool isOpaque, isLeftBehind;
    private Texture texture;

    public SaveableTexture() { }
    public SaveableTexture(TextureTags tags) => Tags = tags;
    public SaveableTexture(Texture texture, TextureTags tags) : this(tags) => SetTexture(texture);

    /// <summary>A picture of its own that looks like another.</summary>
    public static SaveableTexture CopyOf(Texture picture, string namePrefix)
    {
        var copy = new RenderTarget(picture.Width, picture.Height, depthBits: 0) { Name = namePrefix + "Contents" };
        var steps = new CommandList("Copy a picture");
        steps.Copy(picture, copy);
        steps.Run();
        return new SaveableTexture(copy, default) { NamePrefix = namePrefix };
    }

    /// <summary>Begins the file's name.</summary>
    public string NamePrefix { get; set; } = "";

    /// <summary>Below the save's folder; empty until the picture is first saved or loaded.</summary>
    public string SavePath { get; private set; } = "";
    public string FullSavePath { get; private set; } = "";
    public int Width { get; private set; }
    public int Height { get; private set; }
    public TextureTags Tags { get; set; }

    /// <summary>The pixels stayed on the disk when the game was loaded, and nobody has asked for them: saves just name the file again.</summary>
    public bool DataRewriteOnly { get; private set; }

    /// <summary>It is being written, or was to be, on another thread.</summary>
    public bool IsOnItsWay => Volatile.Read(ref versionOnItsWay) > Volatile.Read(ref versionOnDisk);

    /// <summary>The pixels are here, not only on the disk.</summary>
    public bool HasPixels => texture != null;

    /// <summary>Owned by this object: it is destroyed when another takes its place. What stayed on the disk comes now.</summary>
    public Texture Texture
    {
        get
        {
            if (isLeftBehind) ReadPixels();
            return texture;
        }
    }

    public void SetTexture(Texture texture)
    {
        CleanupTexture();
        this.texture = texture;
        isOpaque = true; // what cameras and brushes leave in alpha means nothing
        DataRewriteOnly = false;
        SetDirty();
        if (texture != null) (Width, Height) = (texture.Width, texture.Height);
    }

    /// <summary>The pixels have changed.</summary>
    public void SetDirty() => version++;
    public void DiskImageDeleted() => SetDirty();

    public void CleanupTexture()
    {
        if (texture != null) EngineObject.DestroyNow(texture);
        (texture, isLeftBehind) = (null, false);
    }

    /// <summary>Several hold it, so that none of them may free it.</summary>
    public bool IsShared { get; set; }

    public void ForceCleanupTexture()
    {
        if (!IsShared) CleanupTexture();
    }

    public void Dispose() => CleanupTexture();

    /// <summary>Writes the file if the pixels have changed since.</summary>
    /// <returns>Whether there is a picture, and no fault so far.</returns>
    public bool Save(string saveRootPath, bool allowAsync)
    {
        if (Texture == null) return false;

        allowAsync &= Texture is not RenderTarget || WorldDrawing.Current is not null; // where nothing draws there is nothing to fetch
        if (SavePath.Length == 0) SavePath = $"{ImagesFolder}/{string.Concat(NamePrefix.Split(Path.GetInvalidFileNameChars()))}_{Path.GetRandomFileName()}.png";
        string fullPath = BuildFullSavePath(saveRootPath, SavePath);
        // Another save wants a file of its own, and a deleted one took its files along.
        if (FullSavePath != fullPath || !(IsOnItsWay || File.Exists(fullPath))) SetDirty();
        FullSavePath = fullPath;

        // What is only on its way could be lost when the program ends.
        if (version == (allowAsync ? versionOnItsWay : versionOnDisk)) return true;

        try
        {
            if (allowAsync) SaveAsync(FullSavePath, null);
            else Write(FullSavePath, GetBytes(), version);
            return true;
        }
        catch (Exception fault)
        {
            Log.Error($"Failed to write saveable texture! Exception: {fault}");
            versionOnItsWay = -1;
            return false;
        }
    }

    /// <summary>Another save has a file of its own of what stayed on the disk.</summary>
    internal void CopyFileTo(string saveRootPath)
    {
        string copy = BuildFullSavePath(saveRootPath, SavePath);
        if (copy == FullSavePath) return;

        try
        {
            SafeFile.Write(copy, File.ReadAllBytes(FullSavePath));
            FullSavePath = copy;
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Failed to copy saveable texture! Exception: {fault}");
        }
    }

    /// <summary>Fetches the pixels without waiting for them, and writes the file on another thread. There the handler is called, whatever came of it.</summary>
    public void SaveAsync(string savePath, Action completeCallback)
    {
        int saved = versionOnItsWay = version;
        bool opaque = isOpaque;
        GetBytesAsync(picture =>
        {
            if (picture.hasError)
            {
                Log.Error("Unable to save SaveableTexture. Async GPU readback failed!");
                versionOnItsWay = -1;
                return;
            }
            byte[] pixels = picture.GetData();
            ThreadPool.QueueUserWorkItem(_ =>
            {
                try
                {
                    Write(savePath, Encode(picture.width, picture.height, pixels, opaque), saved);
                }
                catch (Exception fault)
                {
                    Log.Error($"Failed to save SaveableTexture! Exception: {fault}");
                    versionOnItsWay = -1;
                }
                completeCallback?.Invoke();
            });
        });
    }

    /// <summary>The content of a PNG file; null without a picture. Waits for the graphics card.</summary>
    public byte[] GetBytes()
    {
        if (Texture == null) return null;

        if (Texture is RenderTarget target) target.Read();
        return Encode(Texture.Width, Texture.Height, Texture.Bytes.ToArray(), isOpaque);
    }

    /// <summary>The picture as a file's content, without waiting for the card, and packed on another thread. Null if there is no picture.</summary>
    public Task<byte[]> GetFileAsync()
    {
        if (Texture == null || (Texture is RenderTarget && WorldDrawing.Current is null)) return Task.FromResult(GetBytes());

        var file = new TaskCompletionSource<byte[]>();
        bool opaque = isOpaque;
        GetBytesAsync(picture =>
        {
            if (picture.hasError)
            {
                file.SetResult(null);
                return;
            }
            byte[] pixels = picture.GetData();
            Task.Run(() => file.SetResult(Encode(picture.width, picture.height, pixels, opaque)));
        });
        return file.Task;
    }

    public void GetBytesAsync(Action<IAsyncGPUReadbackRequest> retrievalCallback) => AsyncGPUReadback.Request(Texture, retrievalCallback);

    /// <summary>Reads the file, or only takes note of it.</summary>
    /// <returns>Whether the pixels are here.</returns>
    public bool Load(string saveRootPath, int width, int height, string path, bool dataOnly)
    {
        // A save names its own pictures, never a file elsewhere.
        if (path.Length > 0) path = $"{ImagesFolder}/{path[(path.LastIndexOfAny(['/', '\\']) + 1)..]}";
        string fullPath = BuildFullSavePath(saveRootPath, path);
        if (!File.Exists(fullPath))
        {
            Log.Error($"SaveableTexture Load Failed! saveRootPath: {saveRootPath}; path: {path}; fullSavePath: {fullPath}");
            return false;
        }
        CleanupTexture();
        (Width, Height, SavePath, FullSavePath, DataRewriteOnly, isLeftBehind) = (width, height, path, fullPath, dataOnly, dataOnly);
        return !dataOnly && ReadPixels();
    }

    private bool ReadPixels()
    {
        isLeftBehind = false;
        try
        {
            texture = Texture.FromPng(File.ReadAllBytes(FullSavePath));
        }
        catch (Exception fault)
        {
            Log.Error($"Failed to load saveable texture! Exception: {fault}");
        }
        DataRewriteOnly = texture == null; // perhaps the next start can read it
        if (DataRewriteOnly) return false;

        texture.Name = SavePath + "_STLoaded";
        texture.Wrap = TextureWrap.Clamp; // as what it was drawn on: its edges would show the opposite ones
        isOpaque = false;
        return true;
    }

    /// <summary>Where a picture of a save is, in a folder that is there from now on.</summary>
    public static string BuildFullSavePath(string saveRootPath, string savePath)
    {
        try
        {
            Directory.CreateDirectory(Path.Combine(saveRootPath, ImagesFolder));
        }
        catch (Exception fault) when (fault is IOException or UnauthorizedAccessException)
        {
            Log.Error($"Failed to create the images save directory! Exception: {fault}");
        }
        return Path.Combine(saveRootPath, savePath);
    }

    public void Resize(int width, int height)
    {
        if (Texture == null || (width, height) == (Texture.Width, Texture.Height)) return;

        var scaled = new RenderTarget(width, height, depthBits: 0) { Name = Texture.Name + "_Resized" };
        var steps = new CommandList("Resize");
        steps.Copy(Texture, scaled);
        steps.Run();
        bool wasOpaque = isOpaque;
        SetTexture(scaled);
        isOpaque = wasOpaque;
    }

    private static byte[] Encode(int width, int height, byte[] pixels, bool isOpaque)
    {
        for (int alpha = 3; isOpaque && alpha < pixels.Length; alpha += 4) pixels[alpha] = 255;
        return PNGEncoder.Encode(width, height, pixels, flipVertically: true);
    }

    private void Write(string path, byte[] png, int saved)
    {
        lock (gate)
        {
            if (saved < versionOnDisk) return; // a later one was faster

            SafeFile.Write(path, png);
            versionOnDisk = saved;
        }
    }
}
