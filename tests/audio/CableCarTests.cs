/*
 * Rides the cable car twice and follows the source that plays its music: near the guest during the
 * ride, left behind in the cabin at the top, and followed by the lodge's own music. The local Go
 * teleports, waits for the journey to end and gives sounds half a second to settle.
 */
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Audio;

public sealed class CableCarTests
{
    [Fact]
    public void ItsMusicRidesUpWithTheGuestAndStaysAtTheTop()
    {
        using var world = new TestWorld();
        Resort.Open("Mountain");
        world.Step(30);
        var cabin = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<MusicSource>(Assets.Load<UniqueObjectData>("Summit/CabinMusic"));
        // The second ride begins at the lodge, with its music playing, and must find everything as
        // the first did.
        for (int ride = 0; ride < 2; ride++)
        {
            Go("Mountain/ToTheSummit");
            // Single also demands that no second source plays the same song. The one found is
            // kept, to show that it is the same source that later stays in the cabin.
            var speaker = World.Current.Scenes.FindAll<AudioSourceHelper>().Single(static s => s.IsPlaying && s.Clip.Name == "first_snow");
            Assert.Equal(TeleportManager.Instance.CurrentZone.Position + new Vector3(-2.4f, 2.2f, -1.1f), speaker.Transform.Position);

            Go("Summit/AtTheSkiRun");
            Assert.Equal(cabin.Transform.Position, speaker.Transform.Position);
            Assert.True(speaker.IsPlaying && Vector3.Distance(cabin.Transform.Position, TeleportManager.Instance.CurrentZone.Position) > 20f);

            Go("Summit/ToTheLodge");
            world.Run(3.5f);
            Assert.Equal("Snow", MusicManager.Instance.CurrentSongCollection.Name);
        }

        void Go(string zone)
        {
            TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(zone), instant: false);
            // At least 30 steps are taken, because the teleport may not be under way in the first
            // frames and would seem to be over; 400 steps are the limit.
            for (int i = 0; i < 400 && (i < 30 || TeleportManager.Instance.IsTeleporting || !Resort.IsOpen); i++) world.Step();
            world.Run(0.5f);
        }
    }
}
