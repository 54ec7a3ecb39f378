namespace Tidewick.Tests.Food;

/// <summary>What there is to eat in the lodge.</summary>
public sealed class WarmSnackTests
{
    [Fact]
    public void TheHotDogComesWithItsSausage()
    {
        using var world = new TestWorld();
        Resort.Open("Mountain");
        world.Run(0.5f);
        Assert.True(HotdogBunController.HasWiener(world.FindAt<HotdogBunController>("Lodge").Single().WorldItem));
    }
}
