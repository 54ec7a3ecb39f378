/*
 * Plays the swimming clip, and on Spin blends into the spin and, 0.41 s later, back to swimming.
 */
using System.Collections;

/// <summary>Swims, and turns about itself for joy.</summary>
public class DolphinController : Component
{
    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip swimAnimClip, spinAnimClip;

    private Routine spin;

    protected override void OnEnabled() => anim.Play(swimAnimClip.Name);

    public void Spin()
    {
        // Otherwise the earlier spin's return to swimming would cut the new one short.
        Stop(spin);
        spin = Start(SpinAsync());
    }

    private IEnumerator SpinAsync()
    {
        anim.CrossFade(spinAnimClip.Name, 0.15f);
        yield return Wait.Seconds(0.41f);
        anim.CrossFade(swimAnimClip.Name, 1.2f);
    }
}
