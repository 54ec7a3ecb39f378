using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Soft as a pudding: sinks under a hand, and wobbles once it is let go.</summary>
public class SquishesUnderHand : Component
{
    // How far it sinks under its own weight, and how it swings back there.
    private const float Sag = 0.2f, Stiffness = 300f, Damping = 4f;

    /// <summary>A hand that is so far down, as a part of the height, has squashed it.</summary>
    private const float Deepest = 0.7f;

    [Authored] private SquishableItem item;
    [Authored] private BodyPartItemCollectionZone zone;

    /// <summary>Metres from its foot to its top.</summary>
    [Authored] private float height = 0.1f;
    [Authored] private SoundClip squishSound;

    private float amount = Sag, speed;

    protected override void OnEnabled() => zone.OnFirstHandEntered += Zone_OnFirstHandEntered;
    protected override void OnDisabled() => zone.OnFirstHandEntered -= Zone_OnFirstHandEntered;

    private void Zone_OnFirstHandEntered(BodyPartItem hand) => AudioManager.Instance.Play(squishSound, Transform);

    protected override void OnFrame()
    {
        speed += ((Sag - amount) * Stiffness - speed * Damping) * Time.Delta;
        amount += speed * Time.Delta;
        foreach (var hand in zone.DetectedHandControllers)
        {
            float pressed = MathF.Min((1f - Transform.ToLocalPoint(hand.Transform.Position).y / height) / Deepest, 1f);
            if (pressed > amount) (amount, speed) = (pressed, 0f);
        }
        item.updateSquishAmount(amount);
    }
}
