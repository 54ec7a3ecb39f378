/*
 * Counts down a random wait and plays the blink clip each time it runs out.
 */
namespace QuillfenVR;

/// <summary>Blinks now and then, whatever face the avatar makes.</summary>
public class AvatarBlinks : Component
{
    private const float Shortest = 0.5f, Longest = 6.5f;

    [Authored] private ClipPlayer player;
    [Authored] private AnimationClip blink;

    /// <summary>
    /// Starts at 0, so the first blink comes on the first frame.
    /// </summary>
    private float timeToWait;

    protected override void OnCreated() => player.AddClip(blink);

    protected override void OnFrame()
    {
        timeToWait -= Time.Delta;
        if (timeToWait > 0f) return;

        timeToWait = SharedRandom.Range(Shortest, Longest);
        player.Play(blink.Name);
    }
}
