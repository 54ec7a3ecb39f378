using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Photos;

/// <summary>Photos are still there when the guest comes back the next day.</summary>
public sealed class SavedPhotoTests
{
    private const int Slot = 6;

    [Fact]
    public void PostcardsFramesAndPrintsOutlastTheGame()
    {
        try
        {
            using (var world = new TestWorld())
            {
                Enter(world);
                var photo = Photo("Hosts/Pip");
                Assert.NotNull(photo.Get<AttachItem>().ForceAttachTo(Slots()[0].GetBelow<AttachPoint>(), playEffects: false, mute: true));
                Board().SpinAngle = 130f;
                world.Run(1.2f);
                Find<PictureFrame>().SetContents(photo, playEffect: false);
                world.Step(2);
                SaveStateManager.Instance.SaveFullSaveState(allowAsync: false);
            }
            using (var world = new TestWorld())
            {
                Enter(world);
                Assert.Equal(130f, Board().SpinAngle, 0.1f);
                Assert.Equal([true, false, false], Slots()[..3].Select(static s => s.ContainsCorrectPostcard));
                Assert.Equal("Pip", Slots()[0].GetAttachedPicture().Subjects.Single().WorldItemData.Name);
                Assert.Equal(900, Slots()[0].GetAttachedPicture().Texture.Width);
                Assert.Equal(900, World.Current.Scenes.FindAll<PictureFrame>().Single().PictureTexture.Texture.Width);
            }
        }
        finally
        {
            ContinueSavedGame.Slot = -1;
        }
    }

    private static void Enter(TestWorld world)
    {
        ContinueSavedGame.Slot = Slot;
        Resort.Open("Resort");
        world.Run(1f);
    }

    private static PostcardHandInBoardController Board() => Find<PostcardHandInBoardController>();
    private static PostcardHandInSlotController[] Slots() => Board().AllBelow<PostcardHandInSlotController>(includeInactive: true);

    private static CameraPicture Photo(string subject)
    {
        var photo = Assets.Load<SceneObject>("Photos/CameraPicture").Copy(new Vector3(2f, 1.5f, 0f), Quaternion.Identity).Get<CameraPicture>();
        photo.CreateDynamic(new Vector3(2f, 1.5f, 0f), Quaternion.Identity, 58f);
        photo.OverrideMetadata([new CameraPictureSubject { WorldItemData = Assets.Load<WorldItemData>(subject) }], Vector3.Zero, "Resort", "AtTheTable", "At the table");
        return photo;
    }
}
