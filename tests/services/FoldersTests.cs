namespace Tidewick.Tests.Services;

public sealed class FoldersTests
{
    /// <summary>A second start would overwrite what the first one saves. Whoever crashes leaves nothing behind that keeps the next one out.</summary>
    [Fact]
    public void OneStartAtATimeKeepsItsFilesThere()
    {
        Assert.True(Folders.TryClaim(out var first));
        Assert.False(Folders.TryClaim(out _));

        first.Dispose();
        Assert.True(Folders.TryClaim(out var next));
        next.Dispose();
    }
}
