/*
 * Enabling starts a routine that copies one fitting template per frame, readies the copy and sets
 * it on a ring, opening a higher ring when the current one is full. The running height decides
 * where each ring goes and, at the end, how far the slider can lower the whole stack. Until the
 * routine is done, the slider has no effect.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Hangs up one of everything that can be warm or cold, in rings around itself, and gives
/// each the same behaviours: whatever can't bear them shows at once.</summary>
public class PickupablePropertyItemTester : Component
{
    [Authored] private string folder = "";

    /// <summary>What each of them has to bear.</summary>
    [Authored] private string[] scripts = [];

    // Metres: from here to a ring, and between two things, or two rings.
    [Authored] private float centerOffset = 1f, spacing = 0.1f;

    /// <summary>Lowers all of it past the eyes.</summary>
    [Authored] private Transform sliderRoot;
    [Authored] private GrabbableSlider slider;

    private Vector3 home;
    private float top;

    public int Count { get; private set; }
    public bool IsDone { get; private set; }

    protected override void OnCreated() => home = sliderRoot.LocalPosition;

    protected override void OnEnabled()
    {
        // If disabled before the end, it starts over on enabling; a finished stack is not built
        // again.
        if (!IsDone) Start(SpawnAll());
    }

    private IEnumerator SpawnAll()
    {
        // Clears what an unfinished run left behind. The children are copied to an array first, as
        // destroying them may change the collection being walked.
        foreach (var row in sliderRoot.Children.ToArray()) Destroy(row.SceneObject);
        (Count, top) = (0, 0f);
        float around = 0f, highest = 0f, length = 2f * MathF.PI * centerOffset;
        var ring = MakeRow(0);
        foreach (string path in Assets.PathsOf("template", folder))
        {
            if (Assets.Load<SceneObject>(path) is not { } template
                || !template.TryGet(out WorldItem kind)
                || kind.Data == null
                || !template.TryGet(out PickupableItem _)
                || template.GetBelow<TemperatureItem>(includeInactive: true) == null)
            {
                continue;
            }

            var item = template.Copy(ring).Get<PickupableItem>();
            Hold(item);
            var size = item.PhysicsItem.LocalBounds.Size;
            float width = MathF.Max(size.x, size.z) + spacing;
            // The first thing on a ring stays even if it is wider than the whole circle; otherwise
            // an empty ring would be left below it.
            if (around > 0f && around + width > length)
            {
                // Must come before MakeRow, which reads the height to place the new ring.
                top += highest + spacing;
                (around, highest) = (0f, 0f);
                ring = MakeRow(sliderRoot.ChildCount);
                // It was copied into the old ring, because its size was needed to know whether it
                // fits there.
                item.Transform.SetParent(ring);
            }
            // Aims at the middle of its own stretch of the circle: the first thing, 0.5 wide on a
            // length of 6.28, stands at 0.25 / 6.28 * 360, about 14 degrees.
            var way = Quaternion.Euler(0f, (around + (width / 2f)) / length * 360f, 0f);
            item.Transform.SetLocalPose(way * (Vector3.Forward * centerOffset), way);
            (around, highest) = (around + width, MathF.Max(highest, size.y));
            Count++;
            yield return null;
        }
        // The last ring's height has not been added yet, and nothing above it needs spacing.
        top += highest;
        IsDone = true;
    }

    private Transform MakeRow(int number)
    {
        var row = new SceneObject($"Row{number}", sliderRoot).Transform;
        row.LocalPosition = Vector3.Up * top;
        return row;
    }

    private void Hold(PickupableItem item)
    {
        // Keeps it from falling out of its ring.
        if (item.Rigidbody is { } body) body.IsKinematic = true;
        foreach (var part in item.AllBelow<PropertyItem>(includeInactive: true))
            if (part is FishController or MeltableItem or SandwichItem) part.Enabled = false;
        foreach (string script in scripts) item.SceneObject.Add(TypeRetrieval.GetType(script));
    }

    protected override void OnFrame()
    {
        // At 1 the stack hangs lower by its full height, at 0 it is back home.
        if (IsDone) sliderRoot.LocalPosition = home + (Vector3.Down * (slider.NormalizedAxisValue * top));
    }
}
