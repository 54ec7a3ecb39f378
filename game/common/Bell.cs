/*
 * Each pull of the cord notes the time and plays the sound; from that time alone, each frame works
 * out a dying swing, tilts the bell and takes the rope's last point along.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Rings and swings when its cord is pulled.</summary>
public class Bell : Component
{
    private const float FarthestSwing = 32f, SwingsPerSecond = 1.3f, SecondsOfSwing = 1.6f;

    [Authored] private PullCordController cord;
    [Authored] private SoundClip ring;

    /// <summary>Its last point hangs on the clapper.</summary>
    [Authored] private Line rope;

    /// <summary>
    /// Infinitely long ago, so that OnFrame returns at once until the first pull.
    /// </summary>
    private float rungAt = float.NegativeInfinity;
    private Vector3 clapper;

    /// <summary>
    /// Kept in the bell's own space, so that the point turns with it.
    /// </summary>
    protected override void OnCreated() => clapper = Transform.ToLocalPoint(rope.Transform.ToWorldPoint(rope[^1]));

    protected override void OnEnabled() => cord.OnPullCordPulled += Cord_OnPullCordPulled;

    protected override void OnDisabled()
    {
        cord.OnPullCordPulled -= Cord_OnPullCordPulled;
        rungAt = float.NegativeInfinity;
        Hang(0f);
    }

    private void Cord_OnPullCordPulled(PullCordController cord)
    {
        rungAt = Time.Now;
        this.PlayHere(ring);
        if (GetAbove<WorldItem>() is { } post) post.Report(WorldEvents.USED);
    }

    protected override void OnFrame()
    {
        float seconds = Time.Now - rungAt;
        // After 8 seconds, exp(-5) leaves about 0.2 of the 32.
        if (seconds > SecondsOfSwing * 5f) return;

        Hang(FarthestSwing * MathF.Exp(-seconds / SecondsOfSwing) * MathF.Sin(seconds * SwingsPerSecond * MathF.Tau));
    }

    private void Hang(float swing)
    {
        Transform.LocalRotation = Quaternion.AngleAxis(swing, Vector3.Right);
        // Only after the turn, as the clapper's world point depends on the new rotation.
        rope[^1] = rope.Transform.ToLocalPoint(Transform.ToWorldPoint(clapper));
    }
}
