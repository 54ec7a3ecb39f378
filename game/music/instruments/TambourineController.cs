/*
 * Listens to its own movement along its y axis and to the free hand. Each frame puts a new speed
 * into a short history and takes the mean; a mean beyond the threshold readies one side, and the
 * change of sign that follows plays it, so the jingle comes at the turn of a shake. While it is
 * held, the other hand is also checked, and rings it on entering the skin fast enough.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Jingles with each turn of a shake, and rings when the other hand hits it.</summary>
public class TambourineController : PropertyItem, IStrummedByOtherHand, IWorksByTrigger
{
    private const float StrokeHeight = 0.16f, VolumePerSpeed = 0.5f;

    /// <summary>The skin in its middle. It turns away from whoever takes it.</summary>
    [Authored] private Transform skin;

    /// <summary>How large it is, and how near a hand has to come to hit it.</summary>
    [Authored] private float skinRadius = 0.13f, skinDepth = 0.06f;

    // Shaken one way, and the other; and hit.
    [Authored] private SoundClip[] leftTambourine = [], rightTambourine = [], hitTambourine = [];
    [Authored] private ParticleSystem pfxHit;
    [Authored] private float speedThreshold = 1f, minVolume = 0.3f;

    private readonly float[] velocitys = new float[5]; // along its own y, the newest first
    private Vector3 lastPosition;
    private float avgDSpeed;
    private bool isPosPlaybackReady, isNegPlaybackReady, isHandAtSkin;

    Transform IStrummedByOtherHand.Strings => skin;
    Vector3 IStrummedByOtherHand.StrokeFrom => Vector3.Up * StrokeHeight;
    Vector3 IStrummedByOtherHand.StrokeTo => default;

    protected override void OnEnabled()
    {
        base.OnEnabled();
        // Start from here with no speed, or the way covered while disabled would count as a shake.
        lastPosition = Transform.Position;
        Array.Clear(velocitys);
        PickupableItem.OnGrabbed += Grabbed;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        PickupableItem.OnGrabbed -= Grabbed;
    }

    /// <summary>
    /// Points the skin away from the grabbing hand, with the height taken out so that it only turns
    /// about the y axis.
    /// </summary>
    private void Grabbed(GrabbableItem item, InteractionHandController hand) =>
        skin.LocalRotation = Quaternion.LookRotation(MathUtils.SetY(-Transform.ToLocalPoint(hand.GetGrabPointPos()), 0f), Vector3.Up);

    protected override void OnFrame()
    {
        if (Time.Delta <= 0f || PickupableItem.Rigidbody is not { IsAsleep: false }) return;

        // Moves each speed one place on and drops the oldest, which frees the first place.
        Array.Copy(velocitys, 0, velocitys, 1, velocitys.Length - 1);
        // Where it was, seen from where it is, so the sign is opposite to the movement: 0.01 up
        // its own y in 0.01 seconds gives -1.
        velocitys[0] = Transform.ToLocalPoint(lastPosition).y / Time.Delta;
        lastPosition = Transform.Position;
        avgDSpeed = 0f;
        foreach (float speed in velocitys) avgDSpeed += speed / velocitys.Length;

        // With a threshold of 1, means of 0.4, 1.2, 0.5 and -0.1 ready this side at 1.2 and play
        // at -0.1. A shake that gets no further than 0.8 stays silent.
        if (avgDSpeed < 0f && isPosPlaybackReady)
        {
            isPosPlaybackReady = false;
            Play(leftTambourine, MathF.Abs(avgDSpeed));
        }
        else if (avgDSpeed > 0f && isNegPlaybackReady)
        {
            isNegPlaybackReady = false;
            Play(rightTambourine, MathF.Abs(avgDSpeed));
        }
        // After the checks above, and kept once set: the mean passes through slower values before
        // it turns.
        isPosPlaybackReady |= avgDSpeed > speedThreshold;
        isNegPlaybackReady |= avgDSpeed < -speedThreshold;
        if (PickupableItem.IsCurrInHand) FeelOtherHand(PickupableItem.CurrInteractableHand.OtherHandInteractionHandController);
    }

    private void FeelOtherHand(InteractionHandController hand)
    {
        var place = Transform.ToLocalPoint(hand.HandController.TrackedTransform.Position);
        bool wasAtSkin = isHandAtSkin;
        // A flat cylinder about the y axis: less than skinDepth above or below, and less than
        // skinRadius from the middle.
        isHandAtSkin = MathF.Abs(place.y) < skinDepth && MathUtils.SetY(place, 0f).Length < skinRadius;
        // Only coming in counts; a hand that rests on the skin has to leave before it can hit
        // again.
        if (!isHandAtSkin || wasAtSkin) return;

        // The hand's speed is negated to match the reversed sign of avgDSpeed. Hand at 2 and
        // tambourine at 1, both up, give -2 and -1, and so a speed of 1 between them.
        float speed = MathF.Abs(-Transform.ToLocalDirection(hand.GetHandVelocity()).y - avgDSpeed);
        if (speed > speedThreshold) Play(hitTambourine, speed * VolumePerSpeed);
    }

    private void Play(SoundClip[] clips, float volume)
    {
        // Neither a weak turn nor a hard hit leaves the range: a hit at speed 3 asks for 1.5 and
        // gets 1.
        AudioManager.Instance.Play(MathUtils.Random(clips), Transform, Math.Clamp(volume, minVolume, 1f));
        pfxHit.Play();
        Get<LiveMusic>().PlayNote();
    }
}
