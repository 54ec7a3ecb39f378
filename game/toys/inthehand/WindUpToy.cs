/*
 * Each activation of the pull string starts one coroutine, which plays a note and pushes the
 * rigidbody a set number of times. A new pull replaces the running dance, and disabling the
 * component ends it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Hops about and plays its tune, for as long as its string was drawn.</summary>
public class WindUpToy : Component
{
    [Authored] private PullStringController pullString;
    [Authored] private PhysicsItem physicsItem;
    [Authored] private int hops = 12;
    [Authored] private float secondsBetweenHops = 0.22f;

    /// <summary>Metres a second: up, and any way round.</summary>
    [Authored] private float hopSpeed = 0.7f, turnSpeed = 3f;

    /// <summary>One for each hop, round and round.</summary>
    [Authored] private SoundClip[] notes = [];

    private Routine dance;

    protected override void OnStarted() => pullString.SetHostPhysicsItem(physicsItem);
    protected override void OnEnabled() => pullString.OnActivated += PullString_OnActivated;

    protected override void OnDisabled()
    {
        pullString.OnActivated -= PullString_OnActivated;
        Stop(dance);
    }

    private void PullString_OnActivated(PullStringController controller)
    {
        // Without this, a second pull would leave two dances running at once, with doubled notes
        // and pushes.
        Stop(dance);
        dance = Start(Dance());
    }

    private IEnumerator Dance()
    {
        // The wait comes before each hop, so with the defaults the last of 12 hops comes about 2.6
        // seconds after the pull.
        var untilNextHop = Wait.Seconds(secondsBetweenHops);
        for (int hop = 0; hop < hops; hop++)
        {
            yield return untilNextHop;

            // With 5 notes, hop 7 plays notes[2]. The length check also keeps the remainder from
            // dividing by zero.
            if (notes.Length > 0) AudioManager.Instance.Play(notes[hop % notes.Length], Transform);
            // In a hand, only the push is skipped: the tune and the hop count go on.
            if (!physicsItem.HasRigidbody || physicsItem.IsBeingHeldIncludingParents) continue;

            var body = physicsItem.PrimaryRigidbody;
            body.AddForce(Vector3.Up * hopSpeed, ForceKind.VelocityChange);
            body.AddTorque(Vector3.Up * SharedRandom.Range(-turnSpeed, turnSpeed), ForceKind.VelocityChange);
        }
    }
}
