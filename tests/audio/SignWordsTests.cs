using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Audio;

public sealed class SignWordsTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Beach", "ビーチ")]
    [InlineData("Beach Targets\n2 of 15", "海辺の的\n2 / 15")] // line by line, with any number
    [InlineData("Square →", "広場 →")]
    [InlineData("Nobody wrote this", null)]
    public void SignsSpeakThePlayersLanguage(string written, string words)
    {
        Resort.Open("Resort");
        world.Step(10);
        var sign = new SceneObject("Sign").Add<Engine.Text>();
        sign.Value = written;
        var english = sign.TextBounds;
        CaptionManager.Instance.SetSelectedCaptionLibraryData("ja-JP");
        Assert.Equal(words, Wording.TryFind(written, out string found, out _) ? found : null);
        Assert.Equal(words is null, english == sign.TextBounds);
        CaptionManager.Instance.SetSelectedCaptionLibraryData("en-US");
        Assert.Equal(english, sign.TextBounds);
    }

    /// <summary>A sign that was reworded would otherwise fall back to English, unnoticed.</summary>
    [Fact]
    public void PlacesAndMemoriesAreNamedInEveryLanguage()
    {
        var words = SignWords.In("ko-KR");
        var names = Assets.LoadAll<TeleportZoneData>()
            .Select(static z => z.FriendlyName)
            .Concat(Assets.LoadAll<GoalData>().Where(static g => g.GivesMemory).Select(static g => g.FriendlyName));
        Assert.Empty(names.Where(n => !string.IsNullOrEmpty(n) && !words.ContainsKey(n)).Distinct());
    }
}
