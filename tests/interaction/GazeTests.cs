/*
 * Checks which of two gaze targets a head is looking at. MakeTarget spawns each target and hooks
 * its begin and end events to the shared heard list. The test then turns, moves and disables the
 * head, running the world after each change of pose, and compares the list with the expected
 * order.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

public sealed class GazeTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly List<string> heard = [];

    public GazeTests() => world.Make<WorldItemTrackingManager>();

    public void Dispose() => world.Dispose();

    /// <summary>A head turns from one thing to another, and steps away from that.</summary>
    [Fact]
    public void AHeadLooksAtOneThingAtATime()
    {
        var head = world.Make<GazeHeadController>("Head");
        var near = MakeTarget("Near", new Vector3(0, 0, 2), reach: 3);
        var aside = MakeTarget("Aside", new Vector3(4, 0, 0), reach: 0);
        world.Run(1);
        Assert.Equal(["Near begins"], heard);
        Assert.True(near.IsCurrentlyGazedUpon(head));

        // Aside has a reach of 0 yet is seen from 4 m, so zero doesn't mean a cutoff at zero
        // metres.
        head.Transform.LookAt(aside.Transform.Position);
        world.Run(0.1f);
        Assert.Equal(["Near begins", "Near ends", "Aside begins"], heard);

        head.Transform.SetPose(new Vector3(0, 0, -2), Quaternion.Identity); // 4 m from what can be seen from 3
        world.Run(0.1f);
        Assert.Equal(["Near begins", "Near ends", "Aside begins", "Aside ends"], heard);

        head.Transform.Position = Vector3.Zero;
        world.Run(0.1f);
        // No frame runs after this: disabling the head must end the gaze within the call.
        head.Enabled = false;
        Assert.Equal(["Near begins", "Near ends"], heard[4..]);
    }

    private GazeTargetController MakeTarget(string name, Vector3 at, float reach)
    {
        // Invariant formatting keeps a decimal point in the reach whatever the machine's culture.
        world.WriteContent($"{name}.template", FormattableString.Invariant($$"""
            SphereCollider: { radius: .2 isTrigger: yes }
            WorldItem: { worldItemData: { itemFullName: {{name}} } }
            GazeTargetController: { worldItem: . gazeCutoffRange: {{reach}} }
            """));
        var target = SpawnUtils.SpawnFromTemplate<GazeTargetController>(Assets.Load<SceneObject>(name), at);
        target.SceneObject.Layer = Layers.GAZE_TRIGGERS_INT;
        target.OnGazeStart += _ => heard.Add($"{name} begins");
        target.OnGazeEnd += _ => heard.Add($"{name} ends");
        return target;
    }
}
