/*
 * Tests small tools and trial pieces, each on its own. The first three tests call plain
 * calculations with numbers that can be checked by hand. The others open one place, let it run for
 * a second, then push buttons, move bodies or click as a player would, and read the outcome from
 * texts, positions and materials. All share the world of their instance, which xUnit makes anew
 * for each test and disposes afterwards.
 */
using QuillfenVR;
using QuillfenVRTools;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.DevTools;

public sealed class TrialTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheNearestSpotLiesBetweenTheEnds()
    {
        // On a line from 0 to 2 along x, a point above the middle drops straight down to x = 1,
        // one at x = 9 is held at the end, and one at x = -1 at the start.
        foreach (var (point, nearest) in ((Vector3, Vector3)[])[(new(1f, 5f, 0f), new(1f, 0f, 0f)), (new(9f, 1f, 0f), new(2f, 0f, 0f)), (new(-1f, 0f, 3f), default)])
            Assert.Equal(nearest, MathTest.ProjectPointLineClamped(default, new(2f, 0f, 0f), point));
        // A line without length must give its one point, not the outcome of a division by zero.
        Assert.Equal(Vector3.One, MathTest.ProjectPointLineClamped(Vector3.One, Vector3.One, default));
    }

    [Fact]
    public void AChildMeetsItsTargetFaceToFace()
    {
        var target = new SceneObject("target", null, new(1f, 2f, 3f)).Transform;
        target.Rotation = Quaternion.Euler(20f, 50f, 10f);
        // The child is shifted and turned under a parent that is itself off the origin, so a
        // method that took local values for world values would miss the target.
        var child = new SceneObject("child", new SceneObject("parent", null, Vector3.Left).Transform, Vector3.Up).Transform;
        child.LocalRotation = Quaternion.Euler(0f, 70f, 30f);
        CalculateSyncOffsetTest.OrientParent(target, child);
        // None of the three distances can be negative, so a sum near 0 means that each is: same
        // place, opposite forward, same up.
        Assert.Equal(0f, Vector3.Distance(target.Position, child.Position) + Vector3.Distance(target.Forward, -child.Forward) + Vector3.Distance(target.Up, child.Up), 0.001f);
    }

    [Fact]
    public void MainColorsDiffer()
    {
        Color red = new(1f, 0f, 0f), rosy = new(1f, 0.4f, 0f), blue = new(0f, 0f, 1f), lone = new(0f, 1f, 0f);
        List<Color> samples = [blue, blue, red, red, red, rosy, rosy, lone];
        // Red comes first with three samples although blue opens the list. Rosy has as many as
        // blue but is too near to red, and the single green is left out even though five colours
        // were allowed.
        Assert.Equal([red, blue], ColorAnalysis.Choose(samples, 5));
        Assert.Equal([red], ColorAnalysis.Choose(samples, 1));
    }

    /// <summary>And the one that was open last is open again when the scene has been built anew.</summary>
    [Fact]
    public void EachSizeOfPlayAreaKeepsWhatWasMovedForIt()
    {
        Resort.Open("DevTools/AtTheTrials");
        world.Run(1f);
        var desk = Find<LayoutDesk>().Transform;
        var pin = desk.Find("Pins/One");
        // Local places, since the pin is compared within the desk; the body takes a world
        // position, so the moved one is converted on the way.
        var (usual, moved) = (pin.LocalPosition, pin.LocalPosition + (Vector3.Up * 0.1f));
        Push("Size");
        pin.Get<Body>().Position = pin.Parent.ToWorldPoint(moved);
        Push("Compare");
        Assert.Contains("../One m_LocalPosition", desk.Find("Changes").Get<Engine.Text>().Value);

        var seen = new List<float>();
        // The pin was moved in the second size. The first push goes back to the size it started
        // in, where the pin must stand as usual, and the next returns to the moved one.
        for (int i = 0; i < 2; i++)
        {
            Push("Size");
            seen.Add(pin.LocalPosition.y - usual.y);
        }
        Assert.Equal(0f, seen[0], 0.001f);
        Assert.Equal(0.1f, seen[1], 0.001f);

        // Read before the reload, because the scene's objects are built anew; the desk is looked
        // up afresh afterwards for the same reason.
        string open = SizeOf(desk);
        QuillfenVR.SceneManagement.MultiSceneController.Instance.ReloadSceneGroup();
        world.Run(3f);
        Assert.Equal("SteamVR_2Meter", open);
        world.GoTo("DevTools/AtTheTrials");
        world.Run(1f);
        Assert.Equal(open, SizeOf(Find<LayoutDesk>().Transform));

        void Push(string button) => world.PushIn(desk.Find(button + "/Push").Get<PushableButton>());
        static string SizeOf(Transform desk) => desk.Find("SizeName").Get<Engine.Text>().Value;
    }

    [Fact]
    public void PaintedEyesFollowAndWiden()
    {
        Resort.Open("DevTools/AtTheTrials");
        world.Run(1f);
        var mask = Find<EyeDilate>().Transform.Parent;
        var (pin, left, duck) = (mask.Find("Seen"), mask.Find("Left").Get<Renderer>(), mask.Find("Duck"));
        // A copy of the left eye's texture area: z is followed for the gaze, x for the width of
        // the pupil.
        var before = Shift();
        pin.Get<Body>().Position += mask.Right * 0.3f;
        world.Step(5);
        Assert.InRange(Shift().z - before.z, -1f, -0.05f); // the picture goes back, the pupil along
        Assert.Equal(0f, Vector3.Angle(duck.Forward, pin.Position - duck.Position), 0.5f);

        mask.Find("Dilate/Driver").Get<Body>().Position += mask.Forward * 0.5f;
        world.Step(5);
        Assert.Equal(1.5f, Shift().x, 0.01f);

        Vector4 Shift() => left.Material.GetVector(PropertyName.MainTextureArea);
    }

    [Fact]
    public void ANameOfTheCreditsPassesAndIsGone()
    {
        Resort.Open("DevTools/AtTheTrials");
        world.Run(1f);
        var credits = Find<CreditsTest>().Transform;
        var name = credits.Find("Name");
        world.PushIn(credits.Find("Next/Push").Get<PushableButton>());
        // Taken right after the push, as the name climbs from here: 0.3 to 0.6 m within two
        // seconds, and it is switched off before four are over.
        float low = name.Position.y;
        Assert.True(name.SceneObject.ActiveSelf);
        Assert.StartsWith("The Sun", name.Get<Engine.Text>().Value);
        world.Run(2f);
        Assert.InRange(name.Position.y - low, 0.3f, 0.6f);
        world.Run(2f);
        Assert.False(name.SceneObject.ActiveSelf);
    }

    [Fact]
    public void AnOnlookerComesAtAClickAndIsFlownByKeys()
    {
        Resort.Open("DevTools/AtTheTrials");
        world.Run(1f);
        var onlookers = Find<SpectatorModeLogic>();
        Assert.Empty(World.Current.Scenes.FindAll<SpectatorControllerPilot>());
        var card = Find<SimpleClickableButton>().Get<Engine.Layout>();
        // Twenty units beyond the card's upper corner: a click that misses must start nothing.
        Click(card.Place.Max + (Vector2.One * 20f)); // beside the card
        Assert.False(onlookers.Enabled);
        Click(card.Place.Center);
        var drone = Find<SpectatorControllerPilot>().Transform;
        Assert.True(SpectatorInterfaceController.Instance.IsSpectating);

        // The direction is kept from before the flight; one second with the key held covers 1.5 m
        // along it.
        var (start, ahead) = (drone.Position, drone.Forward);
        world.Press(Key.Insert);
        world.HoldKey(Key.Up, 1f);
        Assert.Equal(1.5f, Vector3.Dot(drone.Position - start, ahead), 0.05f);

        // The same card ends it. The drone is switched off, not destroyed, so it can still be
        // asked here.
        Click(card.Place.Center);
        Assert.Equal((false, false), (drone.SceneObject.ActiveInHierarchy, SpectatorInterfaceController.Instance.IsSpectating));

        void Click(Vector2 place)
        {
            if (Input.Mouse.IsHeld) world.Press(Key.F2); // a click into the world takes it again
            var pixels = new Vector2(Camera.Main.PixelWidth, Camera.Main.PixelHeight);
            // Places on the panel are measured from its middle in panel units, the mouse in pixels
            // from a corner. With a panel 500 high on a screen of 800 by 1000, the place (100, 0)
            // is doubled to (200, 0) and lands at (600, 500).
            Input.Mouse.ReportMove((place * (pixels.y / card.Panel.Size.y)) + (pixels / 2f), default);
            // The pointer has to arrive before the button goes down, or the click would count for
            // its old place.
            world.Step(2);
            world.HoldButton(true);
            world.HoldButton(false);
        }
    }
}
