/*
 * The key press starts a routine that takes CameraPicture.LastTaken, has PhotoOverlay lay a frame
 * over it, and shows the finished file to the player. PhotoFiles.Write does the saving and reports
 * a failed write as false, in which case nothing is shown. The routine also ends quietly when
 * there is no last photo or it has no texture.
 */
using System.Collections;

/// <summary>Control and P print the photo that was taken last: framed, into a file of its own.</summary>
public class PhotoPrinter : Component
{
    /// <summary>What surrounds photos of certain places.</summary>
    public class FrameScenePair
    {
        public Sprite frameTex;
        public string[] scenes = [];
    }

    [Authored] private FrameScenePair[] frameScenePairs = [];
    [Authored] private Sprite fallbackTex;

    /// <summary>Lays a frame over a picture.</summary>
    [Authored] private Material material;

    private Routine photoRoutine;

    public static string PrintPhotoFolderPath => Folders.Persistent;
    public static string PrintPhotoPath => Path.Combine(PrintPhotoFolderPath, "LastPhoto.png");

    protected override void OnFrame()
    {
        var keys = Input.Keys;
        if (keys.Control && keys[Key.P].WentDown) StartOnce(ref photoRoutine, Print());
    }

    private IEnumerator Print()
    {
        if (!CameraPicture.LastTaken || CameraPicture.LastTaken is not { Texture: { } photo } last) yield break;

        yield return Wait.EndOfFrame;

        // A scene that no pair lists gives null, and so does a pair without a sprite: both end
        // with fallbackTex.
        var frame = Array.Find(frameScenePairs, p => p.scenes.Contains(last.SceneTakenFrom))?.frameTex;
        var print = PhotoOverlay.Make(photo, frame != null ? frame : fallbackTex, material);
        // Disposed only when the routine ends, so the picture outlives the writing.
        using var picture = new QuillfenVR.Saving.SaveableTexture(print, default);
        var writing = PhotoFiles.Write(picture.GetFileAsync(), PrintPhotoPath);
        yield return writing.WaitForComplete();

        if (writing.GetAwaiter().GetResult()) Desktop.ShowFile(PrintPhotoPath);
    }
}
