using QuillfenVR;
using QuillfenVR.Audio;

// In the hand: it hangs from it, faces the player, and shows whether it could stay where it is.
public partial class BackpackController
{
    private const int FramesBetweenChecks = 30, MostBlockers = 10;
    private const float PulseMicroseconds = 2400f, PulseSeconds = 0.04f;
    private const float SmallestSwing = 0.001f; // square metres
    private const float LineOfSight = 0.01f;

    /// <summary>A capsule in the backpack's own space that has to be free.</summary>
    public class ClearCheckCast
    {
        public Vector3 start, end;
        public float radius = 0.1f;
    }

    [Authored] private ClearCheckCast[] clearCheckCasts = [];

    /// <summary>The button that hangs below the options.</summary>
    [Authored] private ClearCheckCast clearForOptions;
    [Authored] private Vector3[] corners = [];
    [Authored] private HighlightModel previewHighlightModel;
    [Authored] private Material validPreviewHighlightMaterial, invalidPreviewHighlightMaterial;

    // Swung about, it trails behind: the factor of its speed, and the most that this can change within a second.
    [Authored] private float swayMultiplier = 1f, swayMaxSpeed = 1f;

    private readonly HapticInfoObject pulse = new(PulseMicroseconds, PulseSeconds);
    private readonly Collider[] blockers = new Collider[MostBlockers];
    private HighlightController preview;
    private Vector3 offsetFromHand, swayBottom, swayVelocity;
    private bool isInShoulderRange;

    private Body Body => GrabbableItem.Rigidbody;
    private static Transform Head => Rig.Head.Transform;

    /// <summary>There is room for it: so the last look found.</summary>
    public bool IsClearToDeploy { get; private set; }

    private void ListenToHands()
    {
        GrabbableItem.OnGrabbed += Backpack_OnGrabbed;
        GrabbableItem.OnGrabbedUpdate += Backpack_OnGrabbedUpdate;
        GrabbableItem.OnGrabbedFixedUpdate += Backpack_OnGrabbedFixedUpdate;
        GrabbableItem.OnReleased += Backpack_OnReleased;
        GrabbableItem.InteractableItem.OnHandBeganSelectingItem += (_, hand) => Pulse(hand);
    }

    private void Backpack_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        offsetFromHand = Body.Position - hand.Transform.Position;
        IsDeployedAndNotHeld = false;
        if (cameraSide == Handedness.Unknown) cameraSide = hand.HandController.Handedness == Handedness.Right ? Handedness.Left : Handedness.Right;
        ResetSway();
        StateChanged();
    }

    private void Backpack_OnGrabbedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        if (Time.FrameCount % FramesBetweenChecks == FramesBetweenChecks / 2) ShowWhetherItFits();
        bool wasInRange = isInShoulderRange;
        isInShoulderRange = BackpackShoulderZone.IsInStowRange(hand.HandController.Transform.Position, useLargeStowRange: false);
        if (isInShoulderRange && !wasInRange) Pulse(hand);
    }

    private void Backpack_OnGrabbedFixedUpdate(GrabbableItem item, InteractionHandController hand)
    {
        Sway();
        Hang(hand, (Body.Position - swayBottom).Normalized);
    }

    private void Backpack_OnReleased(GrabbableItem item, InteractionHandController hand)
    {
        if (!QuillfenVRStorage.Instance) return; // the game ends with it in the hand

        if (!isInShoulderRange && CheckIsClearToDeploy())
        {
            BecomePhysical();
            AudioManager.Instance?.Play(releasedSound, Transform);
            Hang(hand, Vector3.Up);
            IsDeployedAndNotHeld = true;
        }
        else Stow();
        StateChanged();
    }

    private void Pulse(InteractionHandController hand) => hand.HapticsController.Play(pulse);

    // ---- hanging ----
    private void Hang(InteractionHandController hand, Vector3 up)
    {
        var position = hand.Transform.Position + offsetFromHand;
        Body.SetPose(position, FacingHead(position, up));
    }

    /// <summary>How it stands at a place when it looks at the player.</summary>
    public static Quaternion FacingHead(Vector3 position, Vector3 up) => Quaternion.LookRotation(MathUtils.SetY(Head.Position - position, 0f), up);

    private void ResetSway() => (swayVelocity, swayBottom) = (Vector3.Zero, Body.Position + Vector3.Down);

    /// <summary>A point a metre below trails behind it.</summary>
    private void Sway()
    {
        var target = Body.Position + Vector3.Down;
        var way = target - swayBottom;
        if (way.LengthSquared <= SmallestSwing)
        {
            swayBottom = target;
            return;
        }
        swayVelocity = Vector3.MoveTowards(swayVelocity, way * swayMultiplier, swayMaxSpeed * Time.Delta);
        swayBottom += swayVelocity * Time.Delta;
    }

    // ---- room ----

    /// <summary>Whether nothing is in the way but the backpack itself and what the player holds.</summary>
    public bool CheckIsClearToDeploy(bool atOptions = false)
    {
        IsClearToDeploy = Array.TrueForAll(clearCheckCasts, IsClear) && (!atOptions || IsClear(clearForOptions));
        return IsClearToDeploy;
    }

    /// <summary>Whether nothing is between the eyes and its corners, nor the ends of the button below the options.</summary>
    public bool IsSeenWholeFrom(Vector3 eyes, bool atOptions = false)
    {
        return Array.TrueForAll(corners, IsSeen) && (!atOptions || (IsSeen(clearForOptions.start) && IsSeen(clearForOptions.end)));

        bool IsSeen(Vector3 place) => IsClear(eyes, Transform.ToWorldPoint(place), LineOfSight);
    }

    private bool IsClear(ClearCheckCast cast) => IsClear(Transform.ToWorldPoint(cast.start), Transform.ToWorldPoint(cast.end), cast.radius);

    private bool IsClear(Vector3 from, Vector3 to, float radius)
    {
        int count = Physics.OverlapCapsule(from, to, radius, blockers, SolidLayers);
        for (int i = 0; i < count; i++)
            if (!IsOutOfTheWay(blockers[i], Transform)) return false;
        return true;
    }

    internal static readonly int SolidLayers = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "AttachPoint", "Water");

    /// <summary>Belongs to what wants room, or is in the player's hand.</summary>
    internal static bool IsOutOfTheWay(Collider collider, Transform whole) =>
        collider.Transform.IsBelow(whole) || (collider.Body is { } body && body.TryGet(out GrabbableItem item) && item.IsCurrInHand);

    private void ShowWhetherItFits()
    {
        if (CheckIsClearToDeploy()) BecomePhysical();
        else BecomePreview(isClearToDeploy: false);
    }

    /// <summary>Only its outline shows.</summary>
    public void BecomePreview(bool isClearToDeploy)
    {
        var material = isClearToDeploy ? validPreviewHighlightMaterial : invalidPreviewHighlightMaterial;
        if (preview is not null) preview.SetMaterial(material);
        else if (HighlightManager.Instance) preview = HighlightManager.Instance.ShowUnboundHighlight(previewHighlightModel, material, Transform);
        contentsRoot.SetActive(false);
    }

    public void HidePreview()
    {
        if (preview is not null) HighlightManager.Instance?.HideHighlight(preview);
        preview = null;
    }

    public void BecomePhysical()
    {
        HidePreview();
        contentsRoot.SetActive(true);
    }
}
