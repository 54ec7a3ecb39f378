using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A flat stone: thrown fast and flat, it leaps off the water again and again.</summary>
public class SkippableItem : Component
{
    /// <summary>Seconds without a skip, after which a throw is over.</summary>
    private const float TimeToFinish = 1f;

    [Authored] private PickupableItem pickupable;
    [Authored] private BuoyancyBodyController buoyancyBody;

    /// <summary>Metres a second across the water: from where on it helps, and where it's perfect.</summary>
    [Authored] private FloatRange skipSpeedRange = new(2f, 5f);

    /// <summary>Degrees between its way and its flat side, likewise.</summary>
    [Authored] private FloatRange skipAngleRange = new(50f, 40f), skipAngleRangeHandTracking = new(60f, 30f);

    /// <summary>The share of its speed that a perfect skip costs.</summary>
    [Authored] private float decayPerSkip = 0.1f;

    /// <summary>Who counts. Other waters have nobody.</summary>
    [Authored] private UniqueObjectData skippingManagerData;
    [Authored] private SoundClip[] skipSound = [];
    [Authored] private AudioSourceHelper optionalAudioPreset;

    private SkippingManager board;
    private int skipCount;
    private float timeOfLastSkip;
    private Routine endSkipCheckRoutine;

    /// <summary>With all its skips so far.</summary>
    public event Action<SkippableItem, int> OnSkip;
    public event Action<SkippableItem, int> OnFinishedSkipping;

    /// <summary>When it was thrown.</summary>
    public float ReleaseTime { get; private set; }

    protected override void OnStarted() => FindBoard();

    protected override void OnEnabled()
    {
        buoyancyBody.OnUnderwaterStateChange += BuoyancyBody_OnUnderwaterStateChange;
        pickupable.OnReleasedWasNotSwappedBetweenHands += Pickupable_OnReleased;
    }

    protected override void OnDisabled()
    {
        buoyancyBody.OnUnderwaterStateChange -= BuoyancyBody_OnUnderwaterStateChange;
        pickupable.OnReleasedWasNotSwappedBetweenHands -= Pickupable_OnReleased;
    }

    private void Pickupable_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        (ReleaseTime, skipCount) = (Time.Now, 0);
        FindBoard(); // it may come from a river that has none
    }

    private void FindBoard()
    {
        if (UniqueObjectManager.Instance.Alive is not { } all || !all.UniqueObjectExists(skippingManagerData)) return;

        var found = all.GetComponentByUniqueObjectData<SkippingManager>(skippingManagerData);
        if (found == board) return;

        board = found;
        board.RegisterSkippableItem(this);
    }

    private void BuoyancyBody_OnUnderwaterStateChange(BuoyancyBodyController buoyancy)
    {
        if (!buoyancy.IsAnyPercentageUnderwater || pickupable.IsCurrInHand || pickupable.Rigidbody.Alive is not { } body) return;

        var velocity = body.Velocity;
        float kept = 1f - decayPerSkip;
        var leap = new Vector3(kept * velocity.x, kept * MathF.Abs(velocity.y), kept * velocity.z);
        body.Velocity = Vector3.Lerp(velocity, leap, GetQuality(velocity));
        body.Drag = 0f;

        skipCount++;
        OnSkip?.Invoke(this, skipCount);
        if (skipSound.Length > 0) AudioManager.Instance.Play(MathUtils.Random(skipSound), optionalAudioPreset, Transform.Position);
        timeOfLastSkip = Time.Now;
        StartOnce(ref endSkipCheckRoutine, EndSkipCheck());
    }

    private float GetQuality(Vector3 velocity)
    {
        var angles = Rig.IsUsingHandTracking ? skipAngleRangeHandTracking : skipAngleRange;
        float angleOfAttack = Vector3.Angle(velocity, Transform.Up) - 90f;
        return skipSpeedRange.InverseLerp(new Vector2(velocity.x, velocity.z).Length) * angles.InverseLerp(MathF.Abs(angleOfAttack));
    }

    private IEnumerator EndSkipCheck()
    {
        while (Time.Now < timeOfLastSkip + TimeToFinish) yield return null;
        OnFinishedSkipping?.Invoke(this, skipCount);
    }
}
