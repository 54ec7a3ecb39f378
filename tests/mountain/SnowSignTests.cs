/*
 * Throws snowballs at three signs and checks which of them stand and what they say. Each hit sets
 * off the board's own logic, and the time run after it lets signs sink and rise. A first round
 * fells all three, then the first comes up again with other words and a second round begins.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Mountain;

/// <summary>The signs at the ice hole.</summary>
public sealed class SnowSignTests : IDisposable
{
    private readonly TestWorld world = new();

    public SnowSignTests() => Resort.Open("Mountain");
    public void Dispose() => world.Dispose();

    /// <summary>
    /// Sunken signs may be inactive, so these are included; sorting by name gives the fixed order
    /// that the test counts on.
    /// </summary>
    private static SnowballSignController[] Signs =>
        [.. World.Current.Scenes.FindAll<SnowballSignController>(includeInactive: true).OrderBy(static s => s.Name)];
    private static bool Stands(SnowballSignController sign) => sign.Transform.LocalPosition.y > -0.5f;
    private static string Words(SnowballSignController sign) => sign.GetBelow<Engine.Text>().Value.Replace("\n", " ");

    private void Hit(SnowballSignController sign)
    {
        var board = sign.Transform.Find("Board");
        var ball = SpawnUtils.SpawnFromTemplate<WorldItem>(Assets.Load<SceneObject>("Lookout/Snowball"), board.Position - (board.Forward * 0.4f)).Get<Body>();
        // It has 0.4 to go at a speed of 8, about 0.05 seconds; the rest of the 0.8 is for the
        // sign to react.
        ball.Velocity = board.Forward * 8f;
        world.Run(0.8f);
    }

    [Fact]
    public void TheyFallOneAfterTheOther()
    {
        world.GoTo("Mountain/AtTheIceHole");
        world.Run(0.5f);
        var (first, second, third) = (Signs[0], Signs[1], Signs[2]); // in the order of their names
        Assert.Equal((true, false, false), (Stands(first), Stands(second), Stands(third)));
        Hit(first);
        Assert.Equal((true, "I said NO snowballs"), (Stands(first), Words(first)));
        // With the hit above this makes three, which fell the first sign. The second falls after
        // one.
        Hit(first);
        Hit(first);
        world.Run(1.2f);
        Assert.Equal((false, true, false), (Stands(first), Stands(second), Stands(third)));
        Hit(second);
        Assert.Equal((false, true), (Stands(second), Stands(third)));
        for (int i = 0; i < 3; i++) Hit(third);
        world.Run(2f);
        Assert.True(IsDone("SignsDown"));
        Assert.False(Stands(third));
        world.Run(5f);
        Assert.Equal((true, "Oh no. You again"), (Stands(first), Words(first)));

        for (int i = 0; i < 5; i++) Hit(first);
        Hit(second);
        Assert.Equal((true, "Last warning"), (Stands(third), Words(third)));
    }
}
