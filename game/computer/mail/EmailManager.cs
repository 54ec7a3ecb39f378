using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Brings the player's mail: the first emails at once, the others as memories come together. Keeps all that came.</summary>
public class EmailManager : SingletonPropertyItem<EmailManager>
{
    // Set in the template. In the order in which they come, and the memories that it takes for each.
    [Authored] private EmailData[] emailDatas = [];
    [Authored] private int[] emailMemoryRequirements = [];

    private readonly Dictionary<string, EmailData> emailDatasByName = [];
    private List<EmailRecord> emailRecords = [];

    public event Action<EmailRecord> OnEmailSent = delegate { };

    [SaveAndLoad("emailRecordsArr")]
    private EmailRecord[] EmailRecordsArr
    {
        get => [.. emailRecords];
        set
        {
            foreach (var record in value) record.ForceSetEmailData(GetEmailData(record.EmailDataName));
            emailRecords = [.. value.Where(static r => r.EmailData != null)];
        }
    }

    protected override void FlexibleAwake()
    {
        foreach (var email in emailDatas) emailDatasByName[email.Name] = email;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        GoalManager.Instance.OnGoalCompleted += GoalCompleted;
    }

    protected override void OnDisabled()
    {
        GoalManager.Instance?.OnGoalCompleted -= GoalCompleted;
        base.OnDisabled();
    }

    protected override void OnStarted() => Start(SendFirstEmails());

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (SceneObject.ActiveInHierarchy) Start(SendFirstEmails()); // another guest may have come
    }

    private IEnumerator SendFirstEmails()
    {
        yield return null; // a saved game brings its own

        if (emailRecords.Count > 0) yield break;

        while (NextRequirement == 0) SendNextEmailToPlayer();
    }

    /// <summary>One at a time, whatever has been reached.</summary>
    private void GoalCompleted(GoalData goal)
    {
        if (NextRequirement is { } memories && GoalManager.Instance.GetNumberOfCompletedMemoryGoals() >= memories) SendNextEmailToPlayer();
    }

    /// <summary>Null after the last one.</summary>
    private int? NextRequirement =>
        emailRecords.Count < Math.Min(emailDatas.Length, emailMemoryRequirements.Length) ? emailMemoryRequirements[emailRecords.Count] : null;

    /// <summary>Sends the next email at once, also before its time.</summary>
    public void SendNextEmailToPlayer()
    {
        if (emailRecords.Count < emailDatas.Length) SendEmailToPlayer(emailDatas[emailRecords.Count]);
    }

    /// <summary>Any email, and as often as you like.</summary>
    public void SendEmailToPlayer(EmailData email)
    {
        var record = new EmailRecord();
        record.Initialize(email);
        emailRecords.Add(record);
        StateChanged();
        OnEmailSent(record);
    }

    public void SendPlayerReplyToEmail(EmailRecord record, string reply)
    {
        record.SetReplied(reply);
        StateChanged();
    }

    /// <summary>Remembers that the player has it; who asks for this prints it.</summary>
    public void DownloadAttachmentFromEmail(EmailRecord record)
    {
        record.MarkAttachmentDownloaded();
        StateChanged();
    }

    /// <summary>The oldest first; for reading only.</summary>
    public List<EmailRecord> GetAllEmailRecords() => emailRecords;

    /// <summary>Null for one that never comes by itself.</summary>
    public EmailData GetEmailData(string name) => emailDatasByName.GetValueOrDefault(name);
}
