using QuillfenVR;

/// <summary>Copies of a thing that sway don't sway in step.</summary>
public class RandomizeAnimationTimeOnEnable : Component
{
    [Authored] private ClipPlayer anim;

    protected override void OnEnabled()
    {
        anim.SetToNormalizedTimeAndSample(SharedRandom.Value);
        anim.Play();
        anim[anim.Clip.Name].Speed = SharedRandom.Range(0.95f, 1.05f);
    }
}
