using QuillfenVR.Saving;

namespace QuillfenVR;

/// <summary>Food that is eaten bite by bite, together with all food that hangs on it: each bite goes to what has the most left.</summary>
public class EdibleItem : PropertyItem, IUsedUp
{
    public enum BiteResultType { NoBite, BiteTaken, ItemConsumed }

    /// <summary>Whose colour the crumbs have.</summary>
    public enum BiteEffectColorType { UseEffectDefault, UseWorldItemColor, UseOverride, UseNearestChild }

    private const float SecondsUntilGone = 0.001f;

    [Authored] private HighlightModel highlightModel;
    [Authored] private int totalNumOfBites;

    /// <summary>What is seen after so many bites, the whole thing first.</summary>
    [Authored] private SceneObject[] biteProgression;

    /// <summary>Seconds on top of the mouth's own pause.</summary>
    [Authored] private float additionalEatingTimePerBite;

    /// <summary>What remains, as a core or a stick.</summary>
    [Authored] private SceneObject activateSceneObjectOnConsumed;
    [Authored] private bool destroyWhenEaten = true;

    /// <summary>A bite turns the held item towards the mouth, and by so many degrees beyond.</summary>
    [Authored] private bool reorientOnBite = true;
    [Authored] private Vector3 reorientOffset;
    [Authored] private bool playBiteEffect = true;
    [Authored] private OneShotEffect overrideBiteEffect;
    [Authored] private BiteEffectColorType biteEffectColorMode = BiteEffectColorType.UseWorldItemColor;
    [Authored] private Color biteEffectColorOverride = Color.White;

    private int numBitesTaken;
    private BittenShape shape;

    /// <summary>The mouth may be none: animals and machines eat too.</summary>
    public event Action<EdibleItem, MouthController> OnBiteTaken;
    public event Action<EdibleItem, MouthController> OnFullyConsumed;

    public int TotalNumOfBites => totalNumOfBites;
    public float AdditionalEatingTimePerBite => additionalEatingTimePerBite;
    public int NumOfBitesRemaining => totalNumOfBites - numBitesTaken;
    public bool IsFullyConsumed => numBitesTaken >= totalNumOfBites;

    /// <summary>Only a core or a stick is there, be the rest eaten or melted.</summary>
    bool IUsedUp.IsUsedUp => activateSceneObjectOnConsumed is not null && (IsFullyConsumed || MeltableItem.IsMelted(WorldItem));
    bool IUsedUp.MakesRoom => false; // a core may stay beside the next one

    /// <summary>Setting it bites anew from the start, as a loaded game does. What hangs here has its own count.</summary>
    [SaveAndLoad]
    public int NumberOfBitesTaken
    {
        get => numBitesTaken;
        set
        {
            numBitesTaken = 0;
            for (int bites = Math.Min(value, totalNumOfBites); bites > 0; bites--) TakeBite(NumOfBitesRemaining - 1, null, withChildren: false);
        }
    }

    [SaveResultWhenSerialized]
    public static bool IsBitten(WorldItem worldItem) => worldItem.GetPropertyItem<EdibleItem>() is { numBitesTaken: > 0 };

    /// <summary>It is food, or some lies in it.</summary>
    public static bool IsServed(WorldItem worldItem) => FindServed(worldItem) != null;

    /// <summary>The thing itself, or what lies uppermost in it while a host has it.</summary>
    public static EdibleItem FindServed(WorldItem worldItem) => worldItem.GetPropertyItem<EdibleItem>()
        ?? worldItem.AllBelow<EdibleItem>().Where(static e => !AttachItem.IsItemAttachedToParent(e.WorldItem)).MaxBy(static e => e.Transform.Position.y);

    internal PhysicsItem PhysicsItem => GrabbableItem != null ? GrabbableItem.PhysicsItem : null;

    protected override void OnCreated()
    {
        base.OnCreated();
        UpdateArtBasedOnNumberOfBitesTaken(updateParent: true);
    }

    // ---- the item and what hangs on it ----
    public int GetHighestNumberOfBitesTaken() => Highest(static e => e.numBitesTaken);
    public int GetHighestNumberOfBitesRemaining() => Highest(static e => e.NumOfBitesRemaining);

    private int Highest(Func<EdibleItem, int> count) => FoodOnIt.Aggregate(count(this), (highest, child) => Math.Max(highest, child.Highest(count)));

    /// <summary>What can be eaten of all that hangs here, in the order in which it came.</summary>
    public IEnumerable<EdibleItem> FoodOnIt => PhysicsItem?.PhysicsItemChildren.Select(EdibleOf).Where(static e => e is { Enabled: true }) ?? [];

