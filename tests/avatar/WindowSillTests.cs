/*
 * Tries out the things around the window of the guest room: the guardsman, the wobbler, the wren
 * and the nightstand's drawer. The constructor opens the Resort, goes to the window and lets 1.5
 * seconds pass, so each test starts with the player standing there and things at rest. The tests
 * then act through the pointer, a played hand pose or direct calls, run the world for a while, and
 * read the result from the scene.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Avatars;

/// <summary>The company in the player's own room: it eats along, stands up again, and comes to the hand.</summary>
public sealed class WindowSillTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;

    public WindowSillTests()
    {
        Resort.Open("Resort");
        rig = Rig;
        world.Step(30);
        world.GoTo("GuestRoom/AtMyWindow");
        world.Run(1.5f);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheGuardsmanEatsWithTheGuest()
    {
        var head = Find<HeadAnimationController>();
        // The face is switched off until it is needed, so the search has to include inactive
        // objects.
        var face = head.GetBelow<SkinnedMeshRenderer>(includeInactive: true);
        Assert.False(face.SceneObject.ActiveInHierarchy);

        var apple = SpawnUtils.SpawnFromTemplate(Assets.Load<WorldItem>("Items/Apple"), rig.Head.Mouth.Transform.Position);
        apple.GetPropertyItem<EdibleItem>().TakeBite(rig.Head.Mouth);
        world.Run(0.2f);
        // Shortly after the bite the mouth is on its way open; two seconds later the meal is over
        // and the face is hidden again.
        Assert.True(face.BlendShapeWeight(face.BlendShapeIndex("Aah")) > 10f);
        world.Run(2f);
        Assert.False(face.SceneObject.ActiveInHierarchy);

        // His hat has him make faces, until he eats again.
        head.GetBelow<GrabbableHinge>().SetSnapIndex(1 + (int)PlayerFacialExpression.OH, suppressEvents: false);
        // The hat's positions are one ahead of the expressions, so OH is reached at its own number
        // plus one. The events must not be suppressed, for they bring the face out, and it is
        // there without a step.
        Assert.Equal(100f, face.BlendShapeWeight(face.BlendShapeIndex("O")));
        Assert.True(face.SceneObject.ActiveInHierarchy);
    }

    [Fact]
    public void TheMouseTurnsHisHat()
    {
        var hat = Find<HeadAnimationController>().GetBelow<GrabbableHinge>();
        world.PointAt(hat.Transform.ToWorldPoint(new(0f, 0.025f, 0f)), 80);
        world.HoldButton(true);
        Assert.True(hat.IsHeld);
        world.PointAt(hat.Transform.ToWorldPoint(new(0.2f, 0.025f, 0f)), 40);
        // Both targets are worked out from the hat as it stands at that moment. It may have turned
        // during the first drag, so this point lies further round and keeps pulling it on.
        world.PointAt(hat.Transform.ToWorldPoint(new(0.3f, 0.025f, 0f)), 40);
        world.HoldButton(false);
        // Gives the released hat time to settle into a position before its index is read.
        world.Step(20);
        Assert.True(hat.CurrentSnapIndex > 0);
    }

    [Fact]
    public void TheWobblerStandsUpAgain()
    {
        var wobbler = Find<OverrideCenterOfMass>();
        wobbler.Get<Body>().SetPose(TeleportManager.Instance.CurrentZone.Position + new Vector3(0f, 0.1f, 0.3f), Quaternion.Euler(0f, 0f, 75f));
        world.Run(7f);
        // Seven seconds after being tipped by 75 degrees it may still sway a little, so up to 12
        // degrees count as standing.
        Assert.InRange(Vector3.Angle(wobbler.Transform.Up, Vector3.Up), 0f, 12f);
    }

    [Fact]
    public void TheWrenSitsOnAnEmptyHandThatCloses()
    {
        var wren = Find<SnapToFocus>();
        var home = wren.Transform.Position;
        // The closed trigger makes the empty hand a place to sit. Opening it again must send the
        // wren back to within a millimetre of where it started.
        Reach("trigger: down", 90);
        Assert.InRange(Vector3.Distance(wren.Transform.Position, rig.Hands[0].Transform.Position), 0f, 0.08f);
        Reach("trigger: up", 90);
        Assert.InRange(Vector3.Distance(wren.Transform.Position, home), 0f, 0.001f);

        void Reach(string fingers, int frames)
        {
            // With two dollar signs only doubled braces insert a value, so the script's single
            // braces stay as they are.
            Play($$"""0: { head: { at: [0 1.5 0] } left: { at: [-.2 1.3 .3] {{fingers}} } }""");
            world.Step(frames);
        }
    }

    [Fact]
    public void CaptionsLieInTheNightstand()
    {
        var drawer = Find<CaptionDrawerController>().Get<GrabbableSlider>();
        // While the drawer is shut its selector can't be found at all, so the knob may only be
        // looked up after opening.
        Assert.Null(drawer.GetBelow<CaptionSelector>());
        drawer.TweenToNormalizedAxisValue(1f, 0.3f);
        world.Run(1f);
        drawer.LockUpper();
        world.Run(0.5f);
        var knob = drawer.GetBelow<CaptionSelector>().GetBelow<GrabbableHinge>();
        Assert.True(knob.Grabbable.Enabled);
        // Events are let through because the language changes in answer to them; the knob is put
        // back to 0 before the drawer shuts.
        knob.SetSnapIndex(2, suppressEvents: false);
        Assert.Equal("ja-JP", CaptionManager.Instance.CurrentCultureCode);
        knob.SetSnapIndex(0, suppressEvents: false);
        drawer.LockLower(suppressEvents: false, suppressSounds: true);
        Assert.Null(drawer.GetBelow<CaptionSelector>());
    }

    [Fact]
    public void WhoLeavesTheNightstandOpenFindsItShutAndItsBoardStandsUpAgain()
    {
        var drawer = Find<CaptionDrawerController>().Get<GrabbableSlider>();
        var board = drawer.Transform.Find("Board");
        drawer.SetNormalizedAxisValue(1f);
        world.Run(2f);
        var standing = board.LocalRotation;
        var room = drawer.Transform.Parent.Parent.Parent.SceneObject;
        // Switching off the object three levels above the drawer stands for leaving the room while
        // the drawer is open.
        room.SetActive(false);
        world.Step(5);
        room.SetActive(true);
        world.Run(2f);
        Assert.True(drawer.IsLowerLocked);
        Assert.False(board.SceneObject.ActiveSelf);
        // The board has to be folded by 40 to 60 degrees. Its local rotation is used, so the
        // drawer's own movement doesn't count.
        Assert.InRange(Quaternion.Angle(standing, board.LocalRotation), 40f, 60f);

        // A second opening shows that the board returns to the same standing pose, to within one
        // degree, and doesn't keep a leftover fold.
        drawer.SetNormalizedAxisValue(1f);
        world.Run(2f);
        Assert.True(board.SceneObject.ActiveSelf);
        Assert.InRange(Quaternion.Angle(standing, board.LocalRotation), 0f, 1f);
    }
}
