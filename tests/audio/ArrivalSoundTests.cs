using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Audio;

/// <summary>What a guest hears who comes to a place.</summary>
public sealed class ArrivalSoundTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>Glasses are full there, buttons up, and sauce lies on the bread.</summary>
    [Theory]
    [InlineData("Playground/AtTheGears")]
    [InlineData("Arcade/AtTheOffice")]
    public void WhatOnlyStandsThereIsSilent(string zone)
    {
        var heard = Arrive("Resort", zone);
        heard.Remove("memory_shown"); // the watch, which appears there for the guest
        Assert.Empty(heard);
    }

    [Fact]
    public void AFlowerDoesNotPopIntoItsVase() => Assert.DoesNotContain("plant_in", Arrive("Forest", "Forest/InTheGarden"));

    private HashSet<string> Arrive(string scene, string zone)
    {
        Resort.Open(scene);
        world.Run(1f);
        TeleportManager.Instance.Teleport(Assets.Load<TeleportZoneData>(zone), instant: true);
        var heard = new HashSet<string>();
        for (int i = 0; i < 40; i++)
        {
            world.Step();
            heard.UnionWith(world.Scenes.FindAll<AudioSourceHelper>().Where(static s => s.IsPlaying && s.VolumeScale > 0f && s.Name.StartsWith("Temporary")).Select(static s => s.Clip.Name));
        }
        return heard;
    }
}