    public bool DoesHaveAEdibleItemParent() => PhysicsItem is { HasPhysicsItemParent: true } body && EdibleOf(body.PhysicsItemParent) != null;

    internal static EdibleItem EdibleOf(PhysicsItem item) => item.WorldItem.GetPropertyItem<EdibleItem>();

    // ---- eating ----
    public BiteResultType TakeBite(MouthController mouthController) => TakeBite(GetHighestNumberOfBitesRemaining() - 1, mouthController, withChildren: true);

    private BiteResultType TakeBite(int desiredNumberOfBitesRemaining, MouthController mouthController, bool withChildren)
    {
        var result = Bite(desiredNumberOfBitesRemaining, mouthController, withChildren);
        if (playBiteEffect && result != BiteResultType.NoBite) PlayBiteEffect(mouthController);
        return result;
    }

    /// <summary>Takes a bite of each, here and among what hangs here, that has more left than wanted.</summary>
    public BiteResultType TakeBiteWithDesiredNumberOfBitesRemaining(int desiredNumberOfBitesRemaining, MouthController mouthController) =>
        Bite(desiredNumberOfBitesRemaining, mouthController, withChildren: true);

    private BiteResultType Bite(int desiredNumberOfBitesRemaining, MouthController mouthController, bool withChildren)
    {
        if (IsFullyConsumed) return BiteResultType.NoBite;

        var result = BiteResultType.NoBite;
        if (NumOfBitesRemaining > desiredNumberOfBitesRemaining)
        {
            numBitesTaken++;
            result = IsFullyConsumed ? BiteResultType.ItemConsumed : BiteResultType.BiteTaken;
        }
        var ownResult = result;
        bool isGone = ownResult == BiteResultType.ItemConsumed && destroyWhenEaten;
        if (isGone) LeaveWorld();
        else if (ownResult != BiteResultType.NoBite) UpdateArtBasedOnNumberOfBitesTaken(updateParent: false);
        if (ownResult == BiteResultType.ItemConsumed && !isGone)
        {
            OnBiteTaken?.Invoke(this, mouthController);
            Enabled = false;
        }
        if (withChildren
            && !isGone
            && BiteChildren(desiredNumberOfBitesRemaining, mouthController)
            && result == BiteResultType.NoBite)
        {
            result = BiteResultType.BiteTaken;
        }

        if (result == BiteResultType.BiteTaken && PhysicsItem is not { HasPhysicsItemParent: true })
        {
            if (PhysicsItem is { HasPhysicsItemChildren: true } body) body.RecalculateCollidersSettingsChangeAndSendEventsWithoutParent(); // they are smaller now
            WorldItem.SetNameAffix(new AffixAndType("Half Eaten", NameAffixes.BiteState), this);
            ReorientToMouth(mouthController);
        }
        if (ownResult == BiteResultType.BiteTaken) OnBiteTaken?.Invoke(this, mouthController);
        if (ownResult == BiteResultType.ItemConsumed) OnFullyConsumed?.Invoke(this, mouthController);
        if (ownResult != BiteResultType.NoBite && mouthController != null) mouthController._SendBiteEvents(this, ownResult == BiteResultType.ItemConsumed);
        WorldItem.Report(WorldEvents.BITE_TAKEN);
        StateChanged();
        return result;
    }

    private void LeaveWorld()
    {
        if (WorldItem.GetPropertyItem<AttachItem>() is { } attachItem)
        {
            attachItem.ForceDetachFromParent(playEffects: true, mute: false, willBeDestroyed: true);
            attachItem.Enabled = false;
        }
        GrabbableItem?.LeaveHand();
        Destroy(SceneObject, SecondsUntilGone);
    }

    /// <summary>Whether any child lost a bite and has some left.</summary>
    private bool BiteChildren(int desiredNumberOfBitesRemaining, MouthController mouthController)
    {
        bool isAnyBitten = false;
        EdibleItem nearest = null;
        float nearestDistance = float.PositiveInfinity;
        foreach (var edible in FoodOnIt.ToArray()) // one that is eaten up leaves the list
        {
            isAnyBitten |= edible.TakeBiteWithDesiredNumberOfBitesRemaining(desiredNumberOfBitesRemaining, mouthController) == BiteResultType.BiteTaken;
            if (biteEffectColorMode != BiteEffectColorType.UseNearestChild || mouthController == null) continue;

            float distance = (edible.Transform.Position - mouthController.Position).LengthSquared;
            if (distance < nearestDistance) (nearest, nearestDistance) = (edible, distance);
        }
        if (biteEffectColorMode == BiteEffectColorType.UseNearestChild) biteEffectColorOverride = (nearest ?? this).WorldItem.OverallColor;
        return isAnyBitten;
    }

