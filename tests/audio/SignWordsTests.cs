/*
 * Checks that written signs are translated whole or not at all, and that the tables cover the
 * content. Wording holds the table in use for the whole program, set either by the
 * CaptionManager's language or directly with Wording.Use, so a test that sets it directly has to
 * clear it again. The other tests read the tables from SignWords.In and compare them with
 * themselves or with names in the content.
 */
using System.Text.RegularExpressions;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace Tidewick.Tests.Audio;

public sealed partial class SignWordsTests : IDisposable
{
    private const string Workshop = "DevTools"; // where no guest comes

    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory]
    [InlineData("Beach", "ビーチ")]
    [InlineData("Beach Targets\n2 of 15", "海辺の的\n2 / 15")] // line by line, with any number
    [InlineData("Square →", "広場 →")]
    [InlineData("PINK SALMON", "ピンクのサケ")] // put together, and in capitals
    [InlineData("<size=2>Picture of Half Eaten Apple</size>", "<size=2>食べかけのリンゴの写真</size>")]
    [InlineData("To Complete The Works you must give Ham, Egg, and Corn", "「全部入り」には：ハム、卵、トウモロコシ")]
    [InlineData("A delicious Pie made of Apple", "リンゴでできた、おいしいパイ。")] // turned round
    [InlineData("Cold Cherry Soda Lemon Drink", "冷たいチェリーソーダ レモンドリンク")]
    [InlineData("Jun 3, 2026  08:05", "2026年6月3日  08:05")]
    [InlineData("Picture of Nobody", null)] // rather than half of it
    [InlineData("Nobody wrote this", null)]
    public void SignsSpeakThePlayersLanguage(string written, string words)
    {
        Resort.Open("Resort");
        world.Step(10);
        var sign = new SceneObject("Sign").Add<Engine.Text>();
        sign.Value = written;
        var english = sign.TextBounds;
        CaptionManager.Instance.SetSelectedCaptionLibraryData("ja-JP");
        Assert.Equal(words, Wording.TryFind(written, out string found) ? found : null);
        // The sign's Value stays English, so the change shows only in the bounds of what is drawn:
        // they must differ if there is a translation and stay the same if there is none.
        Assert.Equal(words is null, english == sign.TextBounds);
        CaptionManager.Instance.SetSelectedCaptionLibraryData("en-US");
        Assert.Equal(english, sign.TextBounds);
    }

    /// <summary>What nobody translated would stand there in English among the rest.</summary>
    [Fact]
    public void EverythingWrittenSaysSomethingInOtherLanguages()
    {
        Wording.Use(SignWords.In("zh-CN"), null);
        var things = Assets.PathsOf("template").Where(IsForGuests).Select(Assets.Load<SceneObject>)
            .Concat(Assets.PathsOf("scene").Where(IsForGuests).SelectMany(Assets.ReadScene))
            .ToArray();
        var written = things.SelectMany(static o => o.AllBelow<Engine.Text>(includeInactive: true)).Select(static t => t.Value)
            .Concat(things.SelectMany(static o => o.AllBelow<Label>(includeInactive: true)).Select(static l => l.Text))
            .Concat(Directory.GetFiles(Folders.Content, "*.brains", SearchOption.AllDirectories)
                .Where(static f => !f.Contains(Workshop))
                .SelectMany(static f => ByBrains().Matches(File.ReadAllText(f)))
                .Select(static m => m.Groups[1].Value.Replace("\\n", "\n")))
            .Concat(Assets.LoadAll<WorldItemData>()
                .Where(static i => i.ItemFullName != i.ItemName || i.ItemDescription.Length > 0)
                .SelectMany(static i => new[] { i.ItemFullName, i.ItemDescription }));
        // The list has to be complete before the table is cleared in the next line; a query left
        // to run later would look everything up without a table.
        var untold = written.Distinct().Where(static t => HasWord().IsMatch(t) && !Wording.TryFind(t, out _)).ToArray();
        // Comes before the assertion, so that a failure doesn't leave Chinese in use for other
        // tests.
        Wording.Use(null, null);
        Assert.Empty(untold);

        static bool IsForGuests(string path) => !path.StartsWith(Workshop, StringComparison.Ordinal);
    }

    [Theory]
    [InlineData("ja-JP")]
    [InlineData("ko-KR")]
    [InlineData("zh-CN")]
    public void TranslationsHaveThePlacesOfWhatIsWritten(string language)
    {
        // Both signs count alike, so a text with one * and one # matches a translation with two of
        // either. A differing number would leave a part without a place.
        Assert.DoesNotContain(SignWords.In(language), static w => Places(w.Key) != Places(w.Value));

        static int Places(string text) => text.Count(static c => c is '*' or '#');
    }

    /// <summary>A sign that was reworded would otherwise fall back to English, unnoticed.</summary>
    [Fact]
    public void PlacesAndMemoriesAreNamedInEveryLanguage()
    {
        var words = SignWords.In("ko-KR");
        var names = Assets.LoadAll<TeleportZoneData>()
            .Select(static z => z.FriendlyName)
            .Concat(Assets.LoadAll<GoalData>().Where(static g => g.GivesMemory).Select(static g => g.FriendlyName));
        // Asks for the exact name as a key, which is stricter than Wording.TryFind, since that
        // also puts texts together from parts. Empty names are passed over.
        Assert.Empty(names.Where(n => !string.IsNullOrEmpty(n) && !words.ContainsKey(n)).Distinct());
    }

    /// <summary>
    /// Takes the first quoted text after one of these words, with or without an opening bracket.
    /// Further texts in the same list are not caught.
    /// </summary>
    [GeneratedRegex("(?:SetText|DoText|DoChoice|DoEnding|words): \\[?\"([^\"]*)\"")]
    private static partial Regex ByBrains();

    /// <summary>
    /// Two letters in a row count as a word unless an unclosed &lt; stands before them. So
    /// "&lt;size=2&gt;15&lt;/size&gt;" needs no translation, and neither does a lone A.
    /// </summary>
    [GeneratedRegex("(?<!<[^>]*)[A-Za-z]{2}")]
    private static partial Regex HasWord();
}
