/*
 * Drives the mailbox through its three destinations: saving to disk, posting to a feed and showing
 * photos where they are. A test picks one with OpenWith, puts photos in with Insert, raises the
 * flag to send and then waits for the text on the mailbox or the state of its lid and flag.
 * Picture and settings folders point to a temporary folder, and programs to be started are only
 * noted in a list. These are static settings, so Dispose puts them back. Posting talks to a local
 * FeedServer through the window below the mailbox, with typed keys and mouse clicks.
 */
using QuillfenVR;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Photos;

/// <summary>The mailbox in the Square, which sends photos away.</summary>
public sealed class MailboxTests : IDisposable
{
    /// <summary>
    /// Snap positions of the dial, as OpenWith passes them to SetSnapIndex.
    /// </summary>
    private const int Save = 0, Feed = 2, Show = 3;

    private readonly TestWorld world = new();
    /// <summary>
    /// Kept from before the constructor replaces them, for Dispose to restore.
    /// </summary>
    private readonly string pictures = Folders.Pictures, persistent = Folders.Persistent;
    private readonly string folder = Directory.CreateTempSubdirectory("tidewick-pictures").FullName;
    private readonly Action<System.Diagnostics.ProcessStartInfo> starter = Desktop.Starter;
    private readonly List<string> opened = [];
    private SocialMediaMailbox mailbox;

    public MailboxTests()
    {
        // Both share one folder, so feed.txt and the saved pictures end up side by side. The tests
        // open the Square only later, in OpenWith, when this is already in place.
        Folders.Pictures = Folders.Persistent = folder;
        Desktop.Starter = start => opened.Add(start.FileName);
    }

    public void Dispose()
    {
        // The world ends first, while its folders still exist. The folder is deleted last, when
        // nothing points to it any more.
        world.Dispose();
        Desktop.Starter = starter;
        (Folders.Pictures, Folders.Persistent) = (pictures, persistent);
        Directory.Delete(folder, recursive: true);
    }

    private string Says => mailbox.SubTitleLabel.Value;
    private FeedWindow Window => mailbox.GetBelow<FeedWindow>();

    /// <summary>
    /// Must run before any other helper, since it sets the mailbox they use. Files the mailbox
    /// should find, such as feed.txt, have to be written before it.
    /// </summary>
    private void OpenWith(int destination)
    {
        Resort.Open("Square");
        mailbox = Find<SocialMediaMailbox>();
        world.Step(5);
        // The events are wanted: through them the mailbox learns of the new destination.
        mailbox.Transform.Find("Dial").Get<GrabbableHinge>().SetSnapIndex(destination, suppressEvents: false);
        world.Step(2);
    }

    /// <summary>
    /// The slot is Left, Middle or Right. The assertion stops the test here if the slot refuses the
    /// photo, instead of at a puzzling wait later.
    /// </summary>
    private CameraPicture Insert(string slot)
    {
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(mailbox.Transform.Position + Vector3.Up, Quaternion.Identity).Get<CameraPicture>();
        photo.CreateDynamic(mailbox.Transform.Position + (Vector3.Up * 2f), Quaternion.Identity, 58f);
        Assert.NotNull(photo.Get<AttachItem>().ForceAttachTo(mailbox.Transform.Find("Slope/" + slot).Get<AttachPoint>(), playEffects: false, mute: true));
        return photo;
    }

    private void RaiseFlag()
    {
        mailbox.FlagHinge.SetNormalizedAxisValue(1f);
        mailbox.FlagHinge.LockUpper();
    }

    /// <summary>
    /// The assertion repeats the condition after the wait and gives the mailbox's current text as
    /// the message, which usually tells what it was doing instead.
    /// </summary>
    private void WaitFor(Func<bool> reached)
    {
        world.WaitFor(reached);
        Assert.True(reached(), Says);
    }

    [Fact]
    public void SavesPhotosAndOpensForMore()
    {
        OpenWith(Save);
        RaiseFlag();
        world.Run(1f);
        Assert.True(mailbox.FlagHinge.NormalizedAxisValue < 0.1f); // nothing to send
        Assert.True(mailbox.LidHinge.NormalizedAxisValue > 0.9f);

        CameraPicture[] photos = [Insert("Left"), Insert("Right")];
        RaiseFlag();
        WaitFor(() => Says == "2 pictures saved to disk!");
        // The question mark stands for one character, so only names that end in an underscore and
        // a single character before the extension are counted.
        var files = Directory.GetFiles(Path.Combine(folder, "Tidewick"), "*_?.png");
        Assert.Equal(2, files.Length);
        Assert.Equal((900, 600), Size(Texture.FromPng(File.ReadAllBytes(files[0]))));
        world.Run(1f);
        // Once saved, the photos are destroyed and so convert to false.
        Assert.All(photos, static p => Assert.False(p));
        Assert.True(mailbox.LidHinge.NormalizedAxisValue > 0.9f);
        // One start for both photos together, not one for each.
        Assert.Single(opened);
    }

    private static (int, int) Size(Texture picture) => (picture.Width, picture.Height);

    [Fact]
    public void KeepsPhotosThatTheDiskRefuses()
    {
        // A file with that name keeps a directory of the same name from being created, so saving
        // fails on any system.
        File.WriteAllText(Path.Combine(folder, "Tidewick"), "in the way of the folder");
        OpenWith(Save);
        var photo = Insert("Left");
        RaiseFlag();
        WaitFor(() => Says.StartsWith("The disk", StringComparison.Ordinal));
        Assert.True(photo.Get<AttachItem>().HasParent);
    }

