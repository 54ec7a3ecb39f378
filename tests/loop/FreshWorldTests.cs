/*
 * Lives through 600 frames twice, once after Assets.Reset and once with what the first run has
 * read, and expects the same random state and the same path of the host in both.
 */
namespace Tidewick.Tests.Loop;

public sealed class FreshWorldTests
{
    [Fact]
    public void AWorldGoesItsWayWhateverAnEarlierOneHasRead()
    {
        Assets.Reset();
        var first = Live();
        Assert.Equal(first, Live());

        static List<(int, RandomState, Vector3, Quaternion)> Live()
        {
            using var world = new TestWorld();
            Resort.Open("Resort");
            var host = Find<Bot>().Transform;
            List<(int, RandomState, Vector3, Quaternion)> way = [];
            for (int i = 0; i < 30; i++)
            {
                world.Step(20);
                // The random state betrays one draw too many even before the host moves
                // differently.
                way.Add((world.Clock.FrameCount, SharedRandom.State, host.Position, host.Rotation));
            }
            return way;
        }
    }
}
