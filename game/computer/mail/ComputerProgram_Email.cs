/*
 * Runs the email program's inbox and ties it to the thread screen. OnCreated builds a fixed set of
 * rows, OnEnabled connects clicks and events, and OnDisabled undoes that. ShowInbox clears
 * shownEmailRecord and refills the rows from EmailManager; clicking a row opens its record in
 * ShowThread. Page gives the open email and its choices as strings, and setting it opens that
 * email again and repeats the choices.
 */
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>Shows the emails that wait for a reply, the newest first.</summary>
public partial class ComputerProgram_Email : ComputerProgram
{
    // Set in the template. Distances are in the screen's units.
    [Authored] private UIContainer inboxScreen;
    [Authored] private int numVisibleEntries = 10;
    [Authored] private float emailEntrySpacing = 0.1f;
    [Authored] private UIContainer emailEntriesContainer;
    [Authored] private UIElement emptyInboxMessage;
    [Authored] private SceneObject emailEntryPrefab;
    [Authored] private SoundClip notificationClip;

    private readonly ClickHandlers clicks = new();
    private Widget_EmailEntry[] emailEntries;

    protected override void OnCreated()
    {
        emailEntries = new Widget_EmailEntry[numVisibleEntries];
        for (int i = 0; i < emailEntries.Length; i++)
        {
            var entry = emailEntries[i] = SpawnUtils.SpawnFromTemplate<Widget_EmailEntry>(emailEntryPrefab);
            emailEntriesContainer.AddChildElement(entry.Container);
            // Rows go downwards: with a spacing of 0.1, row 3 sits at y = -0.3.
            entry.Transform.SetLocalPose(new Vector3(0f, -i * emailEntrySpacing, 0f), Quaternion.Identity);
        }
        responseTextEntry.Initialize(this, addMainContainer: false);
    }

    protected override void OnEnabled()
    {
        EmailManager.Instance.OnEmailSent += EmailArrived;
        // The record is read at the click, so rows can be refilled without connecting them again.
        foreach (var entry in emailEntries) clicks.Add(entry.Button, () => ShowThread(entry.EmailRecord));
        clicks.Add(backButton, GoBack);
        clicks.Add(downloadAttachmentButton, PrintAttachment);
        clicks.Add(replyButton, () => Compose(shownEmailRecord.EmailData));
        clicks.Add(sendButton, () => sending = Start(SendReply()));
        responseTextEntry.OnEditingEnded += ReplyEnded;
        if (shownEmailRecord is { HasReply: true }) ShowInbox(); // its place fell asleep as the reply went off
    }

    public override void OnOpened()
    {
        emailResponseRootNodesByEmailData.Clear(); // the player may read another language now
        ShowInbox();
    }

    protected override void OnDisabled()
    {
        EmailManager.Instance?.OnEmailSent -= EmailArrived;
        responseTextEntry.OnEditingEnded -= ReplyEnded;
        clicks.Clear();
    }

    /// <summary>The open email, and what has been chosen for its reply.</summary>
    public override string[] Page
    {
        get => shownEmailRecord is { HasReply: false } shown ? [shown.EmailDataName, responseTextEntry.Choices] : [];
        set
        {
            // An email that is gone or already answered isn't opened, and the screen stays as it
            // is.
            if (EmailManager.Instance.GetAllEmailRecords().Find(r => r.EmailDataName == value[0] && !r.HasReply) is not { } record) return;

            // This has to come first: it starts the text at its root, and the choices are then
            // repeated from there.
            ShowThread(record);
            responseTextEntry.Repeat(value[1]);
        }
    }

    public override void OnKeyDown(int key)
    {
        if (responseTextEntry.IsEditing) responseTextEntry.ProcessKeyDown(key);
    }

    private void EmailArrived(EmailRecord record)
    {
        OS.PlaySound(notificationClip);
        // While an email is open the rows are left alone; ShowInbox refreshes them on the way
        // back.
        if (inboxScreen.SceneObject.ActiveSelf) RefreshInbox();
    }

    private void ShowInbox()
    {
        Pages.Show(inboxScreen, threadScreen);
        shownEmailRecord = null;
        RefreshInbox();
    }

    private void RefreshInbox()
    {
        var waiting = EmailManager.Instance.GetAllEmailRecords().FindAll(static r => !r.HasReply);
        for (int i = 0; i < emailEntries.Length; i++)
        {
            emailEntries[i].SceneObject.SetActive(i < waiting.Count);
            // Counts from the list's end. With 12 waiting and 10 rows, row 0 shows index 11 and
            // row 9 index 2; the two at the front appear once later ones are answered.
            if (i < waiting.Count) emailEntries[i].SetEmailRecord(waiting[^(i + 1)]);
        }
        emptyInboxMessage.SceneObject.SetActive(waiting.Count == 0);
        OS.SetContextDirty();
    }
}
