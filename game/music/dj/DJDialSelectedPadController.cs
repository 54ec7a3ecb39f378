/*
 * Lets a dial choose which clip the inherited button sends. The tint follows the snap index, while
 * a push reads the index afresh, so clips and colors must stand in the same order.
 */
using QuillfenVR;

/// <summary>Hands the board the sound to which its dial points, and wears that sound's colour.</summary>
public class DJDialSelectedPadController : DJDrumPadController
{
    [Authored] private GrabbableHinge dial;
    [Authored] private SoundClip[] clips = [];

    /// <summary>One for each sound.</summary>
    [Authored] private Color[] colors = [];
    [Authored] private MeshRenderer buttonMeshRenderer;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        dial.OnSnapIndexSelected += Show;
    }

    protected override void OnStarted() => Show(dial, dial.CurrentSnapIndex);

    protected override void OnDisabled()
    {
        base.OnDisabled();
        dial.OnSnapIndexSelected -= Show;
    }

    private void Show(GrabbableHinge turned, int choice)
    {
        if (choice >= 0 && choice < colors.Length) buttonMeshRenderer.Tint = colors[choice];
    }

    /// <summary>
    /// Replaces the base method without calling it, so playClip is not sent here. An index outside
    /// clips sends nothing.
    /// </summary>
    protected override void ButtonPushed(PushableButton pushed)
    {
        int choice = dial.CurrentSnapIndex;
        if (choice >= 0 && choice < clips.Length) Press(clips[choice]);
    }
}
