/*
 * Tests the dance game from its parts to a whole song: reading steps from text, judging one hand,
 * dancing with mouse and keys, and starting or leaving a song. The song test looks at the tiles at
 * each step and lets Strike turn the pose of the one that is due into input.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Sports;

/// <summary>Poses in time with a song.</summary>
public sealed class DanceTests
{
    /// <summary>
    /// The expected text names the left hand before the right, with a dash for an empty pose. The
    /// row "1 2 - 66" thus holds three poses: Raised with Lowered, a rest, then OutStretched with
    /// Stretched.
    /// </summary>
    [Theory]
    [InlineData("1 2 - 66", "Raised Lowered, -, OutStretched Stretched")]
    [InlineData("17\n0 3-4", "Stretched OutStretched, -")]
    [InlineData("61", "Stretched OutStretched")]
    public void ReadsSteps(string level, string expected) =>
        Assert.Equal(
            expected,
            string.Join(
                ", ",
                DanceStationController.ParseStringToDancePoses(level).Select(static p => p.isEmpty ? "-" : $"{p.LeftHandPose} {p.RightHandPose}")));

    /// <summary>
    /// The hand is given as outwards and up, with 1 ahead in each row. At 0.2 outwards it counts as
    /// Stretched even 1 below, but not as OutStretched at height 0.
    /// </summary>
    [Theory]
    [InlineData(DanceHandPose.Raised, 0.1f, 0.15f, true)]
    [InlineData(DanceHandPose.Raised, 0.3f, 0.1f, false)]
    [InlineData(DanceHandPose.Lowered, 0.1f, -0.2f, false)]
    [InlineData(DanceHandPose.BesideHead, 0.1f, 0f, true)]
    [InlineData(DanceHandPose.AboveHead, -0.2f, 0.05f, true)]
    [InlineData(DanceHandPose.BelowHead, 0.25f, -0.3f, false)]
    [InlineData(DanceHandPose.Stretched, 0.2f, -1f, true)]
    [InlineData(DanceHandPose.OutStretched, 0.2f, 0f, false)]
    public void JudgesAHand(DanceHandPose pose, float outwards, float up, bool expected) =>
        Assert.Equal(expected, DanceStationController.EvaluateHandPose(pose, new(outwards, up, 1f)));

    [Fact]
    public void MouseAndKeysDance()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheDance");
        var floor = Find<DanceStationController>();
        var tiles = floor.AllBelow<DancePoseTileController>().ToArray();
        world.Press(Find<PushableButton>("DanceButton"));
        Assert.True(floor.IsPlayingMusic);

        int most = 0;
        // At most 90 * 75 = 6750 steps, so a song without an end fails instead of hanging.
        for (int i = 0; i < 90 * 75 && floor.IsPlayingMusic; i++)
        {
            // A tile is due while its height lies between -0.3 and 0.1 and it has not been met. Of
            // several the highest goes first, 0.05 before -0.2 for instance.
            var due = tiles.Where(static t => t.Pose is not null && t.Transform.LocalPosition.y is > -0.3f and < 0.1f && !t.IsCorrect);
            if (due.MaxBy(static t => t.Transform.LocalPosition.y) is { } next) Strike(next.Pose);
            world.Step();
            most = Math.Max(most, floor.Score);
        }
        Assert.False(floor.IsPlayingMusic, "the song never ends");
        Assert.InRange(most, 20000, 100000); // hardly any was missed
        Assert.True(IsDone("SongDanced"));
        Assert.All(World.Current.Scenes.FindAll<MemoryTrophy>(), static t => Assert.Equal("SongDanced", t.GoalData.Name));

        // The player's own feet again.
        var before = Rig.CameraTransform.Position;
        world.HoldKey(Key.S, 0.3f);
        Assert.NotInRange(Vector3.Distance(before, Rig.CameraTransform.Position), 0f, 0.05f);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhicheverHandStartsTheSongBothAreInThePicture(bool isLeft)
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheDance");
        if (isLeft)
        {
            Input.Mouse.Report(MouseControl.Right, true);
            world.Step(3);
            Input.Mouse.Report(MouseControl.Right, false);
        }
        world.Press(Find<PushableButton>("DanceButton"));
        world.Run(1.5f);
        Assert.InRange(SeenAt(0), 0.1f, 0.4f);
        Assert.InRange(SeenAt(1), 0.6f, 0.9f);

        static float SeenAt(int hand) => Rig.HMDCamera.WorldToViewport(Rig.Hands[hand].InteractionHandController.GetGrabPointPos()).x;
    }

    [Fact]
    public void WhoLeavesInTheMiddleBeginsAgainWithOnePush()
    {
        using var world = new TestWorld();
        Resort.Open("Sports");
        world.GoTo("Sports/AtTheDance");
        var floor = Find<DanceStationController>();
        // The second round is the proof: after leaving in mid-song, a single push must start the
        // music again.
        for (int i = 0; i < 2; i++)
        {
            world.Press(Find<PushableButton>("DanceButton"));
            world.Run(3f);
            Assert.True(floor.IsPlayingMusic, $"{i}");
            world.GoTo("Square/AtTheFountain");
            world.Run(1f);
            Assert.False(floor.IsPlayingMusic);
            world.GoTo("Sports/AtTheDance");
        }
    }

    /// <summary>The mouse leads the right hand, and the keys lead the left one where it does something else.</summary>
    private static void Strike(DancePose pose)
    {
        var player = Rig.Get<DesktopPlayer>();
        var wanted = new Vector2(0.5f, HeightOf(pose.RightHandPose));
        // Worked out anew from where the pointer is, so errors do not add up. From height 0 to
        // Raised at 0.5 the move is 0.5 * 60 = 30.
        Input.Mouse.ReportMove(default, (wanted - player.Pointer) * 60f);
        bool isAlone = pose.LeftHandPose != pose.RightHandPose;
        // The three keys are reported at each call, up as well as down, so the last pose's key is
        // let go. If both hands want the same pose, none is pressed.
        Input.Keys.Report(Key.W, isAlone && pose.LeftHandPose == DanceHandPose.Raised);
        Input.Keys.Report(Key.S, isAlone && pose.LeftHandPose == DanceHandPose.Lowered);
        Input.Keys.Report(Key.A, isAlone && pose.LeftHandPose == DanceHandPose.BesideHead);
    }

    private static float HeightOf(DanceHandPose pose) => pose switch { DanceHandPose.Raised => 0.5f, DanceHandPose.Lowered => -0.53f, _ => 0f };
}
