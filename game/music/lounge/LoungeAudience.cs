using QuillfenVR;

/// <summary>Has something to cheer about when somebody has played for a while.</summary>
public class LoungeAudience : Component
{
    /// <summary>It is activated then.</summary>
    [Authored] private WorldItemData kind;
    [Authored] private int notesUntilCheer = 16;

    /// <summary>Seconds after which they think of something else.</summary>
    [Authored] private float longestPause = 4f;

    private int notes;
    private float lastNote;

    protected override void OnEnabled() => LiveMusic.OnNote += Hear;
    protected override void OnDisabled() => LiveMusic.OnNote -= Hear;

    private void Hear(LiveMusic music)
    {
        notes = Time.Now > lastNote + longestPause ? 1 : notes + 1;
        lastNote = Time.Now;
        if (notes < notesUntilCheer) return;

        notes = 0;
        WorldEventsManager.Instance.EventOccurredSingleItem(kind, WorldEvents.ACTIVATED);
    }
}
