/// <summary>Stands on the screen while a feed needs the keyboard: first for the PIN, then for what to write.</summary>
public class FeedWindow : Component
{
    [Authored] private SceneObject pinEntryContainer, socialMediaWindow;
    [Authored] private Button submitPinButton, openWindowAgainButton, closePinEntryButton, postNowButton, closeSocialSharingButton;
    [Authored] private TextField pinInputField, composeField;
    [Authored] private Label pinErrorDisplayText, submitFeedbackDisplayText, displayNameCanvasField;
    [Authored] private PanelImage[] previewImages = [];

    public event Action<string> OnPINEntered;
    public event Action OnPageWantedAgain;
    public event Action OnPINClosed;

    /// <summary>With what the player wrote, or the hint if that was nothing.</summary>
    public event Action<string> OnPost;
    public event Action OnPostClosed;

    public bool HasText => composeField.Value.Length > 0;

    protected override void OnCreated()
    {
        // The button and the field's own enter event both lead to EnterPIN, so both are trimmed
        // alike.
        submitPinButton.OnClicked += _ => EnterPIN(pinInputField.Value);
        pinInputField.OnEntered += EnterPIN;
        openWindowAgainButton.OnClicked += _ => OnPageWantedAgain?.Invoke();
        closePinEntryButton.OnClicked += _ => OnPINClosed?.Invoke();
        // With an empty field the hint itself is posted, so it has to be a text fit for the feed.
        postNowButton.OnClicked += _ => OnPost?.Invoke(HasText ? composeField.Value : composeField.Hint);
        closeSocialSharingButton.OnClicked += _ => OnPostClosed?.Invoke();
        Hide();
    }

    /// <summary>
    /// Drops spaces around a pasted PIN: " 1234567 " goes out as "1234567". Length and digits
    /// aren't checked here.
    /// </summary>
    private void EnterPIN(string pin) => OnPINEntered?.Invoke(pin.Trim());

    public void Hide()
    {
        pinEntryContainer.SetActive(false);
        socialMediaWindow.SetActive(false);
    }

    public void AskForPIN()
    {
        // Puts away the other panel, so that only one stands on the screen.
        Hide();
        pinInputField.Value = "";
        TellPIN("");
        pinEntryContainer.SetActive(true);
        pinInputField.Focus();
    }

    public void TellPIN(string text) => pinErrorDisplayText.Text = text;

    public void AskWhatToPost(string name, IReadOnlyList<CameraPicture> photos)
    {
        Hide();
        displayNameCanvasField.Text = name;
        // With four previews and two photos, the last two are hidden and let go of their textures.
        // Photos beyond the previews aren't shown, but are still posted.
        for (int i = 0; i < previewImages.Length; i++)
        {
            previewImages[i].SceneObject.SetActive(i < photos.Count);
            previewImages[i].Texture = i < photos.Count ? photos[i].Texture : null;
        }
        // Makes the button usable again, which a successful post leaves off. The text field isn't
        // emptied, so a draft from a closed window is still there.
        TellPost("", canPost: true);
        socialMediaWindow.SetActive(true);
        composeField.Focus();
    }

    public void TellPost(string text, bool canPost)
    {
        submitFeedbackDisplayText.Text = text;
        // Off while a post is being sent, so a second click can't send it twice.
        postNowButton.IsUsable = canPost;
    }

    public void ClearText() => composeField.Value = "";
}
