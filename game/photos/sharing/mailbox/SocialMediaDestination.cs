/// <summary>Where a mailbox can send photos.</summary>
public abstract class SocialMediaDestination : Component
{
    [Authored] private string title = "";
    [Authored] private SocialMediaMailbox mailbox;

    /// <summary>The mailbox wears it while it sends there.</summary>
    [Authored] private Color lidColor = Color.White;

    private Routine resetSubtextRoutine;

    public string Title => title;
    protected SocialMediaMailbox Mailbox => mailbox;

    /// <summary>What stands under the title while nothing happens.</summary>
    protected virtual string Subtitle => "";

    /// <summary>The dial points here.</summary>
    public virtual void Activated()
    {
        mailbox.LidRenderer.Tint = lidColor;
        Say(Subtitle);
    }

    /// <summary>The dial was turned away.</summary>
    public virtual void Deactivated() => Stop(resetSubtextRoutine);

    /// <summary>The flag went up. Without photos the list is empty; those that nobody takes stay in the mailbox, to be seen.</summary>
    public virtual void MediaSubmitted(List<CameraPicture> photos)
    {
        if (photos.Count > 0) mailbox.Open();
    }

    /// <summary>Wherever the dial points, they go home.</summary>
    public void PostcardsSent(int count) => Announce(count > 1 ? $"{count} postcards are on their way home!" : "Your postcard is on its way home!");

    protected void Say(string text)
    {
        Stop(resetSubtextRoutine);
        mailbox.SubTitleLabel.Value = text;
    }

    /// <summary>Says it for a moment.</summary>
    protected void Announce(string text)
    {
        Say(text);
        resetSubtextRoutine = Start(ResetSubtext());
    }

    private System.Collections.IEnumerator ResetSubtext()
    {
        try
        {
            yield return Wait.Seconds(5f);
        }
        finally
        {
            if (mailbox) mailbox.SubTitleLabel.Value = Subtitle;
        }
    }
}
