/*
 * Opens whole scenes and checks what becomes of photos in them: a frame that fills itself, a beach
 * frame that judges and swaps what is attached to it, and printing by keyboard. Each test places
 * or fetches its objects, lets the world run so that their own logic can react, and then looks at
 * the result. The printing test also changes Desktop.Starter and writes a file, which it has to
 * undo itself.
 */
using QuillfenVR;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Photos;

/// <summary>Frames that hosts fill or judge, and the print that the keyboard asks for.</summary>
public sealed class FrameTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void PipPutsUpTheGuestOfTheDay()
    {
        Resort.Open("Resort");
        world.Step(5);
        var frame = Find<PictureFrame>();
        Assert.False(frame.Transform.Find("Show").SceneObject.ActiveSelf);
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>("Resort/AtThePostcards"), instant: true);
        // Waits up to 15 rounds and stops as soon as there is a picture. Should none come, the
        // next line fails on null.
        for (int i = 0; i < 15 && frame.PictureTexture == null; i++) world.Run(1f);
        Assert.Equal((900, 600), (frame.PictureTexture.Texture.Width, frame.PictureTexture.Texture.Height));
        Assert.True(frame.Transform.Find("Show").SceneObject.ActiveSelf);

        var first = frame.PictureTexture.Texture;
        // Filling the frame again must destroy the earlier texture, which then converts to false.
        frame.SetContentsFromBotInventory();
        Assert.False(first); // its copy is its own, and goes with it
    }

    [Theory] // who is on it, from where it was taken, whether that was wanted
    [InlineData("Items/PlayerHead", "AtTheWater", true)]
    [InlineData("Items/PlayerHead", "OnTheSurfboard", true)]
    [InlineData("Items/PlayerHead", "InTheShade", false)]
    [InlineData("Hosts/Pip", "AtTheWater", false)]
    public void DuneWantsTheGuestBesideTheSea(string subject, string zone, bool isWanted)
    {
        Resort.Open("Beach");
        world.Step(5);
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(new Vector3(1.4f, 1.5f, 0.8f), Quaternion.Identity).Get<CameraPicture>();
        // Writing the metadata by hand spares taking a real picture. The rows vary subject and
        // zone separately: the guest in the shade fails by place, Pip at the water by subject.
        photo.OverrideMetadata(
            [new CameraPictureSubject { WorldItemData = Assets.Load<WorldItemData>(subject) }],
            Vector3.Zero, "Beach", Assets.Load<TeleportZoneData>("Beach/" + zone).UniqueName, zone);
        var frame = Find<BrainControlledModule_BeachPhotoFrame>();
        // The frame can only judge a photo that really hangs in it, so a refused attachment has to
        // fail here.
        Assert.NotNull(photo.Get<AttachItem>().ForceAttachTo(frame.Transform.Find("Photo").Get<AttachPoint>(), playEffects: false, mute: true));
        world.Run(2f);
        Assert.Equal(isWanted, IsDone("SelfieBySea"));
    }

    [Fact]
    public void DuneHangsUpTheNextPhotoInPlaceOfTheLast()
    {
        Resort.Open("Beach");
        world.Step(5);
        var place = Find<BrainControlledModule_BeachPhotoFrame>().Transform.Find("Photo").Get<AttachPoint>();
        // The first pass fills an empty place, the second a taken one. The count must stay at 1,
        // so the earlier photo has to make way.
        for (int i = 0; i < 2; i++)
        {
            var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(place.Transform.Position + Vector3.Up, Quaternion.Identity).Get<AttachItem>();
            photo.ForceAttachTo(place, playEffects: false, mute: true);
            world.Run(1f);
            Assert.Equal((photo, 1), (place.FirstAttachedItem, place.NumAttachments));
        }
    }

    [Fact]
    public void ControlAndPPrintTheLastPhoto()
    {
        // Dispose of this class leaves the starter alone, so it is kept here and put back in the
        // finally block.
        var (starter, shown) = (Desktop.Starter, 0);
        Desktop.Starter = _ => shown++;
        try
        {
            Resort.Open("Resort");
            var body = Assets.Load<SceneObject>("Photos/CameraTool").Copy(new Vector3(2f, 1.5f, 0f), Quaternion.Identity);
            // Kinematic, so that the camera stays where it is put instead of falling.
            body.Get<Body>().IsKinematic = true;
            world.Step(2);
            body.Get<CameraTool>().TakePicture();
            // Gives the picture time to be finished before the keys ask for the last one.
            world.Step(30);
            Input.Keys.Report(Key.LeftControl, true);
            Input.Keys.Report(Key.P, true);
            world.WaitFor(() => shown > 0);
            Assert.Equal(1, shown);
            Assert.Equal(900, Texture.FromPng(File.ReadAllBytes(PhotoPrinter.PrintPhotoPath)).Width);
        }
        finally
        {
            Desktop.Starter = starter;
            File.Delete(PhotoPrinter.PrintPhotoPath);
        }
    }
}
