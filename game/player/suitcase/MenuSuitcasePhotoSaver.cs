/*
 * Runs two coroutines that take turns over one scan clip. Attaching something starts TakeIn, which
 * plays the clip and waits for its end. Partway, the clip calls OnPhotoAnimatedIn, and Share halts
 * the clip, darkens the view and posts the photo or writes it to the disk. An outcome or the game
 * regaining focus sets shareComplete, which ends the dark before its time limit. Share then
 * uncovers the view and lets the clip run on, and TakeIn finishes with the sound.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Takes in the photo that is laid into it, and posts it to the player's feed. The view is dark meanwhile, and never for long.</summary>
/// <remarks>Players without a feed find their photo on the disk instead.</remarks>
public class MenuSuitcasePhotoSaver : Component
{
    private const float FadeOutSeconds = 1f, FadeInSeconds = 0.5f, MostSecondsInTheDark = 30f;
    private const float SuccessVolume = 0.4f;

    [Authored] private AttachPoint photoAttachPoint;
    [Authored] private ClipPlayer scanAnimation;
    [Authored] private SoundClip scanSuccessSound;

    /// <summary>Says what has become of the photo.</summary>
    [Authored] private Text label;

    private FeedSession session;
    private string invitation;
    private bool shareComplete;

    private ClipState Scan => scanAnimation[scanAnimation.Clip.Name];

    protected override void OnCreated() => (session, invitation) = (new(this), label.Value);

    protected override void OnEnabled()
    {
        photoAttachPoint.OnAttached += PhotoAttached;
        photoAttachPoint.OnDetached += PhotoDetached;
    }

    protected override void OnDisabled()
    {
        photoAttachPoint.OnAttached -= PhotoAttached;
        photoAttachPoint.OnDetached -= PhotoDetached;
    }

    private void PhotoAttached(AttachPoint point, Attachment attachment) => Start(TakeIn());

    private void PhotoDetached(AttachPoint point, Attachment attachment)
    {
        scanAnimation.SetToNormalizedTimeAndSample(0f);
        label.Value = invitation;
    }

    private IEnumerator TakeIn()
    {
        // Off during the scan; the finally turns it on again even if the iterator is disposed
        // midway.
        photoAttachPoint.Enabled = false;
        scanAnimation.PlayForwards();
        try
        {
            yield return Wait.Until(() => !scanAnimation.IsPlaying);

            AudioManager.Instance.Play(scanSuccessSound, Transform, SuccessVolume);
        }
        finally
        {
            photoAttachPoint.Enabled = true;
            scanAnimation.Stop();
            // Holds the end pose while the photo lies there; PhotoDetached rewinds it to 0.
            scanAnimation.SetToNormalizedTimeAndSample(1f);
        }
    }

    /// <summary>Called by the clip, which waits for the post.</summary>
    public void OnPhotoAnimatedIn()
    {
        // Anything but a camera picture is scanned through without a stop.
        if (photoAttachPoint.FirstAttachedItem is { } item && item.WorldItem.GetPropertyItem<CameraPicture>() is { } photo) Start(Share(photo));
    }

    private IEnumerator Share(CameraPicture photo)
    {
        var fader = Rig.ScreenFader;
        // At speed 0 the clip stands still but isn't over, so TakeIn goes on waiting.
        Scan.Speed = 0f;
        var cover = fader.FadeOut(FadeOutSeconds, fadeAudio: true);
        try
        {
            yield return cover;

            // Reset only once the view is dark: a true left from an earlier photo, or from focus
            // regained during the fade, would end the wait at once.
            shareComplete = false;
            float latest = Time.RealNow + MostSecondsInTheDark;
            if (session.IsLoggedIn) session.Post("", [photo], isSent => Complete(isSent ? "Posted!" : "Nobody answers.\nTry again later."));
            else Keep(photo);
            yield return Wait.Until(() => shareComplete || Time.RealNow > latest);
        }
        finally
        {
            if (fader) fader.Uncover(cover, FadeInSeconds, fadeAudio: true);
            Scan.Speed = 1f;
        }
    }

    private void Keep(CameraPicture photo)
    {
        Log.Error("A photo can't be shared: nobody is logged in to a feed", this);
        // Set first, so this text stays unless the write calls back and replaces it. It also ends
        // the dark without waiting for the disk.
        Complete("The disk wouldn't take it.");
        Start(PhotoFiles.Write([photo], PhotoFiles.Folder, (_, _) => label.Value = $"Kept in\nPictures/{PhotoFiles.Folder}"));
    }

    private void Complete(string outcome) => (shareComplete, label.Value) = (true, outcome);

    /// <summary>Who comes back to the game is through with what it had asked for.</summary>
    protected override void OnFocusChanged(bool hasFocus) => shareComplete |= hasFocus;
}
