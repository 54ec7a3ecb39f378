using QuillfenVR;

namespace Tidewick.Tests.Photos;

/// <summary>Photos that the game keeps, and the machine that shows them.</summary>
public sealed class KeptPhotoTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly PhotoKiosk kiosk;

    public KeptPhotoTests()
    {
        Resort.Open("Square");
        kiosk = World.Current.Scenes.FindAll<PhotoKiosk>().Single();
        world.Step(10);
    }

    public void Dispose() => world.Dispose();

    private string Label => kiosk.Transform.Find("Count").Get<Engine.Text>().Value;
    private GrabbableSlider Slider => kiosk.Transform.Find("Slider").Get<GrabbableSlider>();

    private static CameraPicture TakeFrom(Vector3 place)
    {
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(place, Quaternion.Identity).Get<CameraPicture>();
        photo.CreateDynamic(place, Quaternion.Identity, 58f);
        return photo;
    }

    [Fact]
    public void APhotoOnTheTrayIsKeptOnceAndShown()
    {
        Assert.Equal("1 of 1", Label);
        Assert.False(Slider.Grabbable.Enabled);

        var photo = TakeFrom(new(1f, 1f, 1f));
        photo.Get<AttachItem>().ForceAttachTo(kiosk.Transform.Find("Tray").Get<AttachPoint>(), playEffects: false, mute: true);
        PhotoStorageManager.Instance.SavePhoto(photo);
        Assert.Equal("2 of 2", Label);
        Assert.Equal([Slider.UpperLimit, Slider.LowerLimit], Slider.SnapValues);

        EngineObject.DestroyNow(photo.SceneObject);
        Assert.NotNull(PhotoStorageManager.Instance.GetPhotoWorldItemState(1).InstantiateItemFromSerializedInfo().GetPropertyItem<CameraPicture>().Texture);
    }

    [Fact]
    public void TheSaveKeepsThemToo()
    {
        var photo = TakeFrom(new(1f, 1f, 1f));
        var storage = PhotoStorageManager.Instance;
        storage.SavePhoto(photo);
        storage.PhotoStates = storage.PhotoStates;
        storage.SavePhoto(photo); // known by the spot from which it was taken
        Assert.Equal(2, storage.NumSavedPhotos);
    }
}
