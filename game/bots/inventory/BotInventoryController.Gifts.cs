using QuillfenVR;
using QuillfenVR.SceneManagement;

// Wraps what the bot got last, and opens what came wrapped.
public partial class BotInventoryController
{
    /// <summary>Nothing happens to what can't be wrapped: a box, or what hangs on nothing.</summary>
    public void WrapNewest(GiftBoxController boxTemplate, OneShotEffect effect)
    {
        if (NewestThatHangs is not { } attached || attached.TryGet<GiftBoxController>(out _)) return;

        PlayAt(attached, effect);
        attached.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
        var box = SpawnUtils.SpawnFromTemplate(boxTemplate, attached.Transform.Position, parent: this.GetTransientSceneRoot());
        box.SetGiftItem(attached.WorldItem);
        AddOwn(box.WorldItem);
    }

    /// <summary>True when there was something inside, which the bot has now.</summary>
    public bool UnwrapNewest(OneShotEffect effect)
    {
        if (NewestThatHangs is not { } attached || !attached.TryGet(out GiftBoxController box)) return false;

        PlayAt(attached, effect);
        var gift = box.RemoveGiftItem();
        attached.ForceDetachFromParent(playEffects: false, mute: false, willBeDestroyed: false);
        Destroy(box.SceneObject);
        if (gift == null) return false;

        AddOwn(gift);
        return true;
    }

    private AttachItem NewestThatHangs => currentInventory is [.., var newest] && newest.WorldItem.TryGet(out AttachItem attached) ? attached : null;

    private static void PlayAt(AttachItem item, OneShotEffect effect)
    {
        if (effect != null) OneShotEffectManager.Instance.PlayEffect(effect, item.Transform.Position);
    }
}
