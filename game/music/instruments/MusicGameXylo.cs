/// <summary>A row of musical shells as a xylophone: each has a name and a pitch, and there are two scales of them.</summary>
public class MusicGameXylo : Xylophone
{
    [Authored] private List<XylophoneNote> notes2 = [];

    private MusicGameShellNote[] shells = [];

    public List<XylophoneNote> CurrentNoteScale { get; private set; }

    protected override void OnCreated() => CurrentNoteScale = notes;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        shells = [.. notes.Concat(notes2).Select(static n => n.noteCollider.GetAbove<MusicGameShellNote>())];
        foreach (var shell in shells) shell.OnHit += ShellHit;
    }

    protected override void OnDisabled()
    {
        foreach (var shell in shells) shell.OnHit -= ShellHit;
    }

    public void SwapNoteScale(bool toggle)
    {
        CurrentNoteScale = toggle ? notes2 : notes;
        CreateNoteDictionary(CurrentNoteScale);
    }

    public void ShellHit(Collider colliderHit, float relativeVelocity) => Strike(colliderHit, relativeVelocity);
}
