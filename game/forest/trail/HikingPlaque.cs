/*
 * Hands out one clip at a time, in a fixed round, and shows a display under its pivot at most
 * once. Setup fills in clips and display; after that a push shows the display if it isn't there
 * yet, and ChooseWords gives the next clip.
 */
using QuillfenVR;

/// <summary>Tells something of its place to whoever pushes its button: another thing each time.</summary>
public class HikingPlaque : TalkingPlaque
{
    [Authored] private Transform displayPivot;

    /// <summary>Off, the display comes with the first push.</summary>
    [Authored] private bool spawnDisplayImmediately;

    private SoundClip[] voClips = [];
    private int nextClipInt;
    private SceneObject displayPrefab;
    private bool hasDisplay;

    public void Setup(SoundClip initialResponse, SoundClip[] furtherResponses, SceneObject display)
    {
        if (initialResponse == null) Log.Error($"Plaque does not have an initial VO response: {Name}", this);
        // A missing first response is logged but keeps its place in the round.
        voClips = [initialResponse, .. furtherResponses];
        displayPrefab = display;
        if (spawnDisplayImmediately) ShowDisplay();
    }

    private void ShowDisplay()
    {
        if (hasDisplay || displayPrefab == null) return;

        hasDisplay = true;
        var display = SpawnUtils.SpawnFromTemplate(displayPrefab, parent: displayPivot).Transform;
        (display.LocalPosition, display.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
    }

    protected override void Button_OnButtonPushed(PushableButton pushed)
    {
        base.Button_OnButtonPushed(pushed);
        ShowDisplay();
    }

    protected override IEnumerable<SoundClip> ChooseWords()
    {
        // Before Setup there are no clips, and index 0 would be out of range.
        if (voClips.Length == 0) yield break;

        var clip = voClips[nextClipInt];
        // Three clips give 0, 1, 2, 0. The index moves on before the null check, so an empty entry
        // costs one silent turn and doesn't hold up the round.
        nextClipInt = (nextClipInt + 1) % voClips.Length;
        if (clip != null) yield return clip;
    }
}
