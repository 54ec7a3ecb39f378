using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Bots;

/// <summary>Pip on the terrace, as a guest meets him.</summary>
public sealed class HostTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly MasterHMDAndInputController rig;
    private readonly SceneObject pip;

    public HostTests()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        Resort.Open("Resort");
        rig = QuillfenVRStorage.Instance.MasterHMDAndInputController;
        pip = World.Current.Scenes.FindAll<BrainControlledModule_Chat>().Single(static h => h.Name == "Pip").SceneObject;
        world.Step(30); // everything has come to rest
    }

    public void Dispose() => world.Dispose();

    /// <summary>What is written on the cards that the player sees.</summary>
    private static string Words => string.Join('\n', World.Current.Scenes.FindAll<CaptionBoxController>().Select(static b => b.Caption.Text));

    /// <summary>A place in the world as input scripts name it.</summary>
    private string Place(Vector3 inWorld)
    {
        var p = rig.Origin.ToLocalPoint(inWorld);
        return $"[{p.x:0.000} {p.y:0.000} {p.z:0.000}]";
    }

    private void Play(string script, int frames)
    {
        _ = new InputScript(script, World.Current);
        world.Step(frames);
    }

    private bool HearsWithin(float seconds, string part)
    {
        for (int i = 0; i < seconds / TestWorld.Frame; i++)
        {
            if (Words.Contains(part)) return true;

            world.Step();
        }
        return false;
    }

    [Fact]
    public void GreetsWhoComesNearAndThanksForFruit()
    {
        Assert.Equal("", Words);
        Play("0: { head: { at: [-.4 1.6 .9] in: 40 } }", 60);
        Assert.True(HearsWithin(20f, "some fruit"), Words);

        var lemon = World.Current.Scenes.FindAll<PickupableItem>().Single(static i => i.Name == "Lemon");
        Play($$"""
            0:   { right: { at: {{Place(lemon.Transform.Position + new Vector3(0.05f, 0.06f, -0.16f))}} } }
            10:  { right: { grip: down } }
            +10: { right: { at: [0 1.3 1] in: 30 } }
            """, 60);
        Assert.True(lemon.IsCurrInHand);
        var hand = pip.AllBelow<AttachPoint>().Single().Transform.Position;
        var shift = rig.Hands[1].Transform.Position - lemon.Transform.Position;
        Play($$"""
            0:   { right: { at: {{Place(hand + shift + new Vector3(0, 0.02f, 0))}} in: 40 } }
            +50: { right: { grip: up } }
            """, 60);
        Assert.True(HearsWithin(5f, "Thank you"), Words);
        Assert.True(lemon.Transform.IsBelow(pip.Transform));
    }

    [Fact]
    public void GreetsWhoWaves()
    {
        Play("0: { right: { at: [.2 1.2 .45] } }", 30);
        for (int i = 0; i < 4; i++) Play("0: { right: { at: [-.1 1.2 .45] in: 18 } } +18: { right: { at: [.2 1.2 .45] in: 18 } }", 36);
        Assert.True(HearsWithin(20f, "some fruit"), Words);
    }
}
