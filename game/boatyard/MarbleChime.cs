/*
 * A body that enters the trigger sets the time of ringing, from which each frame works out a swing
 * that dies away.
 */
using QuillfenVR.Audio;

/// <summary>A little bell over the marble run: it sounds and swings when a marble runs past below it.</summary>
public class MarbleChime : Component
{
    private const float FarthestSwing = 26f, SwingsPerSecond = 2.6f, SecondsOfSwing = 0.5f;

    [Authored] private Transform bell;
    [Authored] private SoundClip note;

    private Quaternion rest;
    /// <summary>
    /// Endlessly long ago, so the bell hangs still until first rung.
    /// </summary>
    private float rungAt = float.NegativeInfinity;

    protected override void OnStarted() => rest = bell.LocalRotation;

    protected override void OnTriggerEntered(Collider other)
    {
        // Colliders without a body, and kinematic bodies, don't ring it.
        if (other.Body is not { IsKinematic: false }) return;

        rungAt = Time.Now;
        this.PlayHere(note);
    }

    protected override void OnFrame()
    {
        float seconds = Time.Now - rungAt;
        // After 2.5 seconds less than 0.2 of the 26 degrees are left.
        if (seconds > SecondsOfSwing * 5f) return;

        float swing = FarthestSwing * MathF.Exp(-seconds / SecondsOfSwing) * MathF.Sin(seconds * SwingsPerSecond * MathF.Tau);
        bell.LocalRotation = rest * Quaternion.AngleAxis(swing, Vector3.Forward);
    }
}
