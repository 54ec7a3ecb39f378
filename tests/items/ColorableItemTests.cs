/*
 * Checks how a ColorableItem changes colour: at once, bit by bit under a fluid, and over time by
 * animations that may overlap. The constructor writes the content first, as the ball is spawned
 * from it, and each test starts with that fresh ball. Animations move on when the world runs.
 */
using QuillfenVR;

namespace Tidewick.Tests.Items;

public sealed class ColorableItemTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly ColorableItem ball;
    private readonly PropertyBlock worn = new();

    public ColorableItemTests()
    {
        world.WriteContent("Things.assets", "Ball: { WorldItemData: {} } Ink: { WorldItemData: { overallColor: [0 0 0] } }");
        world.WriteContent(
            "Ball.template",
            "WorldItem: Ball MeshRenderer: {} Light: {} ParticleImpactZone: {} ColorableItem: { meshRenderers: . lights: . particleImpactZone: . }");
        world.Make<WorldItemTrackingManager>();
        ball = SpawnUtils.SpawnFromTemplate(Assets.Load<SceneObject>("Ball")).Get<ColorableItem>();
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void WhiteIsTheMaterialsOwnColour()
    {
        // White leaves the block empty, so nothing overrides the material.
        Assert.True(Worn.IsEmpty);
        ball.ChangeColor(new Color(1, 0, 0));
        Assert.Equal(new Color(1, 0, 0), Worn.GetColor(PropertyName.Color));
        ball.ChangeColor(Color.White);
        Assert.True(Worn.IsEmpty);
        Assert.Equal(Color.White, ball.Get<Light>().Color);
    }

    [Fact]
    public void AFluidColoursItBitByBit()
    {
        var ink = new FluidImpactParticleManager.FluidImpactDetails();
        ink.Add(Assets.Load<WorldItemData>("Ink"), Color.Black, 1f);
        world.Step();
        for (int i = 0; i < 10; i++) ball.Get<ParticleImpactZone>().ApplyFluidImpact(ink);
        // Every impact of black ink leaves 0.99 of the red, so ten leave about 0.9044 of the 1
        // that white starts with.
        Assert.Equal(MathF.Pow(0.99f, 10), ball.CurrentColor.r, 4);
    }

    [Fact]
    public void ItComesBackFromAnotherColour()
    {
        var (start, target) = (new Color(0, 0, 1), new Color(1, 1, 0));
        ball.ChangeColor(start);
        ball.PingPongColor(target, duration: 1f, holdTime: 2f);
        // One second there, two of holding, one back: 2 s falls into the hold, and 4.2 s is past
        // the end at 4.
        world.Run(2f);
        Assert.Equal(target, ball.CurrentColor);
        world.Run(2.2f);
        Assert.Equal(start, ball.CurrentColor);
    }

    /// <summary>As who holds two rockets that go off one after the other.</summary>
    [Theory]
    [InlineData(0.5f)]
    [InlineData(1.2f)]
    public void ItComesBackFromASecondOneThatBeganMeanwhile(float apart)
    {
        var start = new Color(0, 0, 1);
        ball.ChangeColor(start);
        ball.PingPongColor(Color.Black, duration: 1f, holdTime: 2f);
        world.Run(apart);
        // After 0.5 s the ball is on its way to black, after 1.2 s wholly black. The second
        // animation must not take that for the colour to return to.
        ball.PingPongColor(Color.Black, duration: 1f, holdTime: 2f);
        world.Run(4.2f);
        Assert.Equal(start, ball.CurrentColor);
    }

    [Fact]
    public void OneAnimationGoesOnWhereAnotherWasStopped()
    {
        ball.ChangeColor(Color.Black);
        ball.FadeFromColor(Color.White, duration: 1f, holdTime: 0f);
        world.Run(0.5f);
        var reached = ball.CurrentColor;
        Assert.InRange(reached.r, 0.4f, 0.6f);
        ball.FadeFromColor(Color.Black, duration: 1f, holdTime: 0f);
        // No frame has passed since, so a jump to black would show.
        Assert.Equal(reached, ball.CurrentColor);
    }

    /// <summary>
    /// Refills the one shared block, so an earlier result changes with the next read.
    /// </summary>
    private PropertyBlock Worn
    {
        get
        {
            ball.Get<MeshRenderer>().GetPropertyBlock(worn);
            return worn;
        }
    }
}
