using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Audio;

public sealed class SignWordsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void SignsSpeakThePlayersLanguage()
    {
        Resort.Open("Resort");
        world.Step(10);
        var sign = new SceneObject("Sign").Add<Engine.Text>();
        sign.Value = "Beach\n0 / 5\nSquare";
        float english = sign.TextBounds.Size.x;
        CaptionManager.Instance.SetSelectedCaptionLibraryData("ja-JP");
        Assert.NotEqual(english, sign.TextBounds.Size.x);
        Assert.Equal("Beach\n0 / 5\nSquare", sign.Value);
        CaptionManager.Instance.SetSelectedCaptionLibraryData("en-US");
        Assert.Equal(english, sign.TextBounds.Size.x);
    }

    /// <summary>A sign that was reworded would otherwise fall back to English, unnoticed.</summary>
    [Fact]
    public void PlacesAndMemoriesAreNamedInEveryLanguage()
    {
        var words = SignWords.In("ko-KR");
        var names = Assets.LoadAll<TeleportZoneData>().Select(static z => z.FriendlyName).Concat(Assets.LoadAll<GoalData>().Where(static g => g.GivesMemory).Select(static g => g.FriendlyName));
        Assert.Empty(names.Where(n => !string.IsNullOrEmpty(n) && !words.ContainsKey(n)).Distinct());
    }
}
