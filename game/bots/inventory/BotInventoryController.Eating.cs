/*
 * Lets the bot bite, eat up, drink, melt or lose what it holds. TryConsumeItemsInInventory is the
 * timed way: it goes through a snapshot of the stack and waits for EatUp, EatFromTop or Drink to
 * finish with one item before it turns to the next. Its finally block ends the meal however it
 * stops, and leaves the rest to EatUnseen if the bot has become inactive. ClearInventory works on
 * both the stack and the inventory lists, which have to agree afterwards.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

// Eats, drinks and clears away what the bot has.
public partial class BotInventoryController
{
    /// <summary>
    /// The length of a bite is also that of each move of a cup: lifting, tilting, tilting back and
    /// returning take 0.667 seconds each.
    /// </summary>
    private const float BiteSeconds = 0.667f, PauseSeconds = 0.1f, SettleSeconds = 0.6f, DrinkAngle = -95f;

    // Set in the template.
    [Authored] private OneShotEffect eatCrumbEffect;

    /// <summary>Where a cup is held to drink.</summary>
    [Authored] private Transform drinkItemLocation;

    private bool isEating; // and gives nothing back meanwhile

    /// <summary>
    /// Starts with an empty handler, so it can be raised without a null check.
    /// </summary>
    public event Action OnCallbackInventoryEatingComplete = delegate { };

    /// <summary>
    /// A new array at each read, so loops over it may detach or destroy items as they go.
    /// </summary>
    private AttachItem[] Stacked => [.. inventoryStackPoint.AttachedPoints.Select(static p => p.AttachItem)];

    /// <summary>One bite of each thing of a kind, or of the uppermost food in it.</summary>
    public void TakeABiteOfItem(WorldItemData worldItemDataFilter = null, SoundClip effectClip = null)
    {
        // Food with no bites left fails the pattern and is passed over.
        foreach (var item in Stacked)
            if (IsOfKind(item.WorldItem, worldItemDataFilter) && EdibleItem.FindServed(item.WorldItem) is { NumOfBitesRemaining: > 0 } food)
                Bite(food, effectClip);
    }

    private void Bite(EdibleItem food, SoundClip sound)
    {
        // Kept before the bite, so that the sound after it doesn't depend on what the bite does to
        // the food.
        var place = food.Transform.Position;
        // A given sound replaces the effect's own, which is muted so that the two don't overlap.
        if (eatCrumbEffect != null)
            OneShotEffectManager.Instance.PlayEffect(eatCrumbEffect, place, food.Transform.Rotation, food.WorldItem.OverallColor, mute: sound != null);
        food.TakeBite(null);
        if (sound != null) AudioManager.Instance.Play(sound, place);
    }

    /// <summary>Eats up everything, and empties cups. To be started by the caller.</summary>
    public IEnumerator TryConsumeItemsInInventory(WorldItemData worldItemDataFilter = null, PropertyItemConditionParameterList conditionFilter = null, SoundClip effectClip = null)
    {
        var biteWait = Wait.Seconds(BiteSeconds);
        isEating = true;
        try
        {
            foreach (var attachItem in Stacked)
            {
                // Checked only when its turn comes: earlier items take seconds, and this one may
                // have been destroyed since the snapshot.
                if (!IsMeant(attachItem, worldItemDataFilter, conditionFilter)) continue;

                var item = attachItem.WorldItem;
                if (item.GetPropertyItem<EdibleItem>() is { } food)
                {
                    // Disabled food can't be bitten yet because of what lies on it, so that goes
                    // first.
                    yield return food.Enabled ? EatUp(food, effectClip, biteWait) : EatFromTop(food, effectClip, biteWait);
                }
                else if (item.GetPropertyItem<FluidContainerController>() != null || item.TryGet<GravityDispensingItem>(out _))
                    yield return Drink(attachItem, effectClip);
            }
            bot.ForceUpdateReplica();
        }
        finally
        {
            isEating = false;
            // If the bot is inactive by now, the meal was cut short, and the rest goes at once by
            // the same filters; but not while the world is closing.
            if (!SceneObject.ActiveInHierarchy && !World.Current.IsQuitting) EatUnseen(worldItemDataFilter, conditionFilter);
            OnCallbackInventoryEatingComplete(); // also when the guest leaves meanwhile
        }
    }

    /// <summary>All food and drink at once, while the guest is away: there is time enough.</summary>
    public void EatUnseen(WorldItemData worldItemDataFilter = null, PropertyItemConditionParameterList conditionFilter = null)
    {
        foreach (var attachItem in Stacked)
        {
            if (!IsMeant(attachItem, worldItemDataFilter, conditionFilter)) continue;

            // What isn't food is emptied if it holds a fluid, and otherwise left alone. With food,
            // what lies on it goes first and the food itself last, from a copy, since bites may
            // change what lies there.
            if (attachItem.WorldItem.GetPropertyItem<EdibleItem>() is not { } food) attachItem.WorldItem.GetPropertyItem<FluidContainerController>()?.Empty();
            else
                foreach (var part in food.FoodOnIt.Append(food).ToArray())
                    while (part.NumOfBitesRemaining > 0) part.TakeBite(null);
        }
    }

    /// <summary>
    /// Without conditions the call gives null, which is not false, so the item passes.
    /// </summary>
    private static bool IsMeant(AttachItem stacked, WorldItemData kind, PropertyItemConditionParameterList conditions) =>
        stacked != null && stacked.WorldItem is { } item && IsOfKind(item, kind) && conditions?.Evaluate(item) != false;

    private IEnumerator EatUp(EdibleItem food, SoundClip sound, Wait biteWait)
    {
        // Asked anew after each wait, since the food may be gone by then. Three bites take about 2
        // seconds, as the last one is waited for too.
        while (food != null && food.NumOfBitesRemaining > 0)
        {
            Bite(food, sound);
            bot.ForceUpdateReplica();
            yield return biteWait;
        }
    }

    /// <summary>What can't be bitten yet, such as a cone under its scoops, comes after all that is on it. Nobody takes it away meanwhile.</summary>
    private IEnumerator EatFromTop(EdibleItem last, SoundClip sound, Wait biteWait)
    {
        // Kept by itself, because the food may be gone when the grip has to be enabled again.
        var grip = last.WorldItem.PickupableItem;
        try
        {
            grip.Enabled = false;
            while (last != null && last.FoodOnIt.FirstOrDefault() is { } food) yield return EatUp(food, sound, biteWait);
            // Reached once nothing lies on it any more; if it has been destroyed meanwhile, EatUp
            // ends at once.
            yield return EatUp(last, sound, biteWait);
        }
        finally
        {
            if (grip != null) grip.Enabled = true;
        }
    }

    /// <summary>Lifts the cup, tilts it over the bot and puts it back; what is in it pours by itself.</summary>
    private IEnumerator Drink(AttachItem cup, SoundClip sound)
    {
        // Noted before the cup is detached, as this is where it is carried back to.
        var home = cup.Transform.Position;
        cup.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
        var (item, body) = (cup.WorldItem, cup.Rigidbody);
        if (body == null) yield break;

        // Set at the end of the way back; by it the finally block tells a finished drink from one
        // that was cut short.
        bool isBack = false;
        try
        {
            SetGrabbable(item, false);
            // Keeps gravity and collisions from working against the positions that are set below.
            body.IsKinematic = true;
            yield return Carry(cup.Transform, home, drinkItemLocation);
            yield return Wait.Seconds(PauseSeconds);

            // The holder must be level before the cup becomes its child, for from then on the cup
            // follows each of its turns.
            drinkItemLocation.LocalRotation = Quaternion.Identity;
            cup.Transform.SetParent(drinkItemLocation);
            if (sound != null) AudioManager.Instance.Play(sound, drinkItemLocation);
            var tilted = Quaternion.Euler(DrinkAngle, 0f, 0f);
            yield return Tilt(Quaternion.Identity, tilted);
            yield return Wait.Seconds(PauseSeconds);
            yield return Tilt(tilted, Quaternion.Identity);
            if (cup == null) yield break;

            // Away from the holder, so that the bot's movements don't carry the cup along on its
            // way home.
            cup.Transform.SetParent(this.GetTransientSceneRoot());
            var lips = cup.Transform.Position;
            for (float t = 0f; t < 1f && cup != null; t += Time.Delta / BiteSeconds)
            {
                cup.Transform.Position = Vector3.Lerp(lips, home, t);
                yield return null;
            }
            isBack = true;
        }
        finally
        {
            drinkItemLocation.LocalRotation = Quaternion.Identity;
            // After an early end the lines below the block aren't reached, so an unfinished cup
            // has to go to Keep here. A finished one is added again below.
            if (isBack) item.PutIntoWorld();
            else Keep(item);
        }
        if (cup == null) yield break;

        AddItemToInventory(item);
        yield return Wait.Seconds(SettleSeconds);
    }

    private static IEnumerator Carry(Transform cup, Vector3 from, Transform to)
    {
        // At 60 frames a second each step adds 0.025, so the way takes about 40 frames. The target
        // is read each time, as it may move with the bot.
        for (float t = 0f; t < 1f && cup != null; t += Time.Delta / BiteSeconds)
        {
            cup.Position = Vector3.Lerp(from, to.Position, t);
            yield return null;
        }
        // The loop ends without having drawn t = 1, so the last bit is set here.
        if (cup != null) cup.Position = to.Position;
    }

    /// <summary>
    /// Turns the holder and not the cup, which hangs on it.
    /// </summary>
    private IEnumerator Tilt(Quaternion from, Quaternion to)
    {
        yield return Wait.Over(BiteSeconds, t => drinkItemLocation.LocalRotation = Quaternion.Slerp(from, to, t));
    }

    public void MeltItems(WorldItemData worldItemDataFilter, bool immediate)
    {
        // A copy, so that melting may change the list meanwhile.
        foreach (var entry in currentInventory.ToArray())
            if (entry.WorldItem != null
                && IsOfKind(entry.WorldItem, worldItemDataFilter)
                && entry.WorldItem.GetPropertyItem<MeltableItem>() is { } ice)
            {
                ice.Melt(immediate);
            }
    }

    /// <summary>Lets things vanish. Without any filter also what is held out.</summary>
    public void ClearInventory(
        WorldItemData worldItemDataFilter = null, PropertyItemCondition stateConditionFilter = null,
        OneShotEffect oneShotEffect = null, SoundClip effectClip = null, int most = int.MaxValue)
    {
        bool clearsAll = worldItemDataFilter == null && stateConditionFilter is null;
        if (clearsAll) CancelHeldOutItems(alsoCancelFlyouts: true, destroyItems: true, oneShotEffect);
        // This pass and the next share one count: if 3 may go and two stacked items match, only
        // one more is taken from the list.
        foreach (var stacked in Stacked)
        {
            if (most <= 0 || !Matches(stacked.WorldItem)) continue;

            most--;
            PlayEffects(stacked.WorldItem);
            stacked.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: false);
            Forget(stacked.WorldItem); // asleep, the bot doesn't feel that it is gone
            DoItemRemovedEvent(stacked.WorldItem);
            Destroy(stacked.SceneObject);
        }
        // Backwards, so that a removal doesn't shift the entries still to come.
        for (int i = currentInventory.Count - 1; i >= 0; i--)
        {
            var item = currentInventory[i].WorldItem;
            // Entries whose item is already destroyed are dropped whatever the filters say, and
            // don't count towards the limit.
            if (item != null && (most <= 0 || !Matches(item))) continue;

            currentInventory.RemoveAt(i);
            // Both lists keep the same order, so an entry must leave both at the same index.
            currentInventoryByWorldItem.RemoveAt(i);
            if (item == null) continue;

            most--;
            PlayEffects(item);
            DoItemRemovedEvent(item);
            Destroy(item.SceneObject);
        }
        bot.ForceUpdateReplica();

        // With neither filter given, everything matches.
        bool Matches(WorldItem item) =>
            IsOfKind(item, worldItemDataFilter)
            && (stateConditionFilter is null || item.CheckPropertyItemCondition(stateConditionFilter));

        void PlayEffects(WorldItem item)
        {
            if (oneShotEffect != null)
                OneShotEffectManager.Instance.PlayEffect(oneShotEffect, item.Transform.Position, item.Transform.Rotation, mute: effectClip != null);
            if (effectClip != null) AudioManager.Instance.Play(effectClip, item.Transform.Position);
        }
    }

    private static bool IsOfKind(WorldItem item, WorldItemData kind) => kind == null || item.Data == kind;
}
