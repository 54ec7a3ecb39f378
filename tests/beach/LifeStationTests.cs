namespace Tidewick.Tests.Beach;

/// <summary>What hangs at the hut by the water.</summary>
public class LifeStationTests
{
    [Fact]
    public void LanternsAreOnePictureUntilOneSwings()
    {
        using var world = new TestWorld();
        Resort.Open("Beach/AtTheHut");
        var lanterns = world.Scenes.FindAll<LifeStationLanternController>().Single();
        var (still, second) = (lanterns.Transform.Find("Still").Get<Renderer>(), lanterns.Transform.Find("L2"));
        AssertDrawnAsOne(true, afterSeconds: 8);

        second.Get<Body>().AddForce(new Vector3(0, 0, 0.3f), ForceKind.Impulse);
        AssertDrawnAsOne(false, afterSeconds: 1);
        AssertDrawnAsOne(true, afterSeconds: 40);

        void AssertDrawnAsOne(bool isOne, float afterSeconds)
        {
            world.Run(afterSeconds);
            Assert.Equal((isOne, !isOne), (still.Enabled, second.Get<Renderer>().Enabled));
        }
    }
}
