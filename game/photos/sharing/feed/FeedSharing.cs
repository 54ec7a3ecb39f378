/*
 * Lets a mailbox post its photos to the feed, with a screen window for the PIN and the text. While
 * nobody is logged in the lid is locked, and grabbing it asks for the PIN page; the right PIN
 * unlocks it. Submitted photos are held in picturesToUpload while the window is open, and an empty
 * list means that no post is under way. Without an account the submission goes to the SaveSharing
 * instead, and neither lid nor window is touched. Deactivated undoes whatever state the login or
 * the post has reached.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Posts photos to the player's feed. The lid stays shut until somebody is logged in.</summary>
/// <remarks>Players without a feed find their photos on the disk instead.</remarks>
public class FeedSharing : SocialMediaDestination
{
    private const float SecondsToRead = 5f;

    [Authored] private FeedWindow window;
    [Authored] private SaveSharing without;

    /// <summary>Nobody is logged in when the place opens.</summary>
    [Authored] private bool reset;

    private FeedSession session;
    private List<CameraPicture> picturesToUpload = [];
    /// <summary>
    /// Set from the grab of the lid until the page fails to open or the PIN window closes, so that
    /// further grabs don't ask for more pages.
    /// </summary>
    private bool suppressAuthPage;
    private Routine closing;

    protected override string Subtitle =>
        !session.HasAccount ? "No feed is set up.\nI'll save them for you." : session.IsLoggedIn ? session.ScreenName : "Grab Handle to Login";

    protected override void OnCreated()
    {
        session = new FeedSession(this);
        if (reset) FeedSession.Forget();
    }

    public override void Activated()
    {
        base.Activated();
        // Leaves the lid free, so that photos can still be put in for saving.
        if (!session.HasAccount) return;

        window.OnPINEntered += EnterPIN;
        window.OnPageWantedAgain += RequestPage;
        window.OnPINClosed += ClosePIN;
        window.OnPost += Post;
        window.OnPostClosed += ClosePost;
        Mailbox.LidHinge.Grabbable.OnGrabbed += GrabLid;
        if (!session.IsLoggedIn) Restrict(true);
    }

    public override void Deactivated()
    {
        base.Deactivated();
        // It took the submissions if there is no account, and may still have a subtitle waiting to
        // be reset.
        without.Deactivated();
        window.OnPINEntered -= EnterPIN;
        window.OnPageWantedAgain -= RequestPage;
        window.OnPINClosed -= ClosePIN;
        window.OnPost -= Post;
        window.OnPostClosed -= ClosePost;
        Mailbox.LidHinge.Grabbable.OnGrabbed -= GrabLid;
        window.Hide();
        Stop(closing);
        suppressAuthPage = false;
        // Tested before the list is emptied below, because waiting photos mean that the lid was
        // shut for a post and ClosePost will no longer open it.
        if (Mailbox.LidHinge.IsRestricted || picturesToUpload.Count > 0) Restrict(false); // it was shut over them
        picturesToUpload = [];
    }

    private void Restrict(bool isShut)
    {
        // 0 is shut and 1 is open, as in the mailbox's own tweens.
        Mailbox.LidHinge.SetNormalizedAxisValue(isShut ? 0f : 1f);
        Mailbox.LidHinge.SetIsRestricted(isShut);
    }

    // ---- logging in ----
    private void GrabLid(GrabbableItem lid, InteractionHandController hand)
    {
        if (session.IsLoggedIn || suppressAuthPage) return;

        suppressAuthPage = true;
        // The lid is locked, so the hand is made to let go and the grab counts only as a wish to
        // log in.
        hand.TryRelease(applyReleaseForces: false, forced: true);
        RequestPage();
    }

    private void RequestPage()
    {
        Say("One moment...");
        session.AskForPIN(isOpen =>
        {
            Say(isOpen ? "The PIN is in your browser" : "Nobody answers. Try again later.");
            if (isOpen) window.AskForPIN();
            else suppressAuthPage = false;
        });
    }

    private void ClosePIN()
    {
        // Serves giving up and success alike: after a login, Subtitle gives the screen name
        // instead of the request to grab the handle.
        window.Hide();
        suppressAuthPage = false;
        Say(Subtitle);
    }

    private void EnterPIN(string pin) => session.EnterPIN(pin, isRight =>
    {
        if (!isRight)
        {
            window.TellPIN("Authorization failed! Check your 7 digit pin number");
            return;
        }
        ClosePIN();
        Restrict(false);
    });

    // ---- posting ----
    public override void MediaSubmitted(List<CameraPicture> photos)
    {
        if (!session.HasAccount)
        {
            without.MediaSubmitted(photos);
            return;
        }
        if (!session.IsLoggedIn || session.IsBusy) return;

        // Kept for Post, which runs only once the player has written something; an empty
        // submission leaves the list empty and opens no window.
        picturesToUpload = photos;
        if (photos.Count == 0) Announce("You must insert a picture to post!");
        else window.AskWhatToPost(session.ScreenName, photos);
    }

    private void Post(string text)
    {
        if (session.IsBusy) return;

        // Remembered now, as the field may change before the answer comes. The text can't tell,
        // since the window sends its hint when nothing was written.
        bool hasText = window.HasText;
        window.TellPost("Sending...", canPost: false);
        session.Post(text, picturesToUpload, isSent =>
        {
            window.TellPost(
                !isSent
                    ? "<color=red>Something went wrong, try again later.</color>"
                    : hasText ? "Post and images successfully uploaded!"
                    : "Images successfully uploaded!",
                canPost: !isSent);
            // The window stays with its button usable, so the same photos and text can be sent
            // again.
            if (!isSent) return;

            window.ClearText();
            if (picturesToUpload.Count > 0) closing = Start(CloseSoon()); // else the player has closed it meanwhile
        });
    }

    private IEnumerator CloseSoon()
    {
        yield return Wait.Seconds(SecondsToRead);
        ClosePost();
    }

    // The photos stay where they are: they were only copied.
    private void ClosePost()
    {
        Stop(closing); // or it would close the next one
        if (picturesToUpload.Count == 0) return; // the dial was turned away meanwhile

        picturesToUpload = [];
        window.Hide();
        Say(Subtitle);
        // Undoes the shutting that the mailbox did when the flag went up.
        Mailbox.Open();
    }
}
