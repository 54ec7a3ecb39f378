/*
 * Checks how a zone's drone views are written to a text file and read back. A block is the zone's
 * name and four lines, each a view or a dash. The constructor sets up an environment and a zone
 * that is moved and turned, so that positions relative to the zone can't be mistaken for those in
 * the world. Each test writes or saves a file, generates the views from it under parent and asks
 * the environment for those of the zone.
 */
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Spectators;

/// <summary>The text file in which a scene's views are laid out.</summary>
public sealed class DroneViewFileTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// A name of its own for each test, so that tests running side by side don't share a file.
    /// </summary>
    private readonly string file = Path.Combine(Folders.Temporary, $"views-{Guid.NewGuid():N}.txt");
    private readonly SpectatorDroneEnvironment environment;
    private readonly TeleportZone zone;
    private readonly Transform parent = new SceneObject("Views").Transform;

    public DroneViewFileTests()
    {
        environment = new SceneObject("Environment").Add<SpectatorDroneEnvironment>();
        zone = new SceneObject("Zone").Add<TeleportZone>();
        zone.TeleportZoneData = Assets.Load<TeleportZoneData>("Square/AtTheQuay");
        zone.Transform.SetPose(new Vector3(10f, 0f, 0f), Quaternion.Euler(0f, 90f, 0f));
    }

    public void Dispose()
    {
        // Deleting a file that was never written does no harm, so this also holds for a test that
        // failed early.
        File.Delete(file);
        world.Dispose();
    }

    [Fact]
    public void KeepsTheViewsOfEachZone()
    {
        environment.CreateNewView(zone, new Vector3(1.5f, 2f, -0.25f), Quaternion.Euler(20f, -90f, 0f), 60f);
        environment.CreateNewView(zone, Vector3.Up, Quaternion.Identity, 45f);
        environment.SaveViewsToFile(file);
        // A view is its position in the zone, then yaw, pitch and field of view. Yaw is written
        // from 0 up, so -90 becomes 270.
        Assert.Equal(["AtTheQuay", "1.50 2.00 -0.25 270 20 60", "0.00 1.00 0.00 0 0 45", "-", "-"], File.ReadAllLines(file));

        environment.GenerateViewsFromFile(file, parent);
        var views = environment.GetZoneViews(zone.TeleportZoneData);
        // Reading replaces the two views made above and fills up to four; a dash becomes a view
        // with the default angle of 70.
        Assert.Equal(["DroneView_AtTheQuay_0", "DroneView_AtTheQuay_1", "DroneView_AtTheQuay_2", "DroneView_AtTheQuay_3"], views.Select(static v => v.Name));
        Assert.Equal([60f, 45f, 70f, 70f], views.Select(static v => v.FieldOfView));
        Assert.All(views, v => Assert.Equal(parent, v.Transform.Parent));
        Assert.InRange(Vector3.Distance(zone.Transform.ToWorldPoint(new Vector3(1.5f, 2f, -0.25f)), views[0].Transform.Position), 0f, 0.001f);
    }

    [Theory]
    [InlineData("AtTheQuay\n1,5 2 0 0 0 50\n-\n-\n-", 4, 50f)] // written where numbers have a comma
    [InlineData("Nowhere\n1 2 3 0 0 50\n-\n-\n-", 4, 70f)]
    [InlineData("AtTheQuay\n1 2 3 0 0 50", 4, 70f)] // the rest is missing
    public void ReadsWhatItCan(string text, int count, float fieldOfViewOfFirst)
    {
        File.WriteAllText(file, text);
        environment.GenerateViewsFromFile(file, parent);
        var views = environment.GetZoneViews(zone.TeleportZoneData);
        Assert.Equal(count, views.Count);
        // 70 shows that the file's 50 wasn't used: a block for another zone or one that is cut
        // short leaves this zone with four default views.
        Assert.Equal(fieldOfViewOfFirst, views[0].FieldOfView);
    }

    [Fact]
    public void StopsAtALineThatIsNoView()
    {
        File.WriteAllText(file, "AtTheQuay\n1 2 3 0 0 50\n1 2\n-\n-");
        environment.GenerateViewsFromFile(file, parent);
        world.ExpectError("should have six numbers");
        // The view before the faulty line is kept, and here nothing is filled up to four.
        Assert.Single(environment.GetZoneViews(zone.TeleportZoneData));
    }
}
