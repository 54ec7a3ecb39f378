/*
 * Writes the submitted photos to a folder, sends each written file to the printer, and opens the
 * mailbox again at the end.
 */
using System.Collections;

/// <summary>Has the player's printer print photos.</summary>
public class PrintSharing : SocialMediaDestination
{
    private const string Folder = $"{PhotoFiles.Folder}/Printed Pictures";

    protected override string Subtitle => "On paper, for the fridge";

    public override void MediaSubmitted(List<CameraPicture> photos)
    {
        if (photos.Count > 0) Start(Print(photos));
    }

    private IEnumerator Print(List<CameraPicture> photos)
    {
        try
        {
            int opened = 0;
            yield return PhotoFiles.Write(photos, Folder, (photo, file) =>
            {
                // A photo that can't be printed stays in the mailbox; only those handed over are
                // destroyed.
                if (!Desktop.Print(file)) return;

                opened++;
                Destroy(photo.SceneObject);
            });

            Announce(opened == 0 ? "There is no printer here." : opened > 1 ? "Print menus opened!" : "Print menu opened!");
        }
        finally
        {
            // In the finally, so that the lid opens even if writing fails.
            if (Mailbox) Mailbox.Open();
        }
    }
}
