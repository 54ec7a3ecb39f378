/*
 * Holds small prop behaviours that do not call one another, apart from the set of edible kinds,
 * which relies on the comparer beside it. Foam, chops, piles and sprinkles are driven by events of
 * zones, attach points or a button, subscribed to on enabling and dropped on disabling, so the two
 * lists must match. The pile also checks its faces each frame. The ice cream counter is reached
 * through a static call that goes to the one tracker registered for the world, and does nothing
 * before there is one.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Foams a little with every so many drops of shampoo.</summary>
public class ShampooPFXController : Component
{
    [Authored] private BaseTemplateSpawner pfxSpawner;
    [Authored] private ParticleImpactZone particleImpactZone;
    [Authored] private WorldItemData shampooData, hairGelData;
    [Authored] private int particlesAppliedBeforeEmitting = 3;

    private ParticleSystem pfx;
    private int particlesApplied;

    protected override void OnCreated()
    {
        if (pfxSpawner != null) pfx = pfxSpawner.SpawnObject().GetBelow<ParticleSystem>();
        else Log.Error("Serialized BasePrefabSpawner not set in ShampooPFXController.", this);
    }

    protected override void OnEnabled() => particleImpactZone.OnSpecificParticleAppliedUpdate += Fluid_OnApplied;
    protected override void OnDisabled() => particleImpactZone.OnSpecificParticleAppliedUpdate -= Fluid_OnApplied;

    private void Fluid_OnApplied(ParticleImpactZone zone, WorldItemData fluid, float amount, Vector3 position)
    {
        // The count goes up after its remainder is taken: with 3, hits 1, 4 and 7 emit. Hits are
        // counted even where no particle system was spawned, as that is tested last.
        if ((fluid == shampooData || fluid == hairGelData) && particlesApplied++ % particlesAppliedBeforeEmitting == 0 && pfx != null) pfx.Emit(1);
    }
}

/// <summary>Notices the edge of a hand.</summary>
public class ChoppableItem : PropertyItem
{
    [Authored] private BodyPartItemCollectionZone handChopCollectionZone;

    /// <summary>With the hand's velocity.</summary>
    public event Action<ChoppableItem, Vector3> OnChopped = delegate { };

    protected override void OnEnabled()
    {
        base.OnEnabled();
        handChopCollectionZone.OnHandEntered += Zone_OnHandEntered;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        handChopCollectionZone.OnHandEntered -= Zone_OnHandEntered;
    }

    private void Zone_OnHandEntered(BodyPartItem hand)
    {
        // A hand without a rigidbody has no velocity to hand on, so its entry raises nothing.
        if (hand.WorldItem.GetPropertyItem<PhysicsItem>() is { HasRigidbody: true } body) OnChopped(this, body.Velocity);
    }
}

/// <summary>A flat thing that others can be piled on, whichever of its faces looks up.</summary>
public class DoubleSidedStackableItem : PropertyItem
{
    // One of each for a face.
    [Authored] private AttachPoint[] stackAttachPoints = [];
    /// <summary>
    /// Paired by index with the stack points: the root at index 1 belongs to the stack point at
    /// index 1, so both arrays need the same order.
    /// </summary>
    [Authored] private Transform[] childAttachRoots = [];

    /// <summary>By it the thing lies on others.</summary>
    [Authored] private AttachPoint childAttachPoint;
    /// <summary>
    /// Upward part of a point's forward direction, above which the face counts as looking up; 0.2
    /// allows a lean of about 78 degrees from straight up.
    /// </summary>
    [Authored] private float attachPointMinUpDot = 0.2f;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        childAttachPoint.OnAttached += ChildAttachPoint_OnAttached;
        foreach (var point in stackAttachPoints)
        {
            point.OnAttached += StackAttachPoint_OnAttached;
            point.OnDetached += StackAttachPoint_OnDetached;
        }
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        childAttachPoint.OnAttached -= ChildAttachPoint_OnAttached;
        foreach (var point in stackAttachPoints)
        {
            point.OnAttached -= StackAttachPoint_OnAttached;
            point.OnDetached -= StackAttachPoint_OnDetached;
        }
    }

    protected override void OnFrame()
    {
        // While it lies on something, the points stay as ChildAttachPoint_OnAttached left them;
        // the loop below would open a free face that looks up.
        if (childAttachPoint.AttachItem.HasParent) return;

        // A point that carries something stays on whichever way it faces, or turning the pile over
        // would switch off the point that holds it.
        foreach (var point in stackAttachPoints) point.SceneObject.SetActive(point.HasChildren || point.Transform.Forward.y > attachPointMinUpDot);
    }

    protected virtual void ChildAttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        foreach (var stack in stackAttachPoints) stack.SceneObject.SetActive(stack.HasChildren);
        StateChanged();
    }

    /// <summary>What lies on the newcomer comes onto this pile.</summary>
    protected virtual void StackAttachPoint_OnAttached(AttachPoint point, Attachment attachment)
    {
        // Moves the point by which this thing lies on others to the root paired with the face just
        // used, so that it matches the side the pile is growing on.
        childAttachPoint.Transform.SetParent(childAttachRoots[Array.IndexOf(stackAttachPoints, point)]);
        childAttachPoint.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        // Looks for the newcomer's first stack point that carries something; its load is moved
        // before the shared ending realigns the children and reports the change.
        if (point.ParentModifier is AttachPointStackModifier && attachment.ChildItem.AttachPoints.Find(static p => p is { HasChildren: true, ParentModifier: AttachPointStackModifier }) is { } pile) TakeOver(pile, point);
        StackAttachPoint_OnDetached(point, attachment);
    }

    private static void TakeOver(AttachPoint from, AttachPoint to)
    {
        // Copied into a list first, since the loop detaches the very things it walks over.
        foreach (var item in from.AttachedPoints.ConvertAll(static p => p.AttachItem))
        {
            // Sauce would burst on the way.
            var sauce = item.WorldItem.GetPropertyItem<HotdogSplatController>();
            if (sauce != null) sauce.Enabled = false;
            item.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
            item.ForceAttachTo(to, playEffects: false, mute: true);
            if (sauce != null) sauce.Enabled = true;
        }
    }

    protected virtual void StackAttachPoint_OnDetached(AttachPoint point, Attachment attachment)
    {
        if (point.ParentModifier is not AttachPointStackModifier) return;

        point.ForceRealignChildren();
        StateChanged();
    }
}

/// <summary>A button that lets sprinkles rain.</summary>
public class SprinklesEmitter : Component
{
    [Authored] private ParticleSystem sprinklesParticleSystem;
    [Authored] private PushableButton button;
    [Authored] private SoundClip sprinkleSound;

    private bool sprinklesDispensing;

    protected override void OnEnabled() => button.OnButtonPushed += Button_OnPushed;

    protected override void OnDisabled()
    {
        button.OnButtonPushed -= Button_OnPushed;
        // Frees the button for the next enabling, even if Dispense was cut off before its own
        // reset.
        sprinklesDispensing = false;
    }

    private void Button_OnPushed(PushableButton pushed) => DispenseSprinkles();

    public void DispenseSprinkles()
    {
        if (!sprinklesDispensing) Start(Dispense());
    }

    private IEnumerator Dispense()
    {
        sprinklesDispensing = true;
        sprinklesParticleSystem.Play();
        if (sprinkleSound != null && AudioManager.Instance) AudioManager.Instance.Play(sprinkleSound, Transform.Position, 1f, SharedRandom.Range(0.8f, 1.1f));
        yield return Wait.Seconds(sprinklesParticleSystem.Duration);

        sprinklesDispensing = false;
    }
}

/// <summary>Lets in food that there is some left of.</summary>
public class EdibleAttachItemAssimilatorFilter : AttachItemAssimilatorFilter
{
    [Authored] private int minNumberOfBitesRemaining = 1;

    /// <summary>
    /// Things that are not edible are refused too; with the default 1, food with 0 bites left is
    /// kept out.
    /// </summary>
    public override bool ShouldAssimilate(WorldItem worldItem) => worldItem.GetPropertyItem<EdibleItem>() is { } food && food.NumOfBitesRemaining >= minNumberOfBitesRemaining;
}

/// <summary>Kinds with the same full name are one kind to who eats them.</summary>
public sealed class EdibleWorldItemComparer : IEqualityComparer<WorldItemData>
{
    public bool Equals(WorldItemData a, WorldItemData b) => a?.ItemFullName == b?.ItemFullName;
    /// <summary>
    /// Hashes the same string that Equals compares, both ordinal, so equal kinds get equal hashes.
    /// It needs a kind with a name; null would throw.
    /// </summary>
    public int GetHashCode(WorldItemData kind) => kind.ItemFullName.GetHashCode(StringComparison.Ordinal);
}

/// <summary>All that can be eaten.</summary>
public class EdibleItemCache : Asset
{
    public HashSet<WorldItemData> AllEdibleItems { get; } = new(new EdibleWorldItemComparer());

    public void StoreItems(IEnumerable<EdibleItem> items)
    {
        foreach (var item in items)
        {
            if (item.Get<WorldItem>().Data is { } kind) AllEdibleItems.Add(kind);
            else Log.Error($"EdibleItemCache: skipping {item.Name} because it has no WID!");
        }
    }
}

/// <summary>Counts ice creams until they are too many.</summary>
public class IceCreamAchievementTracker : PropertyItem
{
    private static readonly PerWorld<IceCreamAchievementTracker> instance = new();

    [Authored] private int numNecessaryToEat;
    [SaveAndLoad] private int currEaten;

    protected override void OnCreated()
    {
        base.OnCreated();
        // The first tracker in a world stays the one that counts; a later one is reported and not
        // registered.
        if (instance.Value == null) instance.Value = this;
        else Log.Error("Multiple IceCreamAchievementTrackers found -- this is Not Good!", this);
    }

    public static void IceCreamEaten()
    {
        if (instance.Value is { } tracker && tracker) tracker.CountOne();
    }

    private void CountOne()
    {
        currEaten++;
        StateChanged();
        // Equality makes it complete on the exact hit: with 5 needed, the 6th changes the count
        // alone.
        if (currEaten == numNecessaryToEat) AchievementManager.CompleteAchievement(AchievementManager.TidewickAchievement.BrainFreeze);
    }
}
