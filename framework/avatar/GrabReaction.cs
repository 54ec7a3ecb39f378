/*
 * Holds one request for an emote in the avatar's EmoteLens from the item's grab until its release,
 * so the face competes there with others by rank; switching the component off withdraws it as
 * well.
 */
namespace QuillfenVR;

/// <summary>A thing that shows in the player's face while it is held.</summary>
public class GrabReaction : Component
{
    [Authored] private PickupableItem item;
    [Authored] private PlayerAvatarEmote emote;

    private LensRequest<PlayerAvatarEmote> emoteRequest;

    private static PlayerAvatarController Avatar => Rig?.Head.Avatar;

    protected override void OnCreated() => emoteRequest = new(this, emote);

    protected override void OnEnabled()
    {
        item.OnGrabbed += Show;
        item.OnReleased += Hide;
    }

    protected override void OnDisabled()
    {
        item.OnGrabbed -= Show;
        item.OnReleased -= Hide;
        // Once unhooked, no release is heard, so the request is withdrawn here; Hide uses neither
        // argument.
        Hide(null, null);
    }

    private void Show(GrabbableItem grabbed, InteractionHandController hand) => Avatar.EmoteLens.AddRequest(emoteRequest);

    private void Hide(GrabbableItem grabbed, InteractionHandController hand)
    {
        if (Avatar.Alive is { } avatar) avatar.EmoteLens.RemoveRequest(emoteRequest);
    }
}
