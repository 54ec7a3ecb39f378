using QuillfenVR.Saving;

/// <summary>An email that the player got, and what has become of it.</summary>
[SaveAndLoadSupportedClass]
public class EmailRecord
{
    [SaveAndLoad] private string emailDataName = "";
    [SaveAndLoad] private DateTime sendTime, replyTime;
    [SaveAndLoad] private string reply = "0";
    [SaveAndLoad] private bool wasAttachmentDownloaded;

    public EmailData EmailData { get; private set; }
    public string EmailDataName => emailDataName;

    // By the player's clock.
    public DateTime SendTime => sendTime;
    public DateTime ReplyTime => replyTime;
    public string Reply => reply;
    public bool HasReply => replyTime != DateTime.MinValue;
    public bool WasAttachmentDownloaded => wasAttachmentDownloaded;

    public void Initialize(EmailData data) => (EmailData, emailDataName, sendTime) = (data, data.Name, DateTime.UtcNow.ToLocalTime());

    /// <summary>A loaded record only knows the name.</summary>
    public void ForceSetEmailData(EmailData data) => EmailData = data;

    public void SetReplied(string text) => (reply, replyTime) = (text, DateTime.UtcNow.ToLocalTime());
    public void MarkAttachmentDownloaded() => wasAttachmentDownloaded = true;
}
