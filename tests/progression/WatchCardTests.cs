/*
 * Watches the card over the watch through the desktop player's camera, frame by frame. Each test
 * case gets a world of its own, opens the studio, reports keys and mouse moves and then reads the
 * state after each step. FindCard searches anew each time, because the card comes and goes, and
 * its null means that there is nothing to check in that frame.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Progression;

/// <summary>What hovers over the watch, in a picture.</summary>
public sealed class WatchCardTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData(false, false)]
    [InlineData(true, false)] // the player asks for it
    [InlineData(true, true)]
    public void ItIsSeenWholeOrNotAtAll(bool isAskedFor, bool pointsWithThatHand)
    {
        Resort.Open("Studio");
        world.Run(1f);
        if (pointsWithThatHand)
        {
            // The button stays down for one step, so that the game sees it pressed before it is
            // let go.
            Input.Mouse.Report(MouseControl.Right, true);
            world.Step();
            Input.Mouse.Report(MouseControl.Right, false);
        }
        var watch = TidewickWatchManager.Instance.ActiveWatch;
        Input.Keys.Report(Key.Q, isAskedFor);
        LookAround();
        // With no key down, the watch is lifted by code instead, so the same checks cover a card
        // that nobody asked for.
        if (!isAskedFor) watch.LiftIntoView(1f);
        int seen = 0;
        for (int i = 0; i < 400; i++)
        {
            world.Step();
            // The key is down for the first 251 steps. The rest give the card time to go: if it
            // stayed to the end, it would be seen more than 300 times.
            if (i == 250) Input.Keys.Report(Key.Q, false);
            if (FindCard() is not { } card) continue;

            seen++;
            // Two opposite corners stand for the whole card, 0.15 wide and 0.1 high.
            AssertInView(card.ToWorldPoint(new(-0.075f, -0.05f, 0f)));
            AssertInView(card.ToWorldPoint(new(0.075f, 0.05f, 0f)));
            if (Rig.Get<DesktopPlayer>().ShowsWatch) Assert.True(DepthOf(card) < DepthOf(watch.Transform)); // not behind the hand
        }
        // The lower bound keeps the test from passing when no card ever appeared.
        Assert.InRange(seen, 60, 300);
    }

    [Theory]
    [InlineData(false, 2f, 4f)] // seconds
    [InlineData(true, 0.5f, 1.5f)]
    public void AShortPressShowsItForAMomentOrUntilAClick(bool clicks, float least, float most)
    {
        Resort.Open("Studio");
        world.Run(1f);
        world.HoldKey(Key.Q, 0.1f);
        float seen = 0f;
        for (int i = 0; i < 450; i++)
        {
            world.Step();
            // The click is down for five steps, 90 to 94. What is summed below is time, not steps,
            // so the bounds are seconds.
            if (clicks) Input.Mouse.Report(MouseControl.Left, i is >= 90 and < 95);
            if (Rig.Get<DesktopPlayer>().ReadsWatch) seen += Time.Delta;
        }
        Assert.InRange(seen, least, most);
    }

    [Fact]
    public void AWatchThatNobodyAskedForMakesWayForWhatIsBehindIt()
    {
        Resort.Open("Studio");
        world.Run(1f);
        LookAround();
        var player = Rig.Get<DesktopPlayer>();
        TidewickWatchManager.Instance.ActiveWatch.LiftIntoView(20f);
        // Waits 500 steps at most; the assertion after it fails if the watch was still not shown
        // by then.
        for (int i = 0; i < 500 && !player.ShowsWatch; i++) world.Step();
        Assert.True(player.ShowsWatch);
        world.PointAt(Rig.HMDCamera.ViewportToWorld(new(0.2f, 0.2f, 1f)), 45);
        Assert.False(player.ShowsWatch);
    }

    /// <summary>Before that, nothing covers what the place is for.</summary>
    private static void LookAround() => Input.Mouse.ReportMove(default, new Vector2(60f, 0f));

    [Fact]
    public void ItIsReadOverAFullHand()
    {
        Resort.Open("Studio");
        world.Run(1f);
        var watch = TidewickWatchManager.Instance.ActiveWatch;
        Rig.Hands[0].InteractionHandController.GrabGrabbable(SpawnUtils.SpawnFromTemplate<PickupableItem>(Assets.Load<SceneObject>("Items/Apple"), Rig.Hands[0].Transform.Position));
        world.Run(0.2f);
        Assert.False(watch.IsOpen);
        Input.Keys.Report(Key.Q, true);
        world.Run(0.5f);
        Assert.True(watch.IsOpen);
        AssertInView(FindCard().Position);
    }

    /// <summary>
    /// Measured along the camera's own z axis, so the smaller value is nearer to the eye.
    /// </summary>
    private static float DepthOf(Transform thing) => Rig.CameraTransform.ToLocalPoint(thing.Position).z;
    /// <summary>
    /// The card is known by its text: the first one whose parent is named Card, or null.
    /// </summary>
    private static Transform FindCard() =>
        World.Current.Scenes.FindAll<Engine.Text>().FirstOrDefault(static t => t.Transform.Parent is { Name: "Card" })?.Transform.Parent;

    private static void AssertInView(Vector3 corner)
    {
        // A thousandth of slack on either side forgives rounding at the very edge.
        var seen = Rig.HMDCamera.WorldToViewport(corner);
        Assert.InRange(seen.x, -0.001f, 1.001f);
        Assert.InRange(seen.y, -0.001f, 1.001f);
    }
}
