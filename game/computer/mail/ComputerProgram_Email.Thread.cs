/*
 * Shows one email and takes the player's reply to it. ShowThread fills the screen from a record;
 * then ShowReply shows an answer already sent, or Compose starts a new one from the email's branch
 * script. When the text entry reports the end of editing, the send button appears, and SendReply
 * hands the text to EmailManager, shows it for a moment and returns to the inbox. The later steps
 * read shownEmailRecord, so ShowThread has to set it first.
 */
using System.Collections;
using System.Globalization;
using QuillfenVR.UI;

/// <summary>One email, what came with it, and the player's reply.</summary>
public partial class ComputerProgram_Email
{
    private const float TimeToSeeItGo = 1f;

    // Set in the template.
    [Authored] private string dateFormat = "MMM d, yyyy  HH:mm";
    [Authored] private UIContainer threadScreen;
    [Authored] private UIButton backButton;
    [Authored] private Text threadSubjectText, threadOrigSenderNameText, threadOrigSendTimeText, threadOrigBodyText;
    [Authored] private SpriteRenderer threadOrigSenderAvatarRenderer;
    [Authored] private UIContainer attachmentRoot;
    [Authored] private UIButton downloadAttachmentButton;
    [Authored] private UIButton replyButton;
    [Authored] private UIContainer composeBox;
    [Authored] private Widget_BranchingTextEntry responseTextEntry;
    [Authored] private UIContainer threadReponseMessageBox;
    [Authored] private Text threadResponseSendTimeText, threadResponseBodyText;
    [Authored] private UIButton sendButton;
    [Authored] private SoundClip sendClip;

    /// <summary>
    /// Each script is parsed once and its root reused until OnOpened clears this, as
    /// ResponseBranchScript depends on the player's language.
    /// </summary>
    private readonly Dictionary<EmailData, BranchingTextNode> emailResponseRootNodesByEmailData = [];
    private FittedPicture avatar;
    private EmailRecord shownEmailRecord;
    private Routine sending;

    private void ShowThread(EmailRecord record)
    {
        Pages.Show(threadScreen, inboxScreen);
        shownEmailRecord = record;
        var email = record.EmailData;
        threadSubjectText.Value = email.Subject;
        threadOrigSenderNameText.Value = $"<{email.SenderName}>";
        threadOrigSendTimeText.Value = Write(record.SendTime);
        threadOrigBodyText.Value = email.Body;
        avatar ??= new(threadOrigSenderAvatarRenderer);
        avatar.Show(email.SenderIcon);
        // Offered while there is an attachment that hasn't been downloaded yet; PrintAttachment
        // hides it afterwards.
        attachmentRoot.SceneObject.SetActive(email.Attachment != null && !record.WasAttachmentDownloaded);
        if (record.HasReply) ShowReply(record);
        else Compose(email);
        OS.SetContextDirty();
    }

    /// <summary>
    /// The invariant culture keeps month names in English, whatever the machine's settings.
    /// </summary>
    private string Write(DateTime time) => time.ToString(dateFormat, CultureInfo.InvariantCulture);

    private void ShowReply(EmailRecord record)
    {
        Pages.Show(threadReponseMessageBox, composeBox, replyButton, sendButton);
        threadResponseBodyText.Value = record.Reply;
        threadResponseSendTimeText.Value = Write(record.ReplyTime);
    }

    private void Compose(EmailData email)
    {
        Pages.Show(composeBox, threadReponseMessageBox, replyButton, sendButton);
        if (!emailResponseRootNodesByEmailData.TryGetValue(email, out var root))
            emailResponseRootNodesByEmailData[email] = root = BranchScript.Parse(email.ResponseBranchScript);
        responseTextEntry.StartEditing(root, clear: true);
    }

    private void ReplyEnded(Widget_BranchingTextEntry entry) => sendButton.SceneObject.SetActive(true);

    private IEnumerator SendReply()
    {
        sendButton.SceneObject.SetActive(false); // once is enough
        OS.PlaySound(sendClip);
        EmailManager.Instance.SendPlayerReplyToEmail(shownEmailRecord, responseTextEntry.IntegratedTextField.Value);
        // ShowReply reads the reply and its time from the record, so the reply has to be sent
        // first.
        ShowReply(shownEmailRecord);
        OS.SetContextDirty();
        yield return Wait.Seconds(TimeToSeeItGo);
        ShowInbox();
    }

    private void GoBack()
    {
        responseTextEntry.StopEditing(clear: true);
        Stop(sending); // or it would close the next email that is opened
        ShowInbox();
    }

    private void PrintAttachment()
    {
        // Without a printer, or when printing gives nothing, it returns before the manager hears
        // of a download, so the attachment stays on offer.
        if (OS.GetDevice<ComputerItemPrinterDevice>() is not { } printer || printer.PrintFromPrefab(shownEmailRecord.EmailData.Attachment) == null) return;

        EmailManager.Instance.DownloadAttachmentFromEmail(shownEmailRecord);
        attachmentRoot.SceneObject.SetActive(false);
    }
}
