/*
 * Checks that an AutoUpdatingPropertyItemReference sets a field or a property of one item as soon
 * as a component of the member's type is added beside it. The type has to match exactly, so a
 * derived one is passed over.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

public sealed class ItemReferenceTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private class Jar : PropertyItem
    {
        public Lid lid;
        public Lid Spare { get; set; }
    }

    private class Lid : PropertyItem;

    private class ScrewLid : Lid;

    [Fact]
    public void TheJarKnowsItsLidOnceItHasOne()
    {
        world.Make<WorldItemTrackingManager>();
        var item = world.Make<WorldItem>();
        item.ManualSetData(new WorldItemData { Name = "Jar" });
        var jar = item.Add<Jar>();
        // The new object is not kept: creating it is enough for the member to be filled later.
        _ = new AutoUpdatingPropertyItemReference(jar, typeof(Jar).GetField(nameof(Jar.lid)));
        _ = new AutoUpdatingPropertyItemReference(jar, typeof(Jar).GetProperty(nameof(Jar.Spare)));
        jar.Add<ScrewLid>(); // a kind of its own
        Assert.Null(jar.lid);

        // Removed at once, so that the plain Lid is the only candidate left.
        EngineObject.DestroyNow(jar.Get<ScrewLid>());
        var lid = jar.Add<Lid>();
        Assert.Same(lid, jar.lid);
        Assert.Same(lid, jar.Spare);
    }
}
