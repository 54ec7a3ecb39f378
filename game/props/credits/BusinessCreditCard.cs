/*
 * Builds a folded card from credit data, hangs its panels one below another once it leaves its
 * holder, and destroys it when it is let go for long enough or the scene changes. Initialize has
 * to run before the card is detached, because the unfurling walks the list of panels filled there.
 * Grabbing and releasing stop and start the countdown to its end.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>A card that unfolds panel by panel when it is pulled out, and is gone soon after it is let go.</summary>
public class BusinessCreditCard : Component
{
    private const float SecondsLeft = 2f, HigherEachTime = 0.25f;

    [Authored] private float unfurlDelay = 0.3f, unfurlInterval = 0.15f;
    [Authored] private BusinessCreditCardlet cardletPrefab;
    [Authored] private OneShotEffect poofEffect;
    [Authored] private SoundClip unfurlSound;
    [Authored] private AttachItem attachable;
    [Authored] private GrabbableItem grabbable;

    private readonly List<BusinessCreditCardlet> cardlets = [];

    protected override void OnEnabled()
    {
        attachable.OnDetachedFromParent += Attachable_OnDetachedFromParent;
        grabbable.OnGrabbed += Grabbable_OnGrabbed;
        grabbable.OnReleased += Grabbable_OnReleased;
        MultiSceneController.Instance.OnSceneGroupTransitionBegan += Leaving;
    }

    protected override void OnDisabled()
    {
        attachable.OnDetachedFromParent -= Attachable_OnDetachedFromParent;
        grabbable.OnGrabbed -= Grabbable_OnGrabbed;
        grabbable.OnReleased -= Grabbable_OnReleased;
        // The controller may be gone by the time the card is disabled, hence the null check.
        MultiSceneController.Instance?.OnSceneGroupTransitionBegan -= Leaving;
        TimeManager.CancelInvoke(Vanish);
        if (!attachable.HasParent && !grabbable.IsCurrInHand) Destroy(SceneObject); // nobody is there to see it vanish
    }

    public void Initialize(CreditsData.BusinessCreditCardInfo info)
    {
        foreach (var panel in info.CardletInfos)
        {
            var cardlet = SpawnUtils.SpawnFromTemplate(cardletPrefab, parent: Transform);
            cardlet.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
            // The count before adding is the panel's index, from 0; it picks the colour of a panel
            // without a heading.
            cardlet.Initialize(panel, cardlets.Count);
            cardlet.BelongTo(grabbable);
            cardlets.Add(cardlet);
        }
        // Needs at least one panel: an empty card would throw here.
        cardlets[0].SetAsRoot();
    }

    private void Attachable_OnDetachedFromParent(AttachItem item, Attachment attachment) => Start(Unfurl());

    private IEnumerator Unfurl()
    {
        // Panel 0 is the card itself, so linking begins at 1. The order matters, as each panel
        // takes its place from the one before, which must already hang there.
        for (int i = 1; i < cardlets.Count; i++)
        {
            yield return Wait.Seconds(i == 1 ? unfurlDelay : unfurlInterval);

            cardlets[i].LinkTo(cardlets[i - 1], grabbable);
            // The last argument climbs with the panel: 1.25 for the second, 1.5 for the third.
            AudioManager.Instance.Play(unfurlSound, cardlets[i].Transform, 1f, 1f + (HigherEachTime * i));
        }
    }

    private void Grabbable_OnGrabbed(GrabbableItem item, InteractionHandController hand) => TimeManager.CancelInvoke(Vanish);
    private void Grabbable_OnReleased(GrabbableItem item, InteractionHandController hand) => TimeManager.Invoke(Vanish, SecondsLeft);

    private void Vanish()
    {
        OneShotEffectManager.Instance?.PlayEffect(poofEffect, Transform.Position, Transform.Rotation);
        Destroy(SceneObject);
    }

    private void Leaving(SceneGroupDefinition from, SceneGroupDefinition to)
    {
        // A card still in its holder stays; any other leaves the hand before it is destroyed.
        if (attachable.HasParent) return;

        grabbable.LeaveHand();
        Destroy(SceneObject);
    }
}
