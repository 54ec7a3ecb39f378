/*
 * Checks which requests an ItemRequestSystem tells of an added item, and that equal requests are
 * kept once. Bag lets the tests raise the added event by hand and records each switch on or off.
 * The bag and its items live in the TestWorld that Dispose ends.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

public sealed class ItemRequestTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    private class Bag : ItemRequestSystem
    {
        public List<bool> Switched { get; } = [];
        public void Add(WorldItem item) => DoItemAddedEvent(item);
        protected override void SetSystemActiveState(bool isActive) => Switched.Add(isActive);
    }

    private WorldItem MakeItem(WorldItemData kind)
    {
        var item = world.Make<WorldItem>();
        item.ManualSetData(kind);
        return item;
    }

    [Fact]
    public void TheMostImportantRequestsHearOfAnItem()
    {
        world.Make<WorldItemTrackingManager>();
        var (apple, mug) = (new WorldItemData { Name = "Apple" }, new WorldItemData { Name = "Mug" });
        var bag = world.Make<Bag>();
        var heard = new List<string>();
        Want(apple, 5, "apple");
        Want(mug, 5, "mug");
        // Without a kind it hears of whatever is added, but its lower priority keeps it silent
        // until both requests of priority 5 are cleared.
        Want(null, 3, "anything");

        bag.Add(MakeItem(apple));
        Assert.Equal(["apple", "mug"], heard); // of one priority all are told, and look for themselves
        heard.Clear();
        bag.ClearManuallyRegisteredRequests(apple);
        bag.ClearManuallyRegisteredRequests(mug);
        bag.Add(MakeItem(apple));
        Assert.Equal(["anything"], heard);
        bag.ClearManuallyRegisteredRequests();
        // Three requests and three clearings make only three entries: off to begin with, on while
        // requests stand, off after the last is gone.
        Assert.Equal([false, true, false], bag.Switched);

        void Want(WorldItemData kind, int priority, string name) =>
            bag.RegisterRequest(kind, null, includeExisting: false, wasManuallyRegistered: true, priority).OnItemAdded += _ => heard.Add(name);
    }

    /// <summary>A host's brain begins anew each time that its place wakes.</summary>
    [Fact]
    public void WhoAsksAgainForTheSameAsksOnce()
    {
        var (bag, apple) = (world.Make<Bag>(), new WorldItemData { Name = "Apple" });
        for (int i = 0; i < 3; i++)
            foreach (string state in new[] { "IsBitten", "IsEaten" })
                bag.RegisterRequest(apple, new(new PropertyItemCondition("EdibleItem", state, false)), includeExisting: true, wasManuallyRegistered: true, priority: 0);
        // Six calls, each with a newly made condition, leave one request for each of the two
        // states, so sameness goes by content and not by object.
        Assert.Equal(2, bag.ActiveItemRequests.Count);
    }
}
