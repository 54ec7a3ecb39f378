/*
 * Checks what the size of the player's room changes: the warning at its edge, the choice of a
 * layout, where a table stands, and the bounds of a teleport zone. It also checks how layouts
 * apply placements and saved attributes. Some tests open a real scene, others build bare
 * SceneObjects, and the Layout helper writes and loads small layout assets for them.
 */
using PSC;
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Platform;

public sealed class PlaySpaceTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void TheViewDarkensAtTheEdgeOfTheRoom()
    {
        Resort.Open("Resort");
        var rig = Rig;
        var warning = rig.AllBelow<PlaySpaceWarningDisplay>().Single();
        var shown = new List<bool>();
        warning.OnPlaySpaceWarningWillAppear += _ => shown.Add(true);
        warning.OnPlaySpaceWarningWillDisappear += _ => shown.Add(false);
        Room.DefaultLayoutToLoad = Layout(2, 2);
        // Where the head is, and how much of the view is covered.
        foreach (var (x, z, cover) in ((float, float, float)[])[(3, 0, 0), (0, 0, 0), (0.85f, 0, 0.24f), (0, 0.75f, 0.24f), (0, -0.75f, 0), (1.5f, 0, 0.96f), (0, 0, 0)])
        {
            // The room is 2 by 2 metres around the origin, so its edges are at 1. At x = 0.85 the
            // view is covered by 0.24, at 1.5 by 0.96. Being 0.75 forward warns, but 0.75 back
            // doesn't.
            Input.Headset.Mover = h => h.Head.Report(new Vector3(x, 1.6f, z), Quaternion.Identity);
            world.Step(3);
            Assert.Equal(cover, rig.ScreenFader.ScreenFadeVisualController.FadeColor.a, 0.01f);
        }
        // The first point is outside the room, yet nothing shows before the head has been inside.
        // The warning then appears at the third point, stays through the fourth, ends at the
        // fifth, and comes and goes once more.
        Assert.Equal([true, false, true, false], shown);
    }

    [Theory] // a measured area; the widest layout that fits, or else the smallest
    [InlineData(3.5f, 3.2f, 3, 3)]
    [InlineData(1.5f, 1.5f, 2, 2)]
    [InlineData(3f, 2.5f, 3, 2)]
    public void ALayoutFitsTheRoom(float width, float depth, float layoutWidth, float layoutDepth)
    {
        LayoutConfiguration[] layouts = [Layout(2, 2), Layout(3, 2), Layout(3, 3), Layout(4, 4)];
        // For 1.5 by 1.5 nothing fits, the first call gives null and the smallest layout is taken.
        // For 3 by 2.5 the 3 by 3 is too deep, which leaves 3 by 2; where both fit, the deeper one
        // wins.
        var chosen = PlaySpaceSizeUtilities.GetLargestLayoutBasedOnLargestXSize(layouts, width, depth) ?? PlaySpaceSizeUtilities.GetSmallestLayoutBasedonSmallestXSize(layouts);
        Assert.Equal(new Vector2(layoutWidth, layoutDepth), chosen.SizeInMeters);
    }

    [Theory] // metres of the player's room; 0 for who has a mouse
    [InlineData(2f, -0.95f)]
    [InlineData(3.2f, -1.15f)]
    [InlineData(0f, -1.15f)]
    public void TheWeatherTowerFitsASmallRoom(float room, float x)
    {
        // The area is set before the task reads it, and the task runs before the scene opens. An
        // area of 0 gives the same place as 3.2 metres, not that of a small room.
        Input.Headset.PlayArea = new(room, room);
        var step = Assets.Load<EngineXRSelectPlayspace_LoadTask>("Loading/PlaySpace");
        step.DoTask();
        Resort.Open("Overlook");
        world.Run(1f);
        // Only a table directly below a root object counts, and there must be exactly one.
        var table = World.Current.Scenes.FindAll<Transform>().Single(static t => t.Name == "Table" && t.Parent.Parent is null);
        Assert.Equal(x, table.LocalPosition.x, 0.001f);
    }

    [Fact]
    public void ALayoutInTwoStepsLeavesAloneWhatSwitchesItself()
    {
        var thing = new SceneObject("Thing");
        world.WriteContent("Small.asset", "LayoutConfiguration: { m_SizeInMeters: [2 2] }");
        var layout = new PSC.Layout(Assets.Load<LayoutConfiguration>("Small"));
        layout.Placements.Add(new Placement(thing.Transform)); // on
        // The placement was taken at the origin with the object on. Phase one undoes this move,
        // but phase two must not undo the switching off that comes between the phases.
        thing.Transform.Position = Vector3.Up;
        layout.LoadPhaseOne();
        Assert.Equal(Vector3.Zero, thing.Transform.Position);
        thing.SetActive(false);
        layout.LoadPhaseTwo();
        Assert.False(thing.ActiveSelf);
    }

    [Fact]
    public void ALayoutLeavesOutWhatItsSavedOptionsSay()
    {
        SceneObject stays = new("Stays"), goes = new("Goes"), rests = new("Rests");
        var layout = new PSC.Layout();
        layout.GetRecordableAttributes(goes.Transform).removeFromLayout = true;
        layout.GetRecordableAttributes(stays.Transform).removeFromLayout = false;
        layout.GetRecordableAttributes(rests.Transform).makeStatic = StaticTypeWhenBaked.CompletelyStatic;
        Assert.True(layout.HasPendingAttributeChanges);
        // Pending attributes have no effect on Apply until they are saved, so nothing is doomed
        // yet.
        layout.Apply();
        Assert.False(goes.IsDoomed);

        layout.SavePendingAttributes();
        Assert.False(layout.HasPendingAttributeChanges);
        Assert.Null(layout.GetExistingAttributes(stays.Transform)); // nothing to say of it
        layout.Apply();
        Assert.Equal((false, true, false, true), (stays.IsDoomed, goes.IsDoomed, stays.IsStatic, rests.IsStatic));

        // The step lets the doomed object go, so that the check afterwards drops its record and
        // keeps the one of the object that remains.
        world.Step();
        layout.VerifyPlacementsAndAttributes();
        Assert.Equal((true, false), (layout.GetExistingAttributes(goes.Transform) is null, layout.GetExistingAttributes(rests.Transform) is null));
    }

    [Fact]
    public void TheRoomOfAZoneStandsOnItsFloor()
    {
        var zone = new SceneObject("Zone").Add<TeleportZone>();
        // The bounds are centred on the zone sideways, from 0 to 2.4 and 0 to 1.8, but upwards
        // they start at its height: from 2 to 4.5, not around 2.
        zone.Transform.Position = new Vector3(1.2f, 2f, 0.9f);
        var room = zone.GetWorldSpaceBounds();
        Assert.Equal((new Vector3(0f, 2f, 0f), new Vector3(2.4f, 4.5f, 1.8f)), (room.Min, room.Max));
    }

    private LayoutConfiguration Layout(int width, int depth)
    {
        // The size is part of the name, so different sizes don't overwrite each other: 3 and 2
        // give Room3x2.asset with [3 2].
        string name = $"Room{width}x{depth}";
        world.WriteContent(name + ".asset", $"LayoutConfiguration: {{ m_SizeInMeters: [{width} {depth}] }}");
        return Assets.Load<LayoutConfiguration>(name);
    }
}
