/*
 * Plays the stage's two puppets with simulated mouse and keys in a TestWorld. The first test opens
 * and shuts one mouth through scripted input. The second takes a puppet, steps until the
 * PuppetTheater runs, then reports key and button before each step, so that the step meets the
 * input meant for it.
 */
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Rides;

public class PuppetTests
{
    [Fact]
    public void APuppetSpeaksWhileItsHandIsSqueezed()
    {
        using var world = new TestWorld();
        Resort.Open("Stage");
        var puppet = Find<PuppetTool>("Hippo");
        world.Run(2f);
        Play("0: { mouse: { push: [-370 -262] in: 30 } } 60: { keys: { E: down } } 65: { mouse: { left: down } }", 1.5f);
        Assert.True(puppet.IsHeld);
        Assert.Equal(0f, puppet.MouthOpen); // taken with the hand closed already
        Play("0: { keys: { E: up } } 20: { keys: { E: down } }", 1f);
        Assert.InRange(puppet.MouthOpen, 0.9f, 1f);
        Play("0: { keys: { E: up } }", 1f);
        Assert.InRange(puppet.MouthOpen, 0f, 0.01f);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhoTakesOnePlaysBoth(bool reads)
    {
        using var world = new TestWorld();
        Resort.Open("Stage");
        world.GoTo("Stage/InTheFrontRow");
        var theater = Find<PuppetTheater>();
        var puppets = World.Current.Scenes.FindAll<PuppetTool>().ToArray();
        var stood = Array.ConvertAll(puppets, static p => p.Transform.Position);
        world.Take(puppets.First(static p => p.Name == "Hippo"));
        for (int i = 0; i < 900 && !theater.IsRunning; i++) world.Step();
        Assert.True(theater.IsRunning, "both puppets should be in the hands");

        // With a key and a button, as the screen shows it.
        for (float share = 0f; theater.IsRunning; share += Time.Delta / 4f)
        {
            // Both ranges belong to one pattern, so reads governs the two of them. E and the
            // button overlap a little: at 0.415 both are down, at 0.5 the button alone.
            Input.Keys.Report(Key.E, reads && share is > 0.13f and < 0.42f or > 0.69f and < 0.92f);
            Input.Mouse.Report(MouseControl.Right, reads && share is > 0.41f and < 0.7f);
            world.Step();
        }
        Assert.InRange(theater.Accuracy, reads ? 85f : 0f, reads ? 100f : 70f);

        Input.Mouse.Report(MouseControl.Left, false);
        world.Run(2f);
        Assert.All(puppets.Zip(stood), static p => Assert.InRange(Vector3.Distance(p.First.Transform.Position, p.Second), 0f, 0.02f)); // on its stool
    }
}
