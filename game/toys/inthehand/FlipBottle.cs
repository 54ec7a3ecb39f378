using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Thrown with a spin, and it lands on its foot: somebody cheers.</summary>
public class FlipBottle : Component, IFlipped
{
    /// <summary>Radians a second, squared.</summary>
    private const float EnoughSpin = 8f;

    /// <summary>Metres a second, upwards.</summary>
    private const float LeastToss = 1f;
    private const float Upright = 0.98f, AlmostUpright = 0.8f;

    [Authored] private Transform centerOfMass;
    [Authored] private PickupableItem intItem;
    [Authored] private ParticleSystem particleToPlay;

    /// <summary>One after the other, and over again.</summary>
    [Authored] private SoundClip[] soundClipToPlay = [];

    private bool isFlipped, isTossed;
    private int timeFlipped;

    /// <summary>A new one after each time that the bottle hung somewhere, as in the backpack.</summary>
    private Body Bottle => intItem.Rigidbody;

    protected override void OnCreated() => Get<Body>().CenterOfMass = centerOfMass.LocalPosition;

    protected override void OnEnabled()
    {
        intItem.OnGrabbed += IntItem_OnGrabbed;
        intItem.OnReleasedWasNotSwappedBetweenHands += IntItem_OnLetGo;
    }

    protected override void OnDisabled()
    {
        intItem.OnGrabbed -= IntItem_OnGrabbed;
        intItem.OnReleasedWasNotSwappedBetweenHands -= IntItem_OnLetGo;
    }

    private void IntItem_OnGrabbed(GrabbableItem item, InteractionHandController hand) => isFlipped = false;
    private void IntItem_OnLetGo(GrabbableItem item, InteractionHandController hand)
    {
        if (IsActive) Start(LookAtSpin(hand.Guide?.Throw ?? Vector3.Zero));
    }

    /// <summary>The hand's push takes effect with the next step.</summary>
    /// <param name="toss">By a pointer, which has no wrist to give it a spin.</param>
    private IEnumerator LookAtSpin(Vector3 toss)
    {
        yield return null;

        isTossed = toss.y > LeastToss;
        if (isTossed && Bottle != null)
            Bottle.AngularVelocity = Vector3.Cross(Vector3.Up, toss).Normalized * (MathF.Tau / IFlipped.Seconds * (1f + (Bottle.AngularDrag * IFlipped.Seconds * 0.5f)));
        isFlipped = Bottle != null && Bottle.AngularVelocity.LengthSquared > EnoughSpin;
    }

    /// <summary>Who has it turn over once has it land as well.</summary>
    protected override void OnContactBegan(Contact contact)
    {
        if (isTossed && Transform.Up.y > AlmostUpright) Bottle.Halt();
        isTossed = false;
    }

    protected override void OnFrame()
    {
        if (!isFlipped || Bottle is not { IsAsleep: true } || Transform.Up.y <= Upright) return;

        isFlipped = false;
        DoReward();
    }

    private void DoReward()
    {
        Log.Info("AWARD! BOTTLE IS UPRIGHT!", this);
        particleToPlay.Play();
        this.PlayHere(soundClipToPlay[timeFlipped++ % soundClipToPlay.Length]);
        intItem.WorldItem.Report(WorldEvents.USED);
    }
}
