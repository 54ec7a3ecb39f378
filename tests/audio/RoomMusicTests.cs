/*
 * Opens the resort, lets the bathroom's music start, and checks that each other room has gone over
 * to the quiet collection some seconds after the player arrives.
 */
using QuillfenVR.Audio;
using Tidewick.Tests.Interaction;

namespace Tidewick.Tests.Audio;

/// <summary>What plays in the rooms of the hotel.</summary>
public sealed class RoomMusicTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Kitchenette/InMyKitchen")]
    [InlineData("DressingRoom/InMyDressingRoom")]
    [InlineData("GuestRoom/InMyRoom")]
    [InlineData("LivingRoom/InMyLivingRoom")]
    [InlineData("LivingRoom/AtMyTapes")]
    public void TheBathsMusicStaysThere(string room)
    {
        Resort.Open("Resort");
        world.GoTo("Bathroom/InMyBathroom");
        world.Run(6f);
        Assert.Equal("Bath", MusicManager.Instance.CurrentSongCollection.Name);
        world.GoTo(room);
        world.Run(8f);
        // Having no collection counts as a wrong name here, so the test fails with a readable
        // comparison instead of an exception.
        Assert.Equal("Quiet", MusicManager.Instance.CurrentSongCollection?.Name);
        Assert.True(MusicManager.Instance.IsPlaying);
    }
}