    [Fact]
    public void ShowsPhotosWhereTheyAre()
    {
        OpenWith(Show);
        var photo = Insert("Left");
        RaiseFlag();
        world.Run(1.5f);
        // Showing leaves the photo in its slot, while saving to disk destroys it.
        Assert.True(photo.Get<AttachItem>().HasParent);
        Assert.True(mailbox.LidHinge.NormalizedAxisValue > 0.9f && mailbox.FlagHinge.NormalizedAxisValue < 0.1f);
    }

    [Fact]
    public void PostcardsGoHome()
    {
        OpenWith(Show);
        // The dial is set to showing, which leaves photos alone, yet a postcard is sent off and
        // destroyed.
        var card = Assets.Load<SceneObject>("Photos/Postcard").Copy(mailbox.Transform.Position + Vector3.Up, Quaternion.Identity);
        Assert.NotNull(card.Get<AttachItem>().ForceAttachTo(mailbox.Transform.Find("Slope/Left").Get<AttachPoint>(), playEffects: false, mute: true));
        RaiseFlag();
        world.Run(1.5f);
        Assert.False(card);
        Assert.Equal("Your postcard is on its way home!", Says);
        Assert.True(mailbox.LidHinge.NormalizedAxisValue > 0.9f);
    }

    [Fact]
    public void SavesForWhoHasNoFeed()
    {
        OpenWith(Feed);
        // There is no feed.txt in the fresh folder, so the feed falls back to saving on disk.
        Assert.StartsWith("No feed is set up", Says);
        Insert("Middle");
        RaiseFlag();
        WaitFor(() => Says == "Picture saved to disk!");
    }

    [Fact]
    public void LogsInAndPosts()
    {
        using var server = new FeedServer();
        File.WriteAllText(Path.Combine(folder, "feed.txt"), $"name: Test api: \"{server.Address}\" upload: \"{server.Address}/\" key: k secret: s");
        OpenWith(Feed);
        Assert.Equal("Grab Handle to Login", Says);
        Assert.True(mailbox.LidHinge.IsRestricted);

        var hand = Rig.Hands[1].InteractionHandController;
        // Grabbing the handle starts the login: a page is opened, which the starter only notes,
        // and then the window asks for the PIN.
        hand.GrabGrabbable(mailbox.LidHinge.Grabbable);
        WaitFor(() => opened.Count == 1);
        WaitFor(() => Panel.WantsMouse);
        // A wrong PIN comes first, to see that the window reports it and lets one try again.
        Type("7654321\n");
        WaitFor(() => Window.Transform.Find("PIN/Fault").Get<Label>().Text.StartsWith("Authorization failed", StringComparison.Ordinal));
        Window.Transform.Find("PIN/Entry/PIN").Get<TextField>().Focus();
        // Seven backspaces clear the seven digits of the first try before the right ones are
        // typed.
        Type("\b\b\b\b\b\b\b1234567\n");
        WaitFor(() => Says == "guest");
        Assert.False(mailbox.LidHinge.IsRestricted);

        var photo = Insert("Left");
        RaiseFlag();
        world.Step(5);
        Type("Wish you were here");
        Click("Post/Keys/Send");
        WaitFor(() => Window.Transform.Find("Post/Answer").Get<Label>().Text == "Post and images successfully uploaded!");
        // Spaces are sent as plus signs, as in form encoding.
        Assert.Contains("Wish+you+were+here", server.Requests[^1].Body);
        Assert.True(photo.Get<AttachItem>().HasParent); // it was copied
        Assert.DoesNotContain("mum", File.Exists(Path.Combine(folder, "settings.txt")) ? File.ReadAllText(Path.Combine(folder, "settings.txt")) : "");
        WaitFor(() => !Panel.WantsMouse);

        // Closed while the photos are on their way: the next window stays.
        RaiseFlag();
        world.Step(5);
        Click("Post/Keys/Send");
        Click("Post/Keys/Close");
        WaitFor(() => !Panel.WantsMouse);
        world.Run(1f);
        RaiseFlag();
        WaitFor(() => Panel.WantsMouse);
        // Long enough for the first upload to end, which must not close the window opened since.
        world.Run(6f);
        Assert.True(Panel.WantsMouse);
    }

    [Fact]
    public void AFlagThatWasClickedIsDownAgainForWhoLeftAtOnce()
    {
        Resort.Open("Resort");
        world.GoTo("Square/AtThePost");
        world.Run(1f);
        var flag = Find<SocialMediaMailbox>().FlagHinge;
        world.PointAt(MousePlayer.MiddleOf(flag), 110);
        world.HoldButton(true);
        world.HoldButton(false);
        // The flag has to be caught halfway, or leaving now would test nothing.
        Assert.InRange(flag.NormalizedAxisValue, 0.01f, 0.99f);
        world.Travel("Resort/AtTheTable");
        world.Travel("Square/AtThePost");
        world.Run(1f);
        Assert.Equal(0f, flag.NormalizedAxisValue);
    }

    private void Type(string text)
    {
        Input.Keys.Type(text);
        world.Step(2);
    }

    private void Click(string button)
    {
        var (panel, place) = (Window.Get<Panel>(), Window.Transform.Find(button).Get<Button>().Place.Center);
        // Turns a place on the panel, measured from its middle, into pixels measured from a
        // corner. With a panel 10 high and a screen of 1600 by 1000, the scale is 100, so (2, 1)
        // becomes (200, 100) and, with half the screen added, (1000, 600).
        Input.Mouse.ReportMove((place * (Camera.Main.PixelHeight / panel.Size.y)) + (new Vector2(Camera.Main.PixelWidth, Camera.Main.PixelHeight) * 0.5f), Vector2.Zero);
        world.Step();
        // Press and release each get a step of their own, so that the button sees both.
        Input.Mouse.Report(MouseControl.Left, true);
        world.Step();
        Input.Mouse.Report(MouseControl.Left, false);
        world.Step();
    }
}
