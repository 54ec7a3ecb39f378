/*
 * Walks up from the counter through all that it hangs on and looks for a plug in a socket. It
 * listens to each link on the way, so a change anywhere in the chain makes FollowChain drop the
 * old links and walk again. A changed result switches the light, reports an event, and starts or
 * cancels the timer of Honk, which renews itself.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Lights up while it is plugged in, however long the cable, and honks for each new subscriber.</summary>
public class SubscriberCounter : Component
{
    private static readonly Vector3 Honking = new(1.1f, 1.1f, 0.8f);

    private const float HonkSeconds = 0.15f;

    /// <summary>A plug in a socket.</summary>
    [Authored] private AttachRelationData pluggedInRelationData;
    [Authored] private AttachItem attachItem;
    [Authored] private Transform hornTransform;
    [Authored] private SceneObject lightGO;
    [Authored] private FloatRange honkTimeRange = new(1f, 3f);
    [Authored] private SoundClip honkClip;

    /// <summary>
    /// The links that are listened to now; ForgetChain needs exactly these to unsubscribe.
    /// </summary>
    private readonly List<AttachItem> chain = [];
    private bool pluggedIn;

    protected override void OnEnabled()
    {
        attachItem.OnAttachedToParent += ChainChanged;
        attachItem.OnDetachedFromParent += ChainChanged;
        lightGO.SetActive(pluggedIn);
        bool wasPluggedIn = pluggedIn;
        FollowChain();
        // FollowChain starts the timer only on a change. A counter that stayed plugged in lost its
        // timer in OnDisabled and gets it back here.
        if (wasPluggedIn && pluggedIn) HonkLater();
    }

    protected override void OnDisabled()
    {
        TimeManager.CancelInvoke(Honk);
        attachItem.OnAttachedToParent -= ChainChanged;
        attachItem.OnDetachedFromParent -= ChainChanged;
        ForgetChain();
    }

    private void ChainChanged(AttachItem item, Attachment attachment) => FollowChain();

    private void ForgetChain()
    {
        foreach (var link in chain)
        {
            link.OnAttachedToParent -= ChainChanged;
            link.OnDetachedFromParent -= ChainChanged;
        }
        chain.Clear();
    }

    /// <summary>The counter itself has no plug: what it hangs on has.</summary>
    private void FollowChain()
    {
        ForgetChain();
        bool isPlugged = false;
        for (var link = attachItem.ParentItem; link != null; link = link.ParentItem)
        {
            link.OnAttachedToParent += ChainChanged;
            link.OnDetachedFromParent += ChainChanged;
            chain.Add(link);
            // Goes on past the plug, so the links beyond it are listened to as well.
            isPlugged |= link.ParentAttachment?.RelationData == pluggedInRelationData;
        }
        if (isPlugged == pluggedIn) return;

        pluggedIn = isPlugged;
        lightGO.SetActive(isPlugged);
        attachItem.WorldItem.Report(isPlugged ? WorldEvents.ACTIVATED : WorldEvents.DEACTIVATED);
        TimeManager.CancelInvoke(Honk);
        if (isPlugged) HonkLater();
    }

    private void HonkLater() => TimeManager.Invoke(Honk, honkTimeRange.Lerp(SharedRandom.Value));

    private void Honk()
    {
        AudioManager.Instance.Play(honkClip, hornTransform.Position);
        HonkLater();
        hornTransform.StopTweens();
        // A honk cut short would otherwise leave the horn at a size in between.
        hornTransform.LocalScale = Vector3.One;
        hornTransform.ScaleTo(Honking, HonkSeconds).Repeat(2, pingPong: true);
    }
}
