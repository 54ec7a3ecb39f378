/*
 * Starts a gate opening through its "Skip" hinge and checks that the goal is reached whether the
 * player waits for the end or leaves early.
 */
using QuillfenVR;

namespace Tidewick.Tests.Progression;

/// <summary>What becomes of a gate that has begun to open.</summary>
public sealed class GateTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly WristbandScannerController scanner;

    public GateTests()
    {
        Resort.Open("DevTools");
        scanner = Find<WristbandScannerController>();
        world.Run(seconds: 0.5f);
        // Moving the hinge to 0 sets the opening off. The half second afterwards leaves it under
        // way, with the goal not yet complete.
        scanner.Transform.Find("Skip").Get<GrabbableHinge>().TweenToNormalizedAxisValue(0f, 0.1f);
        world.Run(seconds: 0.5f);
    }

    private static bool IsOpen => IsDone("TreasureCupboard");

    public void Dispose() => world.Dispose();

    [Fact]
    public void DevelopersOpenItAllTheSame()
    {
        Assert.False(IsOpen);
        world.Run(seconds: 8);
        Assert.Equal((true, false), (IsOpen, scanner.IsActive));
    }

    [Fact]
    public void WhoLeavesDuringTheSpeechHasOpenedIt()
    {
        // The goal is read with no step in between, so switching the scanner off has to complete
        // it at once.
        scanner.SceneObject.SetActive(false);
        Assert.True(IsOpen);
    }
}
