using QuillfenVR;

/// <summary>Keys in a row, each with a note of its own.</summary>
public class PianoController : Component
{
    [Authored] private PlayNoteInPitch notes;

    /// <summary>The keys from low to high.</summary>
    [Authored] private PushableButton[] keys = [];

    protected override void OnEnabled()
    {
        foreach (var key in keys) key.OnButtonPushed += Play;
    }

    protected override void OnDisabled()
    {
        foreach (var key in keys) key.OnButtonPushed -= Play;
    }

    private void Play(PushableButton key)
    {
        notes.PlayNote(Array.IndexOf(keys, key), key.Transform);
        Get<LiveMusic>().PlayNote();
    }
}
