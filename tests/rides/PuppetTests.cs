namespace Tidewick.Tests.Rides;

public class PuppetTests
{
    [Fact]
    public void APuppetSpeaksWhileItsHandIsSqueezed()
    {
        using var world = new TestWorld();
        Resort.Open("Stage");
        var puppet = World.Current.Scenes.FindAll<PuppetTool>().First(static p => p.Name == "Hippo");
        void Play(string script, float seconds)
        {
            _ = new InputScript(script, World.Current);
            world.Run(seconds);
        }
        world.Run(2f);
        Play("0: { mouse: { push: [-370 -262] in: 30 } } 60: { keys: { E: down } } 65: { mouse: { left: down } }", 1.5f);
        Assert.True(puppet.IsHeld);
        Assert.Equal(0f, puppet.MouthOpen); // taken with the hand closed already
        Play("0: { keys: { E: up } } 20: { keys: { E: down } }", 1f);
        Assert.InRange(puppet.MouthOpen, 0.9f, 1f);
        Play("0: { keys: { E: up } }", 1f);
        Assert.InRange(puppet.MouthOpen, 0f, 0.01f);
    }
}
