/*
 * Gives the posting tests a world, a local feed server and a temporary folder, and points the
 * program's static settings at them. The old settings are kept in fields and put back in Dispose,
 * since statics outlive a single test.
 */
using QuillfenVR;

namespace Tidewick.Tests.Photos;

/// <summary>A player whose photos go to a server and a folder of the test's own.</summary>
public abstract class PostingTests : IDisposable
{
    /// <summary>
    /// Field initializers run before the constructor's body, so these still catch the values that
    /// it then replaces.
    /// </summary>
    private readonly string pictures = Folders.Pictures, persistent = Folders.Persistent;
    private readonly Action<System.Diagnostics.ProcessStartInfo> starter = Desktop.Starter;

    private protected readonly TestWorld world = new();
    private protected readonly FeedServer server = new();
    private protected readonly string folder = Directory.CreateTempSubdirectory("tidewick-posts").FullName;

    protected PostingTests()
    {
        Folders.Pictures = Folders.Persistent = folder;
        // Whatever asks the desktop to start a process during a test starts nothing.
        Desktop.Starter = static _ => { };
    }

    public void Dispose()
    {
        // The world and the server end first, so that neither is still using the folder when it is
        // deleted last.
        world.Dispose();
        server.Dispose();
        Desktop.Starter = starter;
        (Folders.Pictures, Folders.Persistent) = (pictures, persistent);
        Directory.Delete(folder, recursive: true);
        GC.SuppressFinalize(this);
    }

    private protected void SetUpFeed() =>
        File.WriteAllText(Path.Combine(folder, "feed.txt"), $"name: Test api: \"{server.Address}\" upload: \"{server.Address}\" key: k secret: s");

    private protected static void Insert(Component station, string slot)
    {
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(station.Transform.Position + Vector3.Up, Quaternion.Identity).Get<CameraPicture>();
        // Gives the photo a picture of its own before it is attached, so there is something to
        // post or keep.
        photo.CreateDynamic(station.Transform.Position + (Vector3.Up * 2f), Quaternion.Identity, 58f);
        Assert.NotNull(photo.Get<AttachItem>().ForceAttachTo(station.Transform.Find(slot).Get<AttachPoint>(), playEffects: false, mute: true));
    }
}
