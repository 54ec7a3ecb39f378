/*
 * Runs the band's performance: coming out, hiding, clapping, and a demo of the wanted song that
 * lights the board in step. StartDemo keeps one DemoSong routine in DemoRoutine, and through
 * Demoing OnFrame learns whether it still runs. Each sung note starts a flash of its own beside
 * the song. Hide undoes ComeOut, clears the board and stops the routines.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

// The band counts in, sings its song note by note, and lights each one up on a board.
public partial class CoconutCrabManager
{
    /// <summary>
    /// Semitone is the twelfth root of two: a singer raised by 12 sings at about twice the pitch.
    /// BeforeTick must stay below half of TimeBetweenDemoNotes, or the first wait of a beat turns
    /// negative.
    /// </summary>
    private const float Semitone = 1.05946f, BeforeTick = 0.15f, Volume = 0.5f, EvenShift = -0.062f;
    private const float Flash = 0.12f, Glow = 0.3f, Fade = 0.6f; // seconds

    private static readonly Color Unlit = new(0.5f, 0.5f, 0.5f, 1f);

    // Seconds, and beats before the first note.
    [Authored] private float TimeBetweenDemoNotes = 0.5f, TimeBetweenDemos = 5f;
    [Authored] private int DemoStartBeat = 2;
    [Authored] private SoundClip tick, ding, Whistle, SingClip, VictoryClip;
    [Authored] private AudioSourceHelper Source;
    [Authored] private ParticleSystem VictoryFX;

    /// <summary>Side by side under one parent.</summary>
    [Authored] private MeshRenderer[] BoardNotes = [];

    private readonly PropertyBlock paint = new();
    private Routine DemoRoutine;

    private bool Demoing => DemoRoutine is { IsDone: false };

    // ---- coming and going ----
    private void ComeOut()
    {
        Out = true;
        foreach (var crab in Everybody) crab.Reveal();
        worldItem.Report(WorldEvents.ACTIVATED);
        StartDemo();
    }

    private void Hide()
    {
        HideAllBoardNotes();
        // DemoSong may have switched the scale for its song.
        TableXylo.SwapNoteScale(false);
        Out = false;
        StopRoutines();
        DemoRoutine = null;
        foreach (var crab in Everybody) crab.Hide();
        UpdateProgressText();
    }

    private IEnumerable<CoconutCrab> Everybody => CoconutCrabDatas.Select(static c => c.CocoCrab).Concat(CrabDancers);

    private void Sing(CrabData singer) => singer.CocoCrab.Sing(SingClip, MathF.Pow(Semitone, singer.semiToneRaise));

    private void Clap()
    {
        if (Source != null && VictoryClip != null) Source.Play(VictoryClip);
        if (VictoryFX != null) VictoryFX.Play();
        foreach (var singer in CoconutCrabDatas) singer.CocoCrab.Clap();
        // Delays stay below 0.3 s: the third dancer (i = 2) with a roll of 2 gets (0.2 + 0.2) %
        // 0.3 = 0.1 s.
        for (int i = 0; i < CrabDancers.Length; i++) CrabDancers[i].DelayedClap(((0.1f * i) + (MathF.Round(SharedRandom.Range(0f, 3f)) / 10f)) % 0.3f);
    }

    // ---- its song ----
    private void StartDemo()
    {
        StopDemo();
        DemoRoutine = Start(DemoSong(IsFreePlay ? CurrentRandomSong : Songs[CurrentSong]));
    }

    private void StopDemo()
    {
        Stop(DemoRoutine);
        DemoRoutine = null;
    }

    private IEnumerator DemoSong(string song)
    {
        TableXylo.SwapNoteScale(song.Contains("C#D", StringComparison.Ordinal));
        yield return Wait.Seconds(TimeBetweenDemos);

        string[] notes = song.Split(' ');
        // Centres the song: 3 notes on a board of 7 start at place 2. A song longer than the board
        // starts at 0, and its surplus notes are sung without a light.
        int offset = Math.Max(0, (BoardNotes.Length - notes.Length) / 2);
        for (int i = offset; i < Math.Min(offset + notes.Length, BoardNotes.Length); i++)
        {
            BoardNotes[i].SceneObject.SetActive(true);
            Paint(BoardNotes[i], Unlit);
        }
        // On a board of 7, four notes take places 1 to 4, half a place off the middle, so songs of
        // even length shift the common parent.
        BoardNotes[0].Transform.Parent.LocalPosition = new Vector3(notes.Length % 2 == 0 ? EvenShift : 0f, 0f, 0f);

        for (int beat = 0; beat < DemoStartBeat + notes.Length; beat++)
        {
            // Negative while counting in: with DemoStartBeat at 2, beats 0 and 1 give -2 and -1,
            // so there is no singer and the whole band beats.
            int note = beat - DemoStartBeat;
            // By default a beat is 0.1 s, the singer's cue, 0.15 s, a tick, 0.25 s and another
            // tick. The cue comes early because the crab waits a frame and 0.05 s before it
            // sounds.
            yield return Wait.Seconds((TimeBetweenDemoNotes * 0.5f) - BeforeTick);
            var singer = note < 0 ? null : Array.FindLast(CoconutCrabDatas, c => c.label == notes[note]);
            foreach (var crab in Everybody)
                if (crab != singer?.CocoCrab) crab.Beat();
            if (singer is not null) Sing(singer);
            yield return Wait.Seconds(BeforeTick);
            Play(beat % 2 == 0 ? ding : tick);
            // Not waited for: a flash lasts 0.06 + 0.3 + 0.6 = 0.96 s, longer than a default beat,
            // and would hold up the song.
            if (singer is not null && note + offset < BoardNotes.Length) Start(FlashNoteColor(BoardNotes[note + offset], CoconutCrab.Brighten(singer.Color)));
            yield return Wait.Seconds(TimeBetweenDemoNotes * 0.5f);
            Play(tick);
        }
        yield return Wait.Seconds(TimeBetweenDemoNotes * 0.5f);
        Play(Whistle);
        HideAllBoardNotes();
    }

    private void Play(SoundClip clip) => this.PlayHere(clip, Volume);

    // ---- the board ----
    private void HideAllBoardNotes()
    {
        foreach (var note in BoardNotes)
        {
            Paint(note, Unlit);
            note.SceneObject.SetActive(false);
        }
    }

    private void Paint(MeshRenderer note, Color color)
    {
        paint.SetColor(PropertyName.Color, color);
        note.SetPropertyBlock(paint);
    }

    private IEnumerator FlashNoteColor(MeshRenderer note, Color color)
    {
        yield return Wait.Over(Flash * 0.5f, way => Paint(note, Color.LerpUnclamped(Unlit, color, Maths.SmoothStep(0f, 1f, way * 0.5f))));
        yield return Wait.Seconds(Glow);
        yield return Wait.Over(Fade, way => Paint(note, Color.LerpUnclamped(color, Color.White, Maths.SmoothStep(0f, 1f, way))));
    }
}
