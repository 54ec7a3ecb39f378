/*
 * Checks how heat, cold and dye act on things at the terrace over time. Each test finds its
 * objects by name, sets them down with Put and reads their state after a run of simulated seconds,
 * as the changes are gradual.
 */
using QuillfenVR;

namespace Tidewick.Tests.Props;

/// <summary>The corner of the terrace where things get hot, cold and colourful.</summary>
public sealed class TeaCartTests : IDisposable
{
    private readonly TestWorld world = new();

    public TeaCartTests()
    {
        Resort.Open("Resort");
        world.Run(0.5f);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void AKettleSingsOnTheStove()
    {
        var (kettle, stove) = (Find("Kettle"), Find("Stove"));
        var whistle = kettle.Transform.Find("Whistle").SceneObject;
        Assert.False(whistle.ActiveSelf);

        Put(kettle, stove.Position + new Vector3(0, 0.105f, 0));
        world.Run(6f);
        // Steam comes first: after 6 seconds there is no whistle yet, after 20 in all there is.
        Assert.True(kettle.Transform.Find("Steam").Get<ParticleSystem>().IsPlaying && !whistle.ActiveSelf);
        world.Run(14f);
        Assert.True(whistle.ActiveSelf);

        Put(kettle, stove.Position + new Vector3(0, 0.6f, -0.6f));
        world.Run(2f);
        Assert.False(whistle.ActiveSelf);
    }

    [Fact]
    public void ABottleTurnsBlueInTheIce()
    {
        var (cold, warm) = (Find("Lemonade").Get<ColorableItem>(), Find("Lemonade-2").Get<ColorableItem>());
        // Red tells the two states apart: below 0.2 in the ice, exactly 1 for the warm bottle.
        Assert.True(cold.CurrentColor.r < 0.2f && warm.CurrentColor.r == 1f);

        Put(cold.Transform, warm.Transform.Position + new Vector3(0, 0.3f, 0));
        world.Run(15f);
        Assert.True(cold.CurrentColor.r > 0.9f);
    }

    [Fact]
    public void ADuckTakesTheColoursOfItsBaths()
    {
        var duck = Find("Duck").Get<ColorableItem>();
        Put(duck.Transform, Find("Sun").Position + new Vector3(0, 0.05f, 0));
        world.Run(2f);
        var yellow = duck.CurrentColor;
        Assert.True(yellow is { r: > 0.9f, g: > 0.7f, b: < 0.5f }, $"{yellow}");

        Put(duck.Transform, Find("Lagoon").Position + new Vector3(0, 0.05f, 0));
        // The duck is still yellow from the first bath, so after a short dip in the second it is
        // green. The order of the baths matters.
        world.Run(0.6f);
        var green = duck.CurrentColor;
        Assert.True(green.g > green.r + 0.1f && green.g > green.b + 0.1f, $"{green}");
    }

    /// <summary>
    /// Looks only directly below three parents, so namesakes elsewhere are passed over; First
    /// throws if there is none.
    /// </summary>
    private static Transform Find(string name) =>
        World.Current.Scenes.FindAll<Transform>().First(t => t.Name == name && t.Parent?.Name is "Terrace" or "TeaCart" or "DyeBench");

    private static void Put(Component thing, Vector3 at)
    {
        var body = thing.Get<Body>();
        // Upright and without the speed it had, so that it settles where it is put.
        body.SetPose(at, Quaternion.Identity);
        (body.Velocity, body.AngularVelocity) = (default, default);
    }
}
