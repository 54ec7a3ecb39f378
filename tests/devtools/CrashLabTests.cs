/*
 * Starts the crash lab with a key, follows its journeys and its pictures in the backpack, and ends
 * it with the same key.
 */
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.DevTools;

/// <summary>Rounds of photos, backpack and journeys.</summary>
public sealed class CrashLabTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void GoesRoundUntilItIsEnded()
    {
        Resort.Open("DevTools");
        world.Run(1f);
        var lab = Find<PSVRCrashLab>();
        var visited = new HashSet<string>();
        // A set, so coming back to a place on a later round doesn't count again.
        TeleportManager.Instance.OnTeleport += (to, from) => visited.Add(to.Name);
        int most = 0;
        world.Press(Key.BackQuote);
        // Ends at three different places or after 30 seconds of game time, whichever comes first.
        // The short steps let the highest number of pictures be caught before it falls again.
        for (float time = 0f; time < 30f && visited.Count < 3; time += 0.1f)
        {
            world.Run(0.1f);
            most = Math.Max(most, lab.BackpackPictures.Count);
        }
        Assert.Equal(2, most);
        Assert.Contains("AtTheMaps", visited);
        Assert.Contains("AtTheSounds", visited);

        world.Press(Key.BackQuote);
        // The lab may take a while to stop after the key, so this waits for it.
        world.RunUntil(() => !lab.IsRunning);
    }
}
