using QuillfenVR;

/// <summary>A heap. It shrinks with each thing that is taken from it, and grows with each that breaks on it.</summary>
public class ResizeableGrabbableSpawner : GrabbableSpawner
{
    /// <summary>Grows as high as the heap.</summary>
    [Authored] private Transform spawnerScaler;

    /// <summary>Where the hand reaches in, and what others break on.</summary>
    [Authored] private GrabbableItem heap;
    [Authored] private bool subtractiveGrab;
    [Authored] private int capacity = 1, initalSize;

    /// <summary>Its height when it is full, and when nothing is left.</summary>
    [Authored] private float maxScale = 1f, minScale;

    private readonly List<BreakableItem> landing = [];
    private int currentCount, frameOfLastAdd = -1;

    /// <summary>Changes once a frame at most, however much breaks at the same time.</summary>
    public int CurrentCount
    {
        get => currentCount;
        set
        {
            if (frameOfLastAdd == Time.FrameCount) return;

            frameOfLastAdd = Time.FrameCount;
            currentCount = Math.Clamp(value, 0, capacity);
            spawnerScaler.LocalScale = new(1f, Maths.Lerp(minScale, maxScale, (float)currentCount / capacity), 1f);
            heap.Enabled = currentCount > 0;
        }
    }

    /// <summary>Whoever comes back to an empty one finds it full again.</summary>
    protected override void OnEnabled()
    {
        base.OnEnabled();
        if (currentCount == 0) CurrentCount = initalSize;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var thing in landing) thing.OnBreakAgainstWorldItem -= Thing_OnBreakAgainstWorldItem;
        landing.Clear();
    }

    protected override void SpawnAreaWasGrabbed(GrabbableItem area, InteractionHandController hand)
    {
        base.SpawnAreaWasGrabbed(area, hand);
        if (hand.CurrGrabbedItem != null) Listen(hand.CurrGrabbedItem.WorldItem); // it may break as soon as it touches the heap
        if (subtractiveGrab) CurrentCount--;
    }

    protected override void OnContactBegan(Contact contact)
    {
        if (contact.OtherBody is { } body && body.TryGet(out PickupableItem item)) Listen(item.WorldItem);
    }

    private void Listen(WorldItem item)
    {
        if (item.GetPropertyItem<BreakableItem>() is not { } thing || landing.Contains(thing)) return;

        landing.Add(thing);
        thing.OnBreakAgainstWorldItem += Thing_OnBreakAgainstWorldItem;
    }

    private void Thing_OnBreakAgainstWorldItem(BreakableItem thing, WorldItem hit)
    {
        thing.OnBreakAgainstWorldItem -= Thing_OnBreakAgainstWorldItem;
        landing.Remove(thing);
        if (hit != heap.WorldItem || thing.WorldItem.GetPropertyItem<OwnedItem>() is not { } owned) return;

        CurrentCount += owned.ownerType == ItemOwnerType.Player ? 1 : -1;
    }
}
