using QuillfenVR.Audio;
using QuillfenVR.Teleportation;

namespace QuillfenVR;

/// <summary>Says beside the hand what a key would do there, one thing at a time, until the player has done it once.</summary>
public class HandHints : Component
{
    private const string Key = "Learnt ";
    private const float Pause = 0.4f, SecondsUntilTravel = 60f;

    [Authored] private DesktopControls controls;
    [Authored] private Panel panel;

    /// <summary>The hint's place as seen from the middle of the hand, in points.</summary>
    [Authored] private Vector2 beside = new(0f, 110f);

    private readonly bool[] isLearnt = new bool[Enum.GetValues<Lesson>().Length];
    private readonly Layout[] cards = new Layout[Enum.GetValues<Lesson>().Length];
    private DesktopPlayer player;
    private HelpPanel help; // says it all
    private CaptionHUDController captions;
    private Lesson lesson, shown;
    private float since, secondsPlayed;
    private bool isSomebodyThere;

    protected override void OnStarted()
    {
        player = GetAbove<DesktopPlayer>();
        help = player.GetBelow<HelpPanel>();
        captions = CaptionManager.Instance.GetBelow<CaptionHUDController>();
        controls.Label(SceneObject);
        foreach (var card in AllBelow<Layout>(includeInactive: true))
            if (Enum.TryParse<Lesson>(card.Name, out var about)) cards[(int)about] = card;
        for (int i = 0; i < isLearnt.Length; i++) isLearnt[i] = cards[i] is null || Settings.GetInt(Key + (Lesson)i) != 0;
    }

    protected override void OnFrame()
    {
        // A run that nobody watches stays free of it.
        isSomebodyThere |= Input.Mouse.Moved != Vector2.Zero || Input.Keys.HasChanged || Input.Pad.HasChanged;
        if (!isSomebodyThere) return;

        secondsPlayed += Time.RealDelta;
        if (player.Lessons.Does(lesson)) Learn(lesson);
        if (player.Lessons.Does(Lesson.Return)) Learn(Lesson.Return); // also from a hand that was full
        var now = player.Lessons.Find();
        while (now != Lesson.None && isLearnt[(int)now]) now = player.Lessons.FindAfter(now);
        if (now == Lesson.Travel && (((secondsPlayed < SecondsUntilTravel || player.Lessons.IsBusy) && !player.IsAtDeadEnd) || !CanLeave)) now = Lesson.None;
        if (now != lesson) (lesson, since) = (now, Time.RealNow);
        Show(Time.RealNow > since + Pause && !help.IsOpen ? lesson : Lesson.None);
    }

    /// <summary>False on the stage during one's own act, say.</summary>
    private static bool CanLeave => TeleportManager.Instance.RegisteredNetworks.Any(static n => n.Zones.Any(TeleportManager.Instance.CanReach));

    private void Learn(Lesson done)
    {
        if (isLearnt[(int)done]) return;

        isLearnt[(int)done] = true;
        Settings.Set(Key + done, 1);
    }

    private void Show(Lesson about)
    {
        if (about != shown)
        {
            if (cards[(int)shown] is { } old) old.SceneObject.SetActive(false);
            if (cards[(int)about] is { } next) next.SceneObject.SetActive(true);
            shown = about;
        }
        if (cards[(int)shown] is not { } card) return;

        var room = (panel.Size - card.Place.Size) * 0.5f;
        bool isBelow = player.Lessons.LooksOverHand || about is Lesson.Pose or Lesson.Wave; // above the hands a pose is shown, and above a belly is a face
        var at = Vector2.Scale(player.Lessons.FindInView(about) - new Vector2(0.5f, 0.5f), panel.Size) + (isBelow ? -beside : beside);
        card.Shift = BesideCaptions(new(Math.Clamp(at.x, -room.x, room.x), Math.Clamp(at.y, -room.y, room.y)), card.Place.Size);
    }

    /// <summary>A new memory and what somebody says are read first: a hint goes above or below, towards the middle of the view.</summary>
    private Vector2 BesideCaptions(Vector2 at, Vector2 size)
    {
        var (half, whole) = (new Vector2(0.5f, 0.5f), new Vector2(1f / panel.Size.x, 1f / panel.Size.y));
        var card = captions.FindCardOver(new(Vector2.Scale(at - (size * 0.5f), whole) + half, Vector2.Scale(size, whole)));
        bool isLow = card.Center.y < 0.5f;
        if (card.height > 0f) at.y = (((isLow ? card.Max.y : card.y) - 0.5f) * panel.Size.y) + (size.y * (isLow ? 0.5f : -0.5f));
        return at;
    }
}
