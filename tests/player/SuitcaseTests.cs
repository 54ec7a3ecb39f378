/*
 * Checks the suitcase that answers the menu key in the empty scene, where the backpack doesn't:
 * how it comes and goes, where it fits, and what happens to a photo laid into it. Open loads a
 * scene and lets a second pass. For the feed, the server is set up before the scene opens and the
 * login follows, since the session is made with the scene's suitcase.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;
using Tidewick.Tests.Photos;

namespace Tidewick.Tests.Player;

/// <summary>What has the way home in the empty space of the lighthouse.</summary>
public sealed class SuitcaseTests : PostingTests
{
    private static MenuSuitcaseController Suitcase => MenuSuitcaseManager.Instance.MenuSuitcase;
    private static string Says => Suitcase.Transform.Find("Contents/Case/Lid/Share").Get<Engine.Text>().Value;
    /// <summary>
    /// Any fade at all counts as dark, so the picture is clear only once the fader is back at zero.
    /// </summary>
    private static bool IsDark => Rig.ScreenFader.CurrentAlpha > 0f;

    private void Open(string place)
    {
        Resort.Open(place);
        world.Run(seconds: 1);
    }

    [Fact]
    public void TheKeyBringsItWhereTheBackpackIsNot()
    {
        Open("Void");
        world.Press(Key.Escape);
        world.Run(0.5f);
        Assert.True(Suitcase.IsDeployed && DesktopPlayer.HasPaused);
        var quit = Suitcase.GetBelow<QuitButton>().Transform.Find("Quit").Position;
        Assert.InRange(Vector3.Angle(quit - Rig.CameraTransform.Position, Rig.CameraTransform.Forward), 0f, 20f);

        world.Press(Key.Escape);
        world.Step(5);
        Assert.False(Suitcase.SceneObject.ActiveSelf || DesktopPlayer.HasPaused);

        var (eyes, ahead) = (Rig.CameraTransform.Position, Rig.CameraTransform.Forward);
        // The star hangs 0.45 straight ahead of the eyes, in the way of the suitcase.
        Find<PickupableItem>("Star1").Rigidbody.SetPose(eyes + (ahead * 0.45f), Quaternion.Identity);
        world.Press(Key.Escape);
        Assert.True(Suitcase.IsSeenFrom(eyes) && Suitcase.CheckIsClearToDeploy()); // it comes beside what hangs there
        // Leaving by teleport has to put the suitcase away and end the pause without a key press.
        // At the square the same key then brings the backpack.
        TeleportManager.Instance.Teleport(Find<TeleportZone>("ToTheSquare"), instant: false);
        world.Run(4f);
        Assert.False(Suitcase.SceneObject.ActiveSelf || DesktopPlayer.HasPaused);
        world.Press(Key.Escape);
        Assert.True(BackpackShoulderZone.LastAwokenShoulderZone.Backpack.IsDeployed);
        Assert.False(Suitcase.SceneObject.ActiveSelf);
    }

    /// <summary>Where the hand is that holds the menu button, and whether the suitcase stays there.</summary>
    [Theory]
    [InlineData("0 1.5 .4", true)]
    [InlineData("0 .1 .4", false)] // half in the floor
    public void TheMenuButtonLeavesItWhereThereIsRoom(string hand, bool fits)
    {
        Open("Void");
        Press("down", 5);
        Press("up", 5);
        Assert.False(Suitcase.SceneObject.ActiveSelf); // too short
        Press("down", 30);
        Assert.True(Suitcase.SceneObject.ActiveSelf);
        // While the button is held the suitcase is only shown. Letting go decides whether it
        // stays, and that depends on the room around the hand.
        Assert.False(Suitcase.IsDeployed);
        Press("up", 5);
        Assert.Equal(fits, Suitcase.IsDeployed);
        if (!fits) return;

        // The press that puts it away doesn't bring it back.
        Press("down", 60);
        Press("up", 5);
        Assert.False(Suitcase.SceneObject.ActiveSelf);

        void Press(string menu, int frames)
        {
            // With two dollar signs single braces are plain text and only double ones are filled
            // in, so the first case reads "at: [0 1.5 .4]".
            Play($$"""0: { head: { at: [0 1.6 0] } left: { at: [{{hand}}] menu: {{menu}} } }""");
            world.Step(frames);
        }
    }

    /// <summary>Whatever becomes of the photo, the player sees again.</summary>
    [Theory]
    [InlineData("nobody is logged in", 1, 4, "Kept in\nPictures/Tidewick")]
    [InlineData("the feed takes it", 1, 6, "Posted!")]
    [InlineData("the feed never answers", 30, 33, "Lay a photo here\nto share it")]
    public void APhotoIsShared(string how, float darkAfter, float clearAfter, string says)
    {
        if (how.Contains("feed")) SetUpFeed();
        Open("Void");
        if (how.Contains("feed")) LogIn();
        // Set after the login, and for the upload alone, so that logging in still gets its
        // answers.
        if (how.Contains("never")) server.Answers["/1.1/media/upload.json"] = default;
        world.Press(Key.Escape);
        Insert(Suitcase, "Contents/Case/Photo");
        world.Run(darkAfter);
        Assert.True(IsDark);
        // The picture must clear within the difference of the two times: an upload without an
        // answer is still dark after 30 seconds and has 3 more. If time runs out, the assertion
        // below the loop fails.
        for (float end = Time.RealNow + clearAfter - darkAfter; IsDark && Time.RealNow < end;)
        {
            world.Step();
            if (!how.Contains("never")) Thread.Sleep(2); // the server and the disk work by the clock on the wall
        }
        Assert.False(IsDark);
        WaitFor(() => Says == says);
        if (!how.Contains("feed")) world.ExpectError("nobody is logged in");
    }

    private void WaitFor(Func<bool> reached)
    {
        world.WaitFor(reached);
        // Asked once more, so that a wait that ended in vain fails and reports what the lid says
        // instead.
        Assert.True(reached(), Says);
    }

    private void LogIn()
    {
        var session = new FeedSession(Suitcase);
        // The suitcase is active only for the login. It's hidden again afterwards, so that the
        // test's own Escape brings it out and doesn't put it away.
        Suitcase.SceneObject.SetActive(true);
        session.AskForPIN(static _ => { });
        // The PIN may only be entered once the request for it has finished.
        WaitFor(() => !session.IsBusy);
        session.EnterPIN("1234567", static _ => { });
        WaitFor(() => session.IsLoggedIn);
        Suitcase.SceneObject.SetActive(false);
    }
}
