/*
 * Checks how spoken text becomes captions and how these get on screen. The first tests call the
 * code for cutting, timing and subtitle files; the later ones write small content files, load them
 * through Assets and let the TestWorld's clock run while a CaptionManager shows and removes
 * captions. Content has to be written before it is loaded, and a language has to be stored in
 * Settings before NewManager wakes the manager.
 */
using QuillfenVR;
using QuillfenVR.Audio;

namespace Tidewick.Tests.Audio;

/// <summary>Texts, their times, and the languages they come in.</summary>
public sealed class CaptionTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose()
    {
        // Runs after tests that never stored a language too. A choice left in Settings could
        // decide in which language a later test's manager starts.
        Settings.Delete(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY);
        world.Dispose();
    }

    /// <summary>
    /// In the expected string a bar parts two captions and \n breaks a line inside one. A single
    /// word stays whole, however long. For empty text the joined string is the same for no caption
    /// and for one empty caption, so both would pass.
    /// </summary>
    [Theory] // what is said, its captions
    [InlineData("Hi. How are you today?", "Hi.|How are you today?")]
    [InlineData("When it rains at noon, we all sit down under the big parasol.", "When it rains at noon,\nwe all sit down under the big parasol.")]
    [InlineData("Supercalifragilisticexpialidociousnesses", "Supercalifragilisticexpialidociousnesses")]
    [InlineData("Wait", "Wait")]
    [InlineData("", "")]
    public void TextsAreCutWhereOnePauses(string text, string captions) =>
        Assert.Equal(captions, string.Join('|', SpeechCaptionTimingData.SplitCaptionText(text)));

    /// <summary>
    /// Each caption gets the minimum of 1 second, and the rest of the sound is shared by length.
    /// For 10 20 30 in 9 seconds, 6 are left, so they last 1+1, 1+2 and 1+3. For 50 10 in 15
    /// seconds the first is due 1 + 10.83 = 11.83; it leaves at the maximum of 10, yet the second
    /// still waits until 11.83. Without a length, 17 letters take a second, but never less than 1
    /// in all: 20 / 17 = 1.18.
    /// </summary>
    [Theory] // lengths of captions, seconds of the sound, when each begins and ends
    [InlineData("10 20 30", 9f, "0-2 2-5 5-9")]
    [InlineData("10 20 30", 0f, "0-1 1-2.18 2.18-3.94")] // as fast as one reads
    [InlineData("50 10", 15f, "0-10 11.83-15")] // a long one doesn't stay for ever
    public void CaptionsShareTheTime(string lengths, float seconds, string expected)
    {
        string text = string.Join("||", lengths.Split(' ').Select(static l => new string('a', int.Parse(l))));
        var timings = SpeechCaptionTimingData.GenerateFromFullText(text, seconds, 17, 1, 10, onlyRequiresSimpleSplit: true);
        Assert.Equal(expected, string.Join(' ', timings.Select(static t => FormattableString.Invariant($"{t.StartTime:0.##}-{t.EndTime:0.##}"))));
    }

    [Fact]
    public void SubtitleFilesKeepTextsAndTimes()
    {
        List<SpeechCaptionTimingData> timings = [new("Ahoy!\nClimb in.", 1.5f, 3.25f), new("Off we go", 3.25f, 3661.004f)];
        string text = CaptionLibraryData.GetSRTTextFromTimingDataList(timings, 0, 0);
        Assert.StartsWith("1\n00:00:01,500 --> 00:00:03,250\nAhoy!\nClimb in.\n\n2\n", text);

        // The first two entries get Windows line ends, the added ones keep plain ones, with points
        // for commas and no spaces round the arrow. Entry 4 has no readable times: its text is
        // kept and both times become 0.
        world.WriteContent("read.srt", text.Replace("\n", "\r\n") + "3\n00:00:04.000-->00:00:05.500\nwith points\n\n4\nlater\nwithout times");
        var read = CaptionLibraryData.ParseSpeechCaptionTimingDataFromSRTFile(Path.Combine(Folders.Content, "read.srt"));
        Assert.Equal(["Ahoy!\nClimb in.", "Off we go", "with points", "without times"], read.Select(static t => t.Text));
        Assert.Equal([1.5f, 3.25f, 4, 0], read.Select(static t => t.StartTime));
        Assert.Equal([3.25f, 3661.004f, 5.5f, 0], read.Select(static t => t.EndTime));
    }

    [Fact]
    public void WhateverIsSaidCanBeReadInEachLanguage()
    {
        var spoken = Assets.LoadAll<SoundClip>("Sounds").Where(static c => c.Words.Length > 0).ToArray();
        // Without any spoken clip the query below would find nothing missing and prove nothing.
        Assert.NotEmpty(spoken);
        var missing =
            from language in Assets.Load<CaptionLibraryCollectionData>("Languages").CaptionLibraries
            from clip in spoken
            where !language.AudioClipToCaptionTimingsDictionary.ContainsKey(clip)
            select $"{clip.Name}: in {language.CultureCode}";
        Assert.Empty(missing);
        Assert.Empty(world.Warnings);
    }

    /// <summary>
    /// The first bar in a line breaks it, the second starts a new caption: x|y|z gives "x\ny" and
    /// then "z", which the test joins with a space. Without an en part, English takes the clip's
    /// own words; Japanese without a ja part has no captions at all.
    /// </summary>
    [Theory] // a line, its captions in English and Japanese
    [InlineData("ja: x", "Ooh! A hat.", "x")]
    [InlineData("ja: \"x|y|z\" en: \"a|b\"", "a\nb", "x\ny z")]
    [InlineData("", "Ooh! A hat.", "")]
    public void EnglishIsWhatTheVoiceSays(string line, string english, string japanese)
    {
        world.WriteContent("hat.sounds", "hat: { kind: voice loop: 1 Speech: { words: \"Ooh! A hat.\" } }");
        world.WriteContent("Captions/hat.captions", $"hat: {{ {line} }}");
        world.WriteContent("Captions/x.assets", "L-en-US: { CaptionLibraryData: {} } L-ja-JP: { CaptionLibraryData: {} }");
        Assert.Equal([english, japanese], new[] { "L-en-US", "L-ja-JP" }.Select(static l => string.Join(' ',
            Assets.Load<CaptionLibraryData>(l).AudioClipToCaptionTimingsDictionary.GetValueOrDefault(Assets.Load<SoundClip>("hat"), []).Select(static t => t.Text))));
    }

    [Fact]
    public void LinesPutTogetherFollowTheLanguagesOrder()
    {
        world.WriteContent("a.sounds", """
            a_b_c_d_e_1: { kind: voice loop: 2 Speech: { words: "Have" } }
            apple: { kind: voice loop: 1 Speech: { words: "an apple" } }
            a_b_c_d_e_2: { kind: voice loop: 3 Speech: { words: "!" } }
            bye: { kind: voice loop: 1 Speech: { words: "Bye" } }
            """);
        world.WriteContent("Captions/x.assets", """
            Languages: { CaptionLibraryCollectionData: [L-xx L-robot] }
            L-robot: { CaptionLibraryData: {} }
            L-xx: { CaptionLibraryData: {
              comboData: { entries: [{
                preEntry: { audioFile: a_b_c_d_e_1 captionTimings: [[ab 0 2]] }
                sufEntry: { audioFile: a_b_c_d_e_2 captionTimings: [["!" 0 1] [efgh 1 3]] } }] }
              entries: [{ audioFile: apple captionTimings: [[c 0 1]] } { audioFile: bye captionTimings: [[bye 0 1]] }] } }
            """);
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "xx");
        NewManager();
        world.Step();
        List<SoundClip> clips = [.. new[] { "a_b_c_d_e_1", "apple", "a_b_c_d_e_2", "bye" }.Select(Assets.Load<SoundClip>)];
        // The three clips last 2 + 1 + 3 = 6 seconds and are timed as one sentence. The "!" joins
        // the c before it, which leaves ab, c! and efgh with 2, 2 and 4 letters. Each gets 1
        // second and a share of the other 3: 0.75, 0.75 and 1.5. Bye belongs to no combination and
        // keeps its own second.
        Assert.Equal("ab 0-1.75 c! 1.75-3.5 efgh 3.5-6 bye 6-7", Show(CaptionTimingHelper.GetCaptionTimingDataForAudioClips(clips, null, 0)));
        // Starting 5 seconds in drops what has ended, and efgh, which runs from 3.5 to 6, is cut
        // to its last second.
        Assert.Equal("efgh 0-1 bye 1-2", Show(CaptionTimingHelper.GetCaptionTimingDataForAudioClips(clips, null, 5)));
        // Apple ends at 1, the pause lasts until 1.5, and bye runs to 2.5; less the 1 second
        // skipped, that is 0.5 to 1.5. Without the clips around it, apple is not combined.
        Assert.Equal("bye 0.5-1.5", Show(CaptionTimingHelper.GetCaptionTimingDataForAudioClips([clips[1], clips[3]], [0.5f], 1)));

        static string Show(List<SpeechCaptionTimingData> timings) =>
            string.Join(' ', timings.Select(static t => FormattableString.Invariant($"{t.Text} {t.StartTime:0.##}-{t.EndTime:0.##}")));
    }

    [Fact]
    public void TheManagerShowsThemInTurn()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "en-US");
        var manager = NewManager();
        var happened = new List<string>();
        manager.OnCaptionAdded += c => happened.Add($"+{c.Text}");
        manager.OnCaptionRemoved += c => happened.Add($"-{c.Text}");
        world.Step(5);

        var late = new Caption(CaptionType.Speech, "late", 1, this);
        Assert.True(manager.QueueCaption(late, 1));
        // A caption that already waits in the queue is refused, or it would appear twice.
        Assert.False(manager.AddCaption(late));
        manager.QueueCaption(new(CaptionType.Speech, "a", 0.5f, this), 0);
        // A length of 0 means it stays until something removes it, so b outlives a, which goes
        // after 0.5 seconds.
        manager.QueueCaption(new(CaptionType.Speech, "b", 0, this), 0);
        manager.QueueSpeechCaptions(this, "Never seen. Never seen either.", 100);
        world.Run(0.9f);
        Assert.Equal("+a +b +Never seen. -a", string.Join(' ', happened));

        happened.Clear();
        manager.SetSelectedCaptionLibraryData("ja-JP"); // what was on screen goes, what waited is forgotten
        // Long enough for the late caption to have come due, so its absence shows that the queue
        // was emptied.
        world.Run(1);
        Assert.Equal("-b -Never seen.", string.Join(' ', happened));
        manager.SetSelectedCaptionLibraryData("ja-JP");
        Assert.Equal("日本語", manager.CurrentCultureInfo.NativeName);
    }

    [Fact]
    public void CaptionsFollowTheSound()
    {
        Settings.Set(CaptionManager.PLAYER_PREFS_CAPTION_LANGUAGE_KEY, "xx");
        world.WriteContent("Sounds/AudioMixerSettings.asset", "AudioMixerSettings: {}");
        world.WriteContent("a.sounds", "song: { kind: voice loop: 4 Speech: { words: one } }");
        world.WriteContent("Captions/x.assets", """
            Languages: { CaptionLibraryCollectionData: [L-xx L-yy L-robot] }
            L-robot: { CaptionLibraryData: {} }
            L-xx: { CaptionLibraryData: { entries: [{ audioFile: song captionTimings: [[one 0 2] [two 2 4]] }] } }
            L-yy: { CaptionLibraryData: { entries: [{ audioFile: song captionTimings: [[eins 0 2] [zwei 2 4]] }] } }
            """);
        TimeManager.Init();
        world.Make<AudioManager>();
        var manager = NewManager();
        var singer = world.Make<Singer>();
        var source = singer.Add<AudioSourceHelper>();
        singer.Add<CaptionableItem>();
        source.Loop = true;
        world.Step(5);
        source.Play(Assets.Load<SoundClip>("song"));
        // The sound's own position picks the caption, and it adds up over the calls of Seen: 1.8
        // is still "one", 2.3 is "two", 2.6 is "zwei" in the new language, and 4.4 has wrapped to
        // 0.4 in the loop of 4 seconds, so "eins" returns.
        source.Time = 1.5f;
        singer.Captions.Begin(singer, source);
        Assert.Equal("one", Seen(0.3f));
        Assert.Equal("two", Seen(0.5f));
        manager.SetSelectedCaptionLibraryData("yy");
        Assert.Equal("zwei", Seen(0.3f));
        Assert.Equal("eins", Seen(1.8f)); // once more from the start
        singer.Captions.Begin(singer, source); // cuts itself off
        // A second Begin without an End must not leave two captions; that would read "eins eins".
        Assert.Equal("eins", Seen(0.1f));
        singer.Captions.End(singer, source);
        Assert.Equal("", Seen(0));

        string Seen(float after)
        {
            world.Run(after);
            return string.Join(' ', manager.GetActiveCaptions().Select(static c => c.Text));
        }
    }

    private CaptionManager NewManager()
    {
        var thing = new SceneObject("Captions");
        // The object stays inactive until the private field is filled, so that the manager does
        // not wake without its languages. The field is found by its name as text: renaming it
        // breaks these tests only when they run.
        thing.SetActive(false);
        var manager = thing.Add<CaptionManager>();
        typeof(CaptionManager).GetField("mainGameCaptionLibraryCollectionData", System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic)!
            .SetValue(manager, Assets.Load<CaptionLibraryCollectionData>("Languages"));
        thing.SetActive(true);
        return manager;
    }

    private sealed class Singer : Component, ICaptionTrigger
    {
        public CaptionEvents Captions { get; } = new();
    }
}
