/*
 * Puts its own container on the primary view and plays a clip for a set time, then takes both
 * away. Play starts this as a routine here, while PlayAsync can be run inside another routine.
 * Without a graphics or sound device that part is left out, and the wait still runs.
 */
using System.Collections;
using QuillfenVR.UI;

namespace QuillfenVR.Computer;

/// <summary>What the computer shows and plays while it starts.</summary>
[Needs(typeof(UIContainer))]
public class ComputerBootScreen : Component
{
    [Authored] private float duration = 3f;
    [Authored] private SoundClip bootClip;

    private ComputerOS os;

    public bool IsPlaying { get; private set; }

    private UIContainer Root => os != null && os.GraphicsDevice != null ? os.GraphicsDevice.PrimaryViewContext.Container : null;

    public void _SetOS(ComputerOS owner) => os = owner;
    public void Play() => Start(PlayAsync());

    public IEnumerator PlayAsync()
    {
        IsPlaying = true;
        if (Root is { } root) root.AddChildElement(Get<UIContainer>());
        if (os != null) os.PlaySound(bootClip);
        yield return Wait.Seconds(duration);
        CleanUp();
    }

    public void CleanUp()
    {
        // OnDisabled and the end of PlayAsync may both come here, and the second call must do
        // nothing.
        if (!IsPlaying) return;

        IsPlaying = false;
        if (Root is { } root) root.RemoveChildElement(Get<UIContainer>(), root.Transform);
        if (os != null && os.SoundDevice != null && bootClip != null) os.SoundDevice.StopAllSounds();
    }

    protected override void OnDisabled()
    {
        StopRoutines();
        CleanUp();
    }
}
