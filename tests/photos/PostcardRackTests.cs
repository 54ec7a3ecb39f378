/*
 * Checks two things that go on without the guest: a rack that turns saved photos into cards, and a
 * camera that shoots after it is let go. Each test gets a fresh world with the square open. The
 * rack test follows one card from its slot, off it and through its serialized state; the camera
 * test reads the lens angle to tell whether a picture was taken.
 */
using QuillfenVR;

namespace Tidewick.Tests.Photos;

/// <summary>The rack that prints kept photos on cards, and the camera that works alone.</summary>
public sealed class PostcardRackTests : IDisposable
{
    private readonly TestWorld world = new();

    public PostcardRackTests()
    {
        Resort.Open("Square");
        world.Step(10);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void EachKeptPhotoIsACardToTake()
    {
        var slots = Find<PostcardRackController>().AllBelow<PostcardRackSlotController>();
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(Vector3.One, Quaternion.Identity).Get<CameraPicture>();
        photo.CreateDynamic(Vector3.One, Quaternion.Identity, 58f);
        PhotoStorageManager.Instance.SavePhoto(photo);
        world.Step(2);
        Assert.Equal([true, true, false, false], slots.Select(static s => (bool)s.SourcePicture));

        var card = CardIn(slots[0]);
        Assert.Equal((900, 600), (card.PostcardTexture.Texture.Width, card.PostcardTexture.Texture.Height));
        // Taking the card off must make the slot print another. CardIn uses Single, so the check
        // below also fails if the slot is empty or holds two.
        card.Get<AttachItem>().ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        world.Run(2f);
        Assert.NotSame(card, CardIn(slots[0])); // it never runs out

        // The copy is built from the card's state alone, so a texture on it proves that the state
        // is enough to find the picture again.
        var copy = card.WorldItem.BuildWorldItemState(representsInstance: true).InstantiateItemFromSerializedInfo().GetPropertyItem<PostcardController>();
        Assert.Equal("Postcard PostCard", copy.PostcardTexture.Texture.Name);

        static PostcardController CardIn(PostcardRackSlotController slot) =>
            slot.GetBelow<AttachPoint>().Attachments.Single().ChildItem.Get<PostcardController>();
    }

    [Theory] // seconds until it is taken again, whether it has taken its picture by then
    [InlineData(0.3f, false)]
    [InlineData(1.2f, true)]
    public void AnInstantCameraTakesItsPictureAlone(float seconds, bool hasShot)
    {
        var hand = Rig.Hands[1].InteractionHandController;
        var camera = Assets.Load<SceneObject>("Photos/Polaroid").Copy(hand.Transform.Position, Quaternion.Identity);
        var (item, eye) = (camera.Get<PickupableItem>(), camera.Transform.Find("Eye").Get<Camera>());
        world.Step();
        camera.Transform.Find("Zoom").Get<GrabbableSlider>().SetNormalizedAxisValue(0.5f);
        hand.GrabGrabbable(item);
        world.Step(20);
        hand.TryRelease(applyReleaseForces: false, forced: true);
        world.Run(seconds);
        // The zoom slider is not touched after the start, so the angle tells the cases apart: 62
        // while no picture was taken, 40 afterwards.
        Assert.Equal(hasShot ? 40f : 62f, eye.FieldOfView, 1);
        hand.GrabGrabbable(item);
        // These 1.5 seconds exceed the 1.2 that suffice for a shot when nobody holds the camera.
        // Still 62 in the first case means that taking it up again called the shot off.
        world.Run(1.5f);
        Assert.Equal(hasShot ? 40f : 62f, eye.FieldOfView, 1);
        Assert.False(item.Rigidbody.IsKinematic);
    }
}
