using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A log in the air. Each pass of a hand is a chop; what it has become shows at the end.</summary>
public class ChoppableLog : Component
{
    /// <summary>How much higher it sounds with each chop.</summary>
    private const float PitchStep = 0.175f;

    [Authored] private BodyPartItemCollectionZone handTrigger;
    [Authored] private Body rb;

    /// <summary>For one chop, for two, and so on.</summary>
    [Authored] private SceneObject[] woodenItems = [];
    [Authored] private SoundClip woodBreakAudioClip;

    /// <summary>Follows the hand through the wood.</summary>
    [Authored] private Trail baseTrail;
    [Authored] private OneShotEffect woodBreakPFX;

    /// <summary>Metres a second, as its launcher stands. Falling straight down, what was made of it would lie hidden behind that.</summary>
    [Authored] private Vector3 prizeVelocity;

    private readonly HapticInfoObject hapticInfo = new(800f);
    private readonly List<HapticsController> hapticsControllers = [];
    private Transform hand;
    private Trail trailInstance;
    private int numberOfChops;

    public Body Rigidbody => rb;
    public int NumberOfChops => numberOfChops;

    protected override void OnEnabled()
    {
        handTrigger.OnHandEntered += Zone_OnHandEntered;
        handTrigger.OnHandExited += Zone_OnHandExited;
    }

    protected override void OnDisabled()
    {
        handTrigger.OnHandEntered -= Zone_OnHandEntered;
        handTrigger.OnHandExited -= Zone_OnHandExited;
        foreach (var haptics in hapticsControllers)
            if (haptics) haptics.RemoveHaptic(hapticInfo);
        hapticsControllers.Clear();
        EndTrail();
    }

    private static HapticsController HapticsOf(BodyPartItem part) =>
        part.HandController is { InteractionHandController: { } interaction } ? interaction.HapticsController : null;

    private void Zone_OnHandEntered(BodyPartItem part)
    {
        if (HapticsOf(part) is { } haptics && !hapticsControllers.Contains(haptics))
        {
            hapticsControllers.Add(haptics);
            if (!haptics.ContainsHaptic(hapticInfo)) haptics.AddNewHaptic(hapticInfo);
        }
        hand = part.Transform;
        EndTrail();
        trailInstance = SpawnUtils.SpawnFromTemplate(baseTrail, hand.Position, hand.Rotation);
    }

    protected override void OnPhysicsStep()
    {
        if (hand != null && trailInstance != null) trailInstance.Transform.Position = hand.Position;
    }

    private void Zone_OnHandExited(BodyPartItem part)
    {
        if (woodBreakAudioClip != null) AudioManager.Instance?.Play(woodBreakAudioClip, part.Transform.Position, 1f, 1f + (PitchStep * numberOfChops));
        if (HapticsOf(part) is { } haptics)
        {
            hapticsControllers.Remove(haptics);
            haptics.RemoveHaptic(hapticInfo);
        }
        hand = null;
        EndTrail();
        numberOfChops++;
    }

    /// <summary>The streak fades where it is.</summary>
    private void EndTrail()
    {
        if (trailInstance != null) Destroy(trailInstance.SceneObject, trailInstance.Seconds);
        trailInstance = null;
    }

    /// <summary>Ends the log, and leaves what was made of it.</summary>
    public void Evaluate()
    {
        if (numberOfChops > 0 && woodenItems.Length > 0)
        {
            numberOfChops = Math.Min(numberOfChops, woodenItems.Length);
            SpawnUtils.SpawnFromTemplate(woodenItems[numberOfChops - 1], Transform.Position).Get<Body>().Velocity = Transform.Parent.Rotation * prizeVelocity;
        }
        if (woodBreakPFX != null) OneShotEffectManager.Instance?.PlayEffect(woodBreakPFX, Transform.Position, Transform.Rotation);
        DestroyNow(SceneObject);
    }
}
