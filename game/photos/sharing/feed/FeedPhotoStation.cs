/*
 * Runs a station where a photo put on the attach point is posted to the feed, or written to disk
 * if the player has no account. FeedSession does the talking to the server, while this class
 * switches the displays and leaves PIN entry to its subclasses through ShowPIN and TellWrongPIN.
 * Login goes from RequestPage to EnterPIN and ends in ShowStart, which redraws everything from the
 * session's state. Subclasses that override OnEnabled or OnDisabled must call the base, which
 * wires the buttons.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Posts the photo that is put into it. Players without a feed find it on the disk instead.</summary>
public abstract class FeedPhotoStation : Component
{
    private const string InsertPicture = "Insert Picture";
    private const float Reach = 0.25f;

    [Authored] private PushableButton loginButton, postNowButton;
    [Authored] private AttachPoint pictureAttachPoint;

    /// <summary>Who is logged in, and what will be posted or has been.</summary>
    [Authored] private Text displayNameField, hashtagAndStatusContainer;
    [Authored] private SceneObject loginContainer, loginText, pleaseWaitText, photoAndHashtagContainer;

    /// <summary>Posted with each photo.</summary>
    [Authored] private string defaultStatus = "Greetings from #Tidewick!";

    /// <summary>Nobody is logged in when the place opens.</summary>
    [Authored] private bool reset;

    private bool isPosted;

    protected FeedSession Session { get; private set; }

    /// <summary>
    /// Looks at the first attachment only; null if the place is empty or holds something that is no
    /// picture.
    /// </summary>
    private CameraPicture Photo =>
        pictureAttachPoint.HasChildren ? pictureAttachPoint.Attachments[0].ChildItem.WorldItem.GetPropertyItem<CameraPicture>() : null;

    protected override void OnCreated()
    {
        // Must exist before OnEnabled, whose ShowStart reads it.
        Session = new FeedSession(this);
        // The login is shared, so this logs out the other stations of the same world too.
        if (reset) FeedSession.Forget();
    }

    protected override void OnEnabled()
    {
        loginButton.OnButtonPushed += RequestPage;
        postNowButton.OnButtonPushed += Post;
        pictureAttachPoint.OnChildAttached += ShowPhotoState;
        pictureAttachPoint.OnChildDetached += ShowPhotoState;
        // A request cut off when the station was last disabled never answers, so its wait text has
        // to be cleared here.
        ShowStart();
    }

    protected override void OnDisabled()
    {
        loginButton.OnButtonPushed -= RequestPage;
        postNowButton.OnButtonPushed -= Post;
        pictureAttachPoint.OnChildAttached -= ShowPhotoState;
        pictureAttachPoint.OnChildDetached -= ShowPhotoState;
        ShowPIN(false);
    }

    /// <summary>Lets the player enter the PIN, or no longer.</summary>
    protected abstract void ShowPIN(bool isOn);

    /// <summary>The PIN was wrong.</summary>
    protected abstract void TellWrongPIN();

    private void ShowStart()
    {
        // Without an account there is nothing to log in to, so the photo side shows at once and
        // serves for saving to disk.
        bool needsLogin = Session.HasAccount && !Session.IsLoggedIn;
        ShowPIN(false);
        loginContainer.SetActive(needsLogin);
        loginText.SetActive(true);
        pleaseWaitText.SetActive(false);
        photoAndHashtagContainer.SetActive(!needsLogin);
        displayNameField.Value = Session.HasAccount ? Session.ScreenName : "No feed is set up:\nI keep photos on the disk";
        // ShowPhotoState reads neither argument; they are there to fit the attach events.
        ShowPhotoState(pictureAttachPoint, null);
    }

    private void ShowPhotoState(AttachPoint point, Attachment attachment)
    {
        // Both putting in and taking out come through here, so a photo that is put back can be
        // posted again.
        isPosted = false;
        hashtagAndStatusContainer.Value = Photo == null ? InsertPicture : Session.HasAccount ? defaultStatus : "Shall I keep it?";
    }

    /// <summary>A case that is carried, dropped or sat upon does nothing by itself.</summary>
    private bool IsPressedByHand(PushableButton button) => !(TryGet(out PickupableItem item) && item.IsCurrInHand)
        && Rig.Hands.Any(h => Vector3.Distance(h.InteractionHandController.GetGrabPointPos(), button.Transform.Position) < Reach);

    // ---- logging in ----
    private void RequestPage(PushableButton button)
    {
        if (IsPressedByHand(button)) RequestPage();
    }

    protected void RequestPage()
    {
        // AskForPIN returns without calling back in these cases, which would leave the wait text
        // standing for good.
        if (!Session.HasAccount || Session.IsBusy) return;

        if (Session.IsLoggedIn) // at another station, meanwhile
        {
            ShowStart();
            return;
        }
        loginText.SetActive(false);
        pleaseWaitText.SetActive(true);
        Session.AskForPIN(isOpen =>
        {
            loginText.SetActive(true);
            pleaseWaitText.SetActive(false);
            // If the page didn't open, the login button stays, so that the player can try again.
            loginContainer.SetActive(!isOpen);
            ShowPIN(isOpen);
        });
    }

    protected void EnterPIN(string pin) => Session.EnterPIN(pin, isRight =>
    {
        if (isRight) ShowStart();
        else TellWrongPIN();
    });

    protected void GiveUpLogin() => ShowStart();

    // ---- posting ----
    private void Post(PushableButton button)
    {
        if (Photo is not { } photo || isPosted || Session.IsBusy || !IsPressedByHand(button)) return;

        isPosted = true; // once, until it is put in anew
        if (!Session.HasAccount)
        {
            Start(Keep(photo));
            return;
        }
        // Read before "Posting..." replaces it, as the display itself holds the text to post.
        string text = hashtagAndStatusContainer.Value;
        hashtagAndStatusContainer.Value = "Posting...";
        Session.Post(text, [photo], isSent => hashtagAndStatusContainer.Value = isSent ? "Successfully posted!" : "Something went wrong, try again later.");
    }

    private IEnumerator Keep(CameraPicture photo)
    {
        // Stands until a photo is reported as written, which replaces it; if none is, it is
        // already the right message.
        hashtagAndStatusContainer.Value = "The disk wouldn't take it.";
        yield return PhotoFiles.Write([photo], PhotoFiles.Folder, (_, _) => hashtagAndStatusContainer.Value = $"Kept in Pictures/{PhotoFiles.Folder}");
    }
}
