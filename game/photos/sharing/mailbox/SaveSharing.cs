/*
 * Writes the submitted photos to the player's pictures, removes those that were written from the
 * mailbox, and shows the first file once per world.
 */
using System.Collections;

/// <summary>Puts photos into the player's own pictures.</summary>
public class SaveSharing : SocialMediaDestination
{
    private static readonly PerWorld<bool> HasOpenedFolder = new();

    protected override string Subtitle => $"Saving to Pictures/{PhotoFiles.Folder}";

    public override void MediaSubmitted(List<CameraPicture> photos)
    {
        if (photos.Count > 0) Start(Save(photos));
    }

    private IEnumerator Save(List<CameraPicture> photos)
    {
        try
        {
            var files = new List<string>();
            yield return PhotoFiles.Write(photos, PhotoFiles.Folder, (photo, file) =>
            {
                files.Add(file);
                // Only a written photo is destroyed, so one that the disk refused is still in the
                // mailbox when the lid opens.
                Destroy(photo.SceneObject);
            });

            Announce(files.Count < photos.Count ? "The disk wouldn't take them all." : files.Count > 1 ? $"{files.Count} pictures saved to disk!" : "Picture saved to disk!");
            // Leaving here still runs the finally below, which opens the lid.
            if (files.Count == 0 || HasOpenedFolder.Value) yield break;

            HasOpenedFolder.Value = true;
            Desktop.ShowFile(files[0]);
        }
        finally
        {
            if (Mailbox) Mailbox.Open();
        }
    }
}
