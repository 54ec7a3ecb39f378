/*
 * Checks which clip an impact plays, how loud it is, and that one collision is heard once. The
 * theory calls ImpactAudioControlManager directly with items and a speed, while the other test
 * lets two mugs collide in the physics. Both need the layers, the storage and the temperature area
 * that the constructor sets up.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Audio;

public sealed class ImpactTests : IDisposable
{
    private readonly TestWorld world = new();

    public ImpactTests()
    {
        LayerSettings.Apply(Physics.Layers);
        SpawnUtils.SpawnFromTemplate(Assets.Load<QuillfenVRStorage>("Core/Storage"));
        world.Make<TemperatureSceneArea>();
    }

    public void Dispose() => world.Dispose();

    private AudioSourceHelper[] Playing => [.. world.Scenes.FindAll<AudioSourceHelper>().Where(s => s.IsPlaying)];

    [Theory] // item, metres a second, the clip that sounds, its volume
    [InlineData("Ball", 0.49f, "", 0)]
    [InlineData("Ball", 3f, "ball_bounce", 0.5556f)]
    [InlineData("Ball", 8f, "ball_bounce", 1)]
    [InlineData("Mug", 0.49f, "", 0)]
    [InlineData("Mug", 1f, "Ceramic on Wood", 0.708f)]
    [InlineData("Mug", 8f, "Ceramic on Wood", 1)]
    public void HitsSoundLikeWhatMetAndHowHard(string kind, float speed, string clip, float volume)
    {
        var item = Assets.Load<WorldItemData>($"Items/{kind}");
        ImpactAudioControlManager.ImpactSound(item, item.SurfaceTypeData, null, Assets.Load<SurfaceTypeData>("Items/Wood"), Vector3.Zero, speed);

        // Joining the names also catches extra sounds: none gives an empty string, and two would
        // give both names in a row.
        Assert.Equal(clip, string.Concat(Playing.Select(s => s.Clip.Name)));
        if (clip.Length > 0) Assert.Equal(volume, Playing[0].Volume, 0.001f);
    }

    [Fact]
    public void TwoItemsThatMeetSoundOnce()
    {
        var floor = world.Make<BoxCollider>("Floor");
        floor.Size = new(4, 0.2f, 4);
        var mug = Assets.Load<SceneObject>("Items/Mug");
        // The floor's top is at 0.1, so the lower mug starts resting on it, while the upper one
        // hangs without gravity until the quiet start has been checked.
        SceneObject below = mug.Copy(new Vector3(0, 0.1f, 0), Quaternion.Identity), above = mug.Copy(new Vector3(0, 1.2f, 0), Quaternion.Identity);
        above.Get<Body>().UseGravity = false;
        world.Run(0.5f);
        Assert.Empty(Playing); // things that are just put into the world keep quiet

        above.Get<Body>().UseGravity = true;
        int most = 0;
        // Stops at the first step with any sound, so the count is taken when the mugs meet, before
        // later bounces can add to it.
        for (int i = 0; i < 60 && most == 0; i++)
        {
            world.Step();
            most = Playing.Length;
        }
        Assert.Equal(1, most);
        Assert.Equal("Ceramic on Ceramic", Playing[0].Clip.Name);
        Assert.True(below.Get<AudioImpactController>().Enabled);
    }
}