    // ---- set from outside, without a meal ----
    public void ForceNumBitesTaken(int num)
    {
        numBitesTaken = num;
        UpdateArtBasedOnNumberOfBitesTaken(updateParent: true);
        StateChanged();
    }

    public void SetNumberOfBitesAndProgression(int num, SceneObject[] progression)
    {
        (totalNumOfBites, biteProgression) = (num, progression);
        ForceNumBitesTaken(0);
    }

    public void UnEat()
    {
        Enabled = true;
        WorldItem.RemoveNameAffixes(this);
        ForceNumBitesTaken(0);
    }

    // ---- how it looks ----
    private void UpdateArtBasedOnNumberOfBitesTaken(bool updateParent)
    {
        if (activateSceneObjectOnConsumed != null && IsFullyConsumed)
        {
            activateSceneObjectOnConsumed.SetActive(true);
            WorldItem.SetNameAffix(new AffixAndType("Eaten", NameAffixes.BiteState), this);
        }
        for (int i = 0; i < biteProgression?.Length; i++)
            if (biteProgression[i] != null) biteProgression[i].SetActive(i == numBitesTaken);
        if (highlightModel != null) highlightModel.Refresh();
        if (PhysicsItem.Alive is not { } body) return;

        FitShape(body);
        if (updateParent) body.RecalculateCollidersSettingsChangeAndSendEvents();
        else body.RecalculateCollidersSettingsChangeAndSendEventsWithoutParent();
    }

    private void FitShape(PhysicsItem body)
    {
        if (numBitesTaken == 0) shape?.Restore();
        else if (biteProgression is { Length: > 0 })
        {
            shape ??= new(body.AllColliders);
            shape.Fit(IsFullyConsumed ? null : biteProgression[Math.Min(numBitesTaken, biteProgression.Length - 1)], activateSceneObjectOnConsumed);
        }
    }

    /// <summary>On the spot: the middle of what is left stays where it is, if the hand still reaches it there.</summary>
    private void ReorientToMouth(MouthController mouth)
    {
        if (!reorientOnBite || mouth == null || GrabbableItem is not { IsCurrInHand: true } held) return;

        var middle = PhysicsItem.LocalBounds.center;
        var place = Transform.ToWorldPoint(middle);
        var way = (mouth.Position - place).Normalized;
        var rotation = Quaternion.LookRotation(way == Vector3.Zero ? Vector3.Forward : way, Vector3.Up) * Quaternion.Euler(reorientOffset);
        var hand = held.CurrInteractableHand;
        hand.ReorientCurrItemInHand(place - (rotation * middle), rotation);
        var palm = hand.GetGrabPointPos();
        hand.ReorientCurrItemInHand(Transform.Position + palm - PhysicsItem.ClosestPoint(palm), rotation);
    }

    /// <summary>Crumbs fly where the line from the mouth to the item's middle meets the item.</summary>
    private void PlayBiteEffect(MouthController mouth)
    {
        if (!OneShotEffectManager.Instance) return;

        var source = mouth == null ? Transform.Position : mouth.Position;
        var place = Transform.Position;
        var from = Transform.ToLocalPoint(source);
        if (PhysicsItem.Alive is { } body && body.LocalBounds.Intersects(new Ray(from, -from), out float distance))
            place = Transform.ToWorldPoint(from - (from.Normalized * distance));
        var rotation = mouth == null || source == place ? Quaternion.Identity : Quaternion.LookRotation(source - place, Vector3.Up);
        var effect = overrideBiteEffect != null ? overrideBiteEffect : QuillfenVRSettings.Instance.DefaultBiteEffect;
        if (effect != null) OneShotEffectManager.Instance.PlayEffect(effect, place, rotation, GetBiteColor());
    }

    public void SetBiteEffectColorOverride(Color color) => (biteEffectColorOverride, biteEffectColorMode) = (color, BiteEffectColorType.UseOverride);

    /// <summary>None for the effect's own colours.</summary>
    public Color? GetBiteColor() => biteEffectColorMode switch
    {
        BiteEffectColorType.UseEffectDefault => null,
        BiteEffectColorType.UseWorldItemColor => WorldItem.OverallColor,
        _ => biteEffectColorOverride,
    };
}
