/*
 * Sends the player to randomly drawn zones 25 times, waiting up to 499 frames before each. It
 * asserts nothing itself, so trouble has to surface as an exception. The fixed seed repeats the
 * same journey.
 */
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Platform;

public sealed class HurryTests
{
    /// <summary>A guest who never waits: hosts are called while they sleep, and sent off while they wake.</summary>
    [Theory]
    [InlineData(1)]
    public void NobodyMindsAGuestInAHurry(int seed)
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        var random = new System.Random(seed);
        string[] zones = ["Square/AtTheFountain", "Galley/AtTheBoard", "Stage/InTheFrontRow", "Studio/AtTheEasel", "Resort/AtTheTable", "Stage/AtTheWardrobe", "Resort/AtTheGames"];
        for (int i = 0; i < 25; i++)
        {
            world.Step(random.Next(0, 500));
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(zones[random.Next(zones.Length)]), instant: false);
            // Gives each teleport at most 200 frames, so a stuck one can't hang the test.
            for (int k = 0; k < 200 && TeleportManager.Instance.IsTeleporting; k++) world.Step();
        }
    }
}
