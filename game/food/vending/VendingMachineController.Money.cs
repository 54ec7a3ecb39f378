/*
 * Decides what happens to a thing put into the slot. Each attachment starts TakeIn, which judges
 * it by its data, then either credits and swallows it or shows a refusal and slides it back out.
 * Its finally block settles the thing and the label however the routine ends.
 */
using System.Collections;
using QuillfenVR;

// Coins go in, and the wrong ones come out again.
public partial class VendingMachineController
{
    private const float SlotDepth = 0.2f, TimeToMove = 0.5f, TimeToCount = 0.75f, TimeToDoubt = 0.6f, TimeToReadRefusal = 1.5f;

    [Authored] private AttachPoint moneyAttachPoint;
    [Authored] private List<WorldItemData> validMoneyWorldItemDatas = [];

    private void Money_OnAttached(AttachPoint point, Attachment attachment) => Start(TakeIn(point.FirstAttachedItem.WorldItem));

    private IEnumerator TakeIn(WorldItem money)
    {
        bool isValid = validMoneyWorldItemDatas.Contains(money.Data);
        var place = money.Transform.LocalPosition;
        try
        {
            // Nobody can pull it out while it is being judged.
            money.GrabbableItem.Enabled = false;
            if (isValid)
            {
                // Credited before the coin moves, so a routine cut short later loses no money.
                Count(1);
                ResetLabel();
            }
            money.Transform.MoveLocalTo(place + (Vector3.Back * SlotDepth), TimeToMove).Ease(Easing.QuadIn);
            yield return Wait.Seconds(isValid ? TimeToCount : TimeToDoubt);

            if (isValid) yield break;

            statusLabel.Value = "Local Money Only";
            PlayFailure(moneyAttachPoint.Transform.Position);
            yield return Wait.Seconds(failureSound.Length);

            if (money) money.Transform.MoveLocalTo(place, TimeToMove).Ease(Easing.QuadIn);
            yield return Wait.Seconds(TimeToMove);

            if (money) money.GrabbableItem.Enabled = true;
            // The refusal stays for 1.5 s in all: after a sound of 0.4 s and the move of 0.5 s,
            // 0.6 s are left. A longer sound gives 0, not less.
            yield return Wait.Seconds(MathF.Max(TimeToReadRefusal - failureSound.Length - TimeToMove, 0f));
        }
        finally
        {
            if (!isValid) ResetLabel();
            if (money)
            {
                // A tween still running would fight the position set below.
                money.StopTweens();
                if (isValid) Swallow(money);
                else if (!money.GrabbableItem.Enabled)
                {
                    money.Transform.LocalPosition = place; // the guest has left
                    money.GrabbableItem.Enabled = true;
                }
            }
        }
    }

    private void Swallow(WorldItem money)
    {
        // Let go first, so that the attach point does not hold on to a destroyed coin.
        moneyAttachPoint.ForceDetachChildren(playEffects: false);
        Destroy(money.SceneObject);
    }
}
