/*
 * Turns contacts with the listed colliders into a ding whose volume follows the speed of impact,
 * with a least pause between two dings.
 */
using QuillfenVR.Audio;

/// <summary>Rings when something that may ring it strikes it, the louder the harder.</summary>
public class BoatBell : Component
{
    [Authored] private List<Collider> listenColliders = [];

    /// <summary>Metres a second.</summary>
    [Authored] private float minForceForDing = 0.3f;
    [Authored] private float minTimeBetweenDings = 0.2f;
    [Authored] private SoundClip dingClip;

    /// <summary>
    /// Lets the first strike pass the pause check, whatever the clock says.
    /// </summary>
    private float lastDingTime = float.NegativeInfinity;

    protected override void OnContactBegan(Contact contact)
    {
        float speed = contact.RelativeVelocity.Length;
        if (speed <= minForceForDing || Time.Now < lastDingTime + minTimeBetweenDings || !listenColliders.Contains(contact.Other)) return;

        lastDingTime = Time.Now;
        // Volume is half the speed, capped: 0.8 m/s plays at 0.4, and from 2 m/s on it is full.
        if (dingClip != null) this.PlayHere(dingClip, MathF.Min(speed * 0.5f, 1f), SharedRandom.Range(0.95f, 1.05f));
    }
}
