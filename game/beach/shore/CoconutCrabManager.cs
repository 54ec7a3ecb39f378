/*
 * Listens to the table's xylophone and to those laid in the collection zone, and compares their
 * notes with the tunes it waits for. Each hit goes through OnNoteHit, which adds the label to
 * SongTracker and has JudgeSong look for the summoning tune and, once Out is set, the current
 * song. CurrentPlayList and CurrentSong hold the place in the authored lists; a negative list, or
 * Goal1 completed, means free play with random songs. OnFrame watches the silence after the last
 * note and either starts the demo again or hides the band.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Teleportation;

/// <summary>A band of crabs that comes out for a certain tune, sings another one, and wants to hear it back.</summary>
/// <remarks>Here: who listens, and what is a right answer. How the band sings stands beside it.</remarks>
public partial class CoconutCrabManager : Component
{
    private const int LongestMemory = 50, FreePlay = -1;

    // Seconds.
    private const float Patience = 25f, PauseBeforeDemo = 0.25f, BeforeClap = 0.5f, BeforeHiding = 1.3f;

    /// <summary>A singer and its note.</summary>
    public class CrabData
    {
        public string label = "";
        public CoconutCrab CocoCrab;
        public Color Color = new(0f, 0f, 1f, 1f);
        public int semiToneRaise;
    }

    /// <summary>Notes with blanks between them.</summary>
    public class Playlist
    {
        public string[] Songs = [];
    }

    /// <summary>Whoever leaves it sends the crabs home.</summary>
    [Authored] private TeleportZoneData ZoneData;
    [Authored] private Playlist[] Playlists = [];
    [Authored] private string SummonSong = "G F E B";
    [Authored] private float SongTrackResetTime = 3f;
    [Authored] private CrabData[] CoconutCrabDatas = [];
    [Authored] private CoconutCrab[] CrabDancers = [];

    // The xylophone of shells, and where others of a kind are heard, too.
    [Authored] private MusicGameXylo TableXylo;
    [Authored] private BaseCollectionZone collectionZone;
    [Authored] private WorldItemData itemDataToTrigger;
    [Authored] private WorldItem worldItem;

    /// <summary>Until it is reached, the songs come in their order.</summary>
    [Authored] private GoalData Goal1;
    [Authored] private Text ProgressText;

    /// <summary>Those that lie there. The zone may have emptied itself before this component hears that its place falls asleep.</summary>
    private readonly List<XylophoneController> heard = [];
    private int CurrentPlayList, CurrentSong;
    private string SongTracker = "", CurrentRandomSong = "";
    private float LastNoteTime;
    private bool Out;

    private bool IsFreePlay => CurrentPlayList < 0 || GoalManager.Instance.IsGoalCompleted(Goal1);
    /// <summary>
    /// Must not be read while CurrentPlayList is FreePlay, as that would index Playlists with -1.
    /// Test IsFreePlay first.
    /// </summary>
    private string[] Songs => Playlists[CurrentPlayList].Songs;

    protected override void OnStarted()
    {
        foreach (var singer in CoconutCrabDatas) singer.CocoCrab.UpdateColor(singer.Color);
        HideAllBoardNotes();
        if (GoalManager.Instance.IsGoalCompleted(Goal1)) (CurrentPlayList, CurrentSong) = (FreePlay, 0);
        CurrentRandomSong = RandomSong();
        UpdateProgressText();
    }

    protected override void OnEnabled()
    {
        collectionZone.OnItemEnterTrigger += ItemEntered;
        collectionZone.OnItemExitTrigger += ItemLeft;
        TableXylo.OnNoteHit += OnNoteHit;
        TeleportManager.Instance.OnTeleportFadeOutBegan += PlayerLeaves;
    }

    protected override void OnDisabled()
    {
        collectionZone.OnItemEnterTrigger -= ItemEntered;
        collectionZone.OnItemExitTrigger -= ItemLeft;
        // A xylophone may have been destroyed since it was added, hence the test before it is let
        // go.
        foreach (var xylophone in heard)
            if (xylophone) xylophone.OnNoteHit -= OnNoteHit;
        heard.Clear(); // they come in anew
        TableXylo.OnNoteHit -= OnNoteHit;
        TeleportManager.Instance?.OnTeleportFadeOutBegan -= PlayerLeaves;
        // Score and FinishSeries leave these with TimeManager; a pending one must not reach a band
        // that is disabled.
        TimeManager.CancelInvoke(Hide);
        TimeManager.CancelInvoke(Clap);
    }

    private void ItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        // A xylophone already in the list is passed over, since a second subscription would count
        // each of its notes twice.
        if (item.WorldItem.Data != itemDataToTrigger || item.GetBelow<XylophoneController>() is not { } xylophone || heard.Contains(xylophone)) return;

        heard.Add(xylophone);
        xylophone.OnNoteHit += OnNoteHit;
    }

    private void ItemLeft(PhysicsItem item, BaseCollectionZone zone)
    {
        // Inactive ones are sought too, so that one switched off is still let go. Remove gives
        // false for one that was never taken in.
        if (item.GetBelow<XylophoneController>(includeInactive: true) is { } xylophone && heard.Remove(xylophone)) xylophone.OnNoteHit -= OnNoteHit;
    }

    /// <summary>
    /// A teleport hides the band as soon as the fade begins, wherever it leads.
    /// </summary>
    private void PlayerLeaves(TeleportZone to, TeleportZone from, float blackScreenTime) => Hide();

    protected override void OnFrame()
    {
        if (!Out) return;

        float silence = Time.Now - LastNoteTime;
        // Demos repeat until one ends with Patience used up. By default a song of 5 notes takes
        // about 5 + 7 × 0.5 + 0.25 = 8.75 s, so a band summoned at 0 and left unanswered hides
        // after its third demo, at about 26 s.
        if (TeleportManager.Instance.CurrentZoneData != ZoneData || (!Demoing && silence > Patience)) Hide();
        else if (!Demoing && silence > PauseBeforeDemo) StartDemo();
    }

    // ---- what it hears ----
    private void OnNoteHit(string label)
    {
        if (Array.Find(CoconutCrabDatas, c => c.label == label) is { } singer) Sing(singer);
        // Compared before LastNoteTime is renewed, or the pause would always be zero. The length
        // is the one before this note: one-letter labels take two characters each, so 26 notes
        // (52) can gather and the 27th starts afresh.
        if (Time.Now - LastNoteTime > SongTrackResetTime || SongTracker.Length > LongestMemory) SongTracker = "";
        SongTracker += $"{label} ";
        // Comes before JudgeSong, because ComeOut may start a new demo there, which has to go on.
        StopDemo();
        JudgeSong();
        LastNoteTime = Time.Now;
    }

    /// <summary>Whole notes: C2 is no C.</summary>
    private bool Heard(string song) => $" {SongTracker}".Contains($" {song} ", StringComparison.Ordinal);

    private void JudgeSong()
    {
        if (Heard(SummonSong)) ComeOut();
        if (Out && IsFreePlay && Heard(CurrentRandomSong))
        {
            // Has to come before Songs is read, as the list may be -1 here. With Goal1 completed
            // IsFreePlay stays true all the same; without it, the songs of the first list are
            // wanted again.
            CurrentPlayList = 0;
            CurrentSong = (CurrentSong + 1) % Songs.Length;
            CurrentRandomSong = RandomSong();
            Score();
        }
        else if (Out && !IsFreePlay && Heard(Songs[CurrentSong]))
        {
            if (CurrentSong < Songs.Length - 1)
            {
                CurrentSong++;
                Score();
            }
            else if (CurrentPlayList > 0)
            {
                (CurrentPlayList, CurrentSong) = ((CurrentPlayList + 1) % Playlists.Length, 0);
                TimeManager.Invoke(Hide, BeforeHiding);
                Score();
            }
            else FinishSeries();
        }
        // The hit has stopped any demo midway, so the demo can no longer clear the board itself.
        HideAllBoardNotes();
    }

    private void Score()
    {
        WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(worldItem.Data, WorldEvents.SCORED, 0f);
        TimeManager.Invoke(Clap, BeforeClap);
        UpdateProgressText();
    }

    /// <summary>
    /// Out is cleared at once, so that OnFrame starts no demo while the clap (after 0.5 s) and the
    /// hiding (after 1.3 s) are pending. The progress text is brought up to date by Hide.
    /// </summary>
    private void FinishSeries()
    {
        WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(worldItem.Data, WorldEvents.USED_PARTIALLY, 1f);
        (CurrentPlayList, CurrentSong, CurrentRandomSong, Out) = (FreePlay, 0, RandomSong(), false);
        TimeManager.Invoke(Hide, BeforeHiding);
        TimeManager.Invoke(Clap, BeforeClap);
    }

    private string RandomSong()
    {
        const string Anthem = "C#D AD FD BD F#HighD DD";
        // Cut to whole numbers, the draws give 3 to 7 notes and indexes 0 to 7, so
        // CoconutCrabDatas needs at least eight singers. Staying just under 8 keeps the cast from
        // giving 8 even if the bound itself is drawn.
        const float Ordinary = 0.992f, MostNotes = 7.9999f;
        // The anthem holds "C#D", which also makes DemoSong switch the xylophone's scale.
        if (SharedRandom.Value > Ordinary) return Anthem;

        string[] notes = new string[(int)SharedRandom.Range(3f, MostNotes)];
        for (int i = 0; i < notes.Length; i++) notes[i] = CoconutCrabDatas[(int)SharedRandom.Range(0f, MostNotes)].label;
        return string.Join(' ', notes);
    }

    private void UpdateProgressText()
    {
        // Counted from one: CurrentSong 1 in a list of five reads "2 of 5".
        ProgressText.Value = IsFreePlay ? "Free\nPlay!" : string.Create(CultureInfo.InvariantCulture, $"{CurrentSong + 1} of {Songs.Length}");
        if (IsFreePlay) ProgressText.Size = 0.45f;
    }
}
