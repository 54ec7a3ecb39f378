/*
 * Loads all brains of the game and needs at least one to be found.
 */
using QuillfenVR.Brain;

namespace Tidewick.Tests.Brain;

public class GameBrainTests
{
    [Fact]
    public void AllBrainsOfTheGameAreReadWithoutFaults()
    {
        using var world = new TestWorld(); // fails for any fault
        Assert.NotEmpty(Assets.LoadAll<BrainData>());
    }
}
