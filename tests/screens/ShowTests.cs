/*
 * Checks that subtitles keep to what is heard on television, and that numbers are spoken and
 * written properly in three languages. The constructor chooses the caption language, builds the
 * storage, the rig and its label, and joins them to one speaker before waking the rig. Tests then
 * show a channel, let time pass and read the label through Subtitle, which gives an empty text
 * while the label is hidden.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Screens;

/// <summary>What is said on television, and read below it.</summary>
public sealed class ShowTests : IDisposable
{
    private readonly TestWorld world = new();
    private readonly VirodidevController rig;
    private readonly AudioSourceHelper speaker;
    private readonly Engine.Text label;

    public ShowTests()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        LayerSettings.Apply(Physics.Layers);
        Assets.Load<SceneObject>("Core/Storage").Copy();
        world.Make<TemperatureSceneArea>();
        world.Step(5);
        rig = Assets.Load<VirodidevController>("LivingRoom/TelevisionRig").Copy();
        label = Assets.Load<Engine.Text>("LivingRoom/Subtitles").Copy();
        speaker = world.Make<AudioSourceHelper>();
        rig._SetAudioSources([speaker]);
        rig._SetupSubtitleLabel(label, label.GetBelow<SpriteRenderer>());
        rig.RenderCamera.Target = new RenderTarget(32, 24);
        rig.SceneObject.SetActive(true);
    }

    public void Dispose() => world.Dispose();

    private string Subtitle => label.SceneObject.ActiveSelf ? label.Value : "";

    [Fact]
    public void SubtitlesFollowTheShowAndTheBackgroundFitsThem()
    {
        var show = rig.ShowContent(VirodidevContentID.Channel1);
        world.RunUntil(() => speaker.Clip.Name == "sit_towel");
        world.Step(6);
        Assert.StartsWith("Is that my towel", Subtitle);
        // The width under the long sentence is kept, to be compared with that under a short word
        // below.
        var back = label.GetBelow<SpriteRenderer>();
        float wide = back.Size.x;

        var subtitles = show.Get<VirodidevCaptionableItem>();
        subtitles.ClearLocalCaptions();
        Assert.Equal("", Subtitle);
        // A negative delay is refused with false.
        Assert.False(subtitles.QueueCaption(Line("too late"), -1f));
        subtitles.QueueCaption(Line("One"), 0.1f);
        // Both lines have the same delay, but they do not replace each other: at 0.2 seconds the
        // first is on show and the second still waits.
        subtitles.QueueCaption(Line("Two"), 0.1f);
        world.Run(0.2f);
        Assert.Equal("One", Subtitle);
        Assert.InRange(back.Size.x, 0f, wide * 0.7f);

        CaptionManager.Instance.EnableBotStyledCaptions = true;
        subtitles.ClearLocalCaptions();
        subtitles.AddCaption(Line("Hello"));
        // In this style a letter becomes its eight-bit ASCII code, H being 72 or 01001000. A line
        // holds four letters, so the fifth, o, goes on the next.
        Assert.Equal("01001000011001010110110001101100\n01101111\n", Subtitle);
        rig.ShowContent(VirodidevContentID.None);
        Assert.Equal("", Subtitle);

        Caption Line(string text) => new(CaptionType.Speech, text, 0.5f, this);
    }

    [Fact]
    public void WhatWasCutOffIsNotReadAnyMore()
    {
        var show = rig.ShowContent(VirodidevContentID.Channel1);
        world.RunUntil(() => Subtitle.StartsWith("Is that my towel"));
        // The new clip cuts off the line being spoken, and the label must change with it instead
        // of finishing the old sentence.
        show.PlayAudio(Assets.Load<SoundClip>("shop_rope"), loop: false, audioLayer: 0);
        world.Run(0.2f);
        Assert.Equal("Look at this rope!", Subtitle);
    }

    /// <summary>
    /// The word and comes before a last part below one hundred, as in 1005, but not inside the
    /// thousands of 125000. Japanese and Korean count in ten thousands: 12345 is 1 of them, then 2
    /// thousand, 3 hundred and 45. Two million has no spoken words but is still written.
    /// </summary>
    [Theory]
    [InlineData(20, "20", "20", "20")]
    [InlineData(125, "1 hundred and 20 5", "1百25", "1백25")]
    [InlineData(1005, "1 thousand and 5", "1千5", "1천5")]
    [InlineData(2340, "2 thousand 3 hundred and 40", "2千3百40", "2천3백40")]
    [InlineData(12345, "12 thousand 3 hundred and 40 5", "1万2千3百45", "1만2천3백45")]
    [InlineData(125000, "1 hundred 20 5 thousand", "12万5千", "12만5천")]
    [InlineData(2000000, "", "200万", "200만")]
    public void TheWeatherCountsTheDays(int day, string words, string japanese, string korean)
    {
        var channel = (WeatherChannelVirodidevContentController)rig.ShowContent(VirodidevContentID.Channel4);
        // The clips' names share the beginning number_, which is cut off to leave the word.
        Assert.Equal(words, string.Join(' ', channel.WordsOf(day, sayAnd: true).Select(static w => w.Name["number_".Length..])));
        foreach (var (language, text) in new[] { ("en-US", day.ToString("N0", System.Globalization.CultureInfo.InvariantCulture)), ("ja-JP", japanese), ("ko-KR", korean) })
        {
            // Write takes no language; it goes by the library selected here, so this has to come
            // first.
            CaptionManager.Instance.SetSelectedCaptionLibraryData(language);
            Assert.Equal(text, WeatherChannelVirodidevCaptionableItem.Write(day));
        }
    }

    [Fact]
    public void TheShopsWordsComeWhenTheyAreSaid()
    {
        string[] parts = ["shop_rope", "shop_ends", "shop_free"];
        float together = parts.Sum(static p => Assets.Load<SoundClip>(p).Length);
        // The whole speech must last as long as its three parts, give or take 0.1 seconds, or the
        // times used below would not meet the right sentences.
        Assert.InRange(Assets.Load<SoundClip>("shop_all").Length, together - 0.1f, together + 0.1f);

        // Also when he begins anew.
        rig.ShowContent(VirodidevContentID.Channel5);
        // One turn runs 1 + 2.3 + (together - 3.3) seconds, which is the length of the whole
        // speech, so the second turn looks at the same moments of its repeat.
        for (int time = 0; time < 2; time++)
        {
            world.Run(1f);
            Assert.Equal("Look at this rope!", Subtitle);
            world.Run(2.3f);
            Assert.Equal("It has two ends.", Subtitle);
            world.Run(together - 3.3f);
        }
    }
}
