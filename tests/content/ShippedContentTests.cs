namespace Tidewick.Tests.Content;

public sealed class ShippedContentTests
{
    /// <summary>A wrong name somewhere in <c>content/</c> is found here, and not by the guest who first goes there.</summary>
    [Fact]
    public void EverythingLoadsWithoutAFault()
    {
        using var world = new TestWorld(); // which fails on any error that is logged
        Assert.True(Assets.CheckAll() > 1000);
    }
}
