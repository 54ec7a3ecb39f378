/*
 * Collects what lies in the slots when the flag goes up, and hands the photos to the destination
 * that the dial has chosen. Select keeps one destination active at a time, pairing each Activated
 * with a Deactivated. Send shuts the lid, lowers the flag and passes the photos on; the
 * destination then decides when to call Open. Postcards bypass the destination and are removed by
 * SendHome, which only borrows its subtitle to tell the player.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Sends photos away: a dial says where to, and the flag says when. Postcards have their address.</summary>
public class SocialMediaMailbox : Component
{
    private const float ClosingTime = 0.2f, FlagPause = 0.5f;

    [Authored] private GrabbableHinge uploadTypeSelector, flagHinge, lidHinge;
    [Authored] private AttachPoint[] pictureAttachPoints = [];
    [Authored] private Text titleLabel, subTitleLabel;
    [Authored] private MeshRenderer lidRenderer;

    /// <summary>The kinds in the order of the dial.</summary>
    [Authored] private SocialMediaDestination[] sharingTypes = [];

    private SocialMediaDestination current;

    public GrabbableHinge FlagHinge => flagHinge;
    public GrabbableHinge LidHinge => lidHinge;
    public Text SubTitleLabel => subTitleLabel;
    public MeshRenderer LidRenderer => lidRenderer;

    protected override void OnEnabled()
    {
        uploadTypeSelector.OnSnapIndexSelected += Select;
        flagHinge.OnUpperLocked += Send;
        foreach (var slot in pictureAttachPoints) slot.OnChildAttached += ShowMail;
        Start(SelectSoon());
    }

    protected override void OnDisabled()
    {
        uploadTypeSelector.OnSnapIndexSelected -= Select;
        flagHinge.OnUpperLocked -= Send;
        foreach (var slot in pictureAttachPoints) slot.OnChildAttached -= ShowMail;
        if (current != null) current.Deactivated();
        // Forgotten, so that enabling the mailbox again activates even the same destination anew.
        current = null;
    }

    // The dial first has to know where it stands.
    private IEnumerator SelectSoon()
    {
        yield return null;
        Select(uploadTypeSelector, uploadTypeSelector.CurrentSnapIndex);
    }

    private void Select(GrabbableHinge dial, int index)
    {
        if (index >= sharingTypes.Length) Log.Error("Haven't implemented this one yet!", SceneObject);
        // Also skips the destination already chosen, which would otherwise lose its state by being
        // deactivated and started again.
        if (index < 0 || index >= sharingTypes.Length || sharingTypes[index] == current) return;

        if (current != null) current.Deactivated();
        current = sharingTypes[index];
        titleLabel.Value = current.Title;
        current.Activated();
    }

    /// <summary>What is put onto the shut lid goes in, and is seen there.</summary>
    private void ShowMail(AttachPoint slot, Attachment attachment)
    {
        // Leaves the lid alone while items are being restored, while a destination keeps it
        // locked, and when it is already fully open.
        if (!attachment.ChildItem.IsBeingRestored && !lidHinge.IsRestricted && lidHinge.NormalizedAxisValue < 1f) Open();
    }

    private void Send(GrabbableHinge flag, bool isInitial)
    {
        if (isInitial || current == null) return;

        // Gathered into an array at once, because the slots may change while the destination works
        // and SendHome waits.
        var mail = pictureAttachPoints.Where(static slot => slot.HasChildren).Select(static slot => slot.Attachments[0].ChildItem.WorldItem).ToArray();
        var photos = mail.Select(static item => item.GetPropertyItem<CameraPicture>()).Where(static photo => photo != null).ToList();
        var postcards = mail.Where(static item => item.GetPropertyItem<PostcardController>() != null).ToArray();
        // Must come before MediaSubmitted, since a destination may call Open right away and that
        // has to be the last word.
        if (mail.Length > 0) lidHinge.TweenToNormalizedAxisValue(0f, ClosingTime);
        flagHinge.TweenToNormalizedAxisValue(0f, ClosingTime, tweenDelay: FlagPause);
        // Called even without photos, so that the destination can say that some are needed.
        current.MediaSubmitted(photos);
        // With photos in the mail, opening is left to the destination, which may still need the
        // lid shut.
        if (postcards.Length > 0) Start(SendHome(postcards, opensAgain: photos.Count == 0));
    }

    private IEnumerator SendHome(WorldItem[] postcards, bool opensAgain)
    {
        try
        {
            // 0.2 + 0.5 = 0.7 seconds, so the postcards vanish under a lid that has already shut.
            yield return Wait.Seconds(ClosingTime + FlagPause);
            foreach (var postcard in postcards)
                if (postcard) Destroy(postcard.SceneObject);
            current.PostcardsSent(postcards.Length);
        }
        finally
        {
            if (opensAgain && lidHinge) Open();
        }
    }

    /// <summary>Ready for more.</summary>
    public void Open() => lidHinge.TweenToNormalizedAxisValue(1f, ClosingTime);
}
