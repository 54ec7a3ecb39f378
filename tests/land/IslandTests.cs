/*
 * Travels to the Mountain twice and, each time its settling time begins, casts rays down around
 * the arrival to count the places without ground.
 */
using QuillfenVR.SceneManagement;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Land;

public sealed class IslandTests
{
    [Fact]
    public void ItsGroundIsThereBeforeAnythingCanFallThroughIt()
    {
        using var world = new TestWorld();
        Resort.Open("Summit");
        var gaps = new List<int>();
        MultiSceneController.Instance.OnSceneGroupTransitionSettlingTimeBegan += (_, to) =>
        {
            if (to.Name == "Mountain") gaps.Add(CountGaps());
        };
        foreach (string place in (string[])["Mountain", "Summit", "Mountain"]) world.TravelTo(place);
        // Two of the three journeys end at the Mountain, so there must be two counts; an empty
        // list would mean that the event never came.
        Assert.Equal([0, 0], gaps);
    }

    /// <summary>Places around the arrival where nothing lies below.</summary>
    private static int CountGaps()
    {
        int gaps = 0;
        var found = new RayHit[32];
        for (int x = -27; x <= 27; x += 6)
            for (int z = -27; z <= 27; z += 6)
            {
                int count = Physics.RaycastAll(new(x + 0.3f, 90f, z), Vector3.Down, found, 180f);
                // Whatever else the ray meets, only a ground mesh among its hits closes the gap.
                if (!found.Take(count).Any(static h => h.Collider is MeshCollider { IsGround: true })) gaps++;
            }
        return gaps;
    }
}
