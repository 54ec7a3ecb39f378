using QuillfenVR;

/// <summary>Hangs beside the player and shows what the drone films. Squeezed in the hand, it calls the drone to where one holds it out.</summary>
public class SpectatorMonitorController : Component, IWorksByTrigger
{
    private const float Pace = 15f, FarthestFlight = 3.5f, GapToWall = 0.5f, AboveHand = 0.35f, Unmoved = 0.004f;

    private static readonly int SolidLayers = ~LayerSettings.Mask("Hands", "Head", "HandGrabTrigger", "Interactable");

    [Authored] private PickupableItem pickupable;
    [Authored] private Picture screenRenderer;

    /// <summary>Right, up and ahead of the player's eyes. It stays where it was let go.</summary>
    [Authored] private Vector3 flatHeadSpaceOffset = new(0f, -0.5f, 0.5f);

    /// <summary>Whoever sees no more than a window has it there in other places, and turns to it.</summary>
    private static readonly Vector3 OutOfView = new(-0.62f, -0.05f, 0.12f);

    private Vector3 origScreenScale;

    public bool IsHeld => pickupable.IsCurrInHand;
    public bool IsSteering => IsHeld && pickupable.CurrInteractableHand.IsSqueezedButton();

    /// <summary>Beyond the hand, before the next wall.</summary>
    public Vector3 PointedAt
    {
        get
        {
            var way = (Transform.Position + (Vector3.Up * AboveHand) - Head.Position).Normalized;
            float room = Physics.Raycast(Head.Position, way, out var hit, FarthestFlight + GapToWall, SolidLayers) ? hit.Distance - GapToWall : FarthestFlight;
            return Head.Position + (way * room);
        }
    }

    private static Transform Head => Rig.CameraTransform;
    private static bool IsInWindow => Rig.TryGet(out DesktopPlayer player) && player.IsPlaying;

    /// <summary>In a window it doesn't turn along with the head.</summary>
    private static Quaternion FlatHead => Quaternion.Euler(0f, (IsInWindow ? Rig.Origin : Head).EulerAngles.y, 0f);

    protected override void OnCreated() => origScreenScale = screenRenderer.Transform.LocalScale;

    protected override void OnEnabled()
    {
        JoinPlayer();
        SpectatorInterfaceController.Instance.IsShownElsewhere = true;
    }

    protected override void OnDisabled()
    {
        SpectatorInterfaceController.Instance?.IsShownElsewhere = false;
    }

    /// <summary>As large as its frame allows.</summary>
    public void SetScreenTexture(RenderTarget texture)
    {
        screenRenderer.Texture = texture;
        float aspect = (float)texture.Width / texture.Height;
        screenRenderer.Transform.LocalScale = origScreenScale.x / origScreenScale.y < aspect
            ? new Vector3(origScreenScale.x, origScreenScale.x / aspect, 1f)
            : new Vector3(aspect * origScreenScale.y, origScreenScale.y, 1f);
    }

    /// <summary>On a journey.</summary>
    public void ComeAlong()
    {
        if (IsInWindow) flatHeadSpaceOffset = OutOfView;
        JoinPlayer();
    }

    /// <summary>At once.</summary>
    public void JoinPlayer()
    {
        if (pickupable.Rigidbody.Alive is not { } body) return; // it is in the backpack

        body.IsKinematic = true;
        body.SetPose(Place, Facing(Place));
        body.MoveTo(Place, Facing(Place)); // it may have been on its way to where the player was
    }

    private Vector3 Place => Head.Position + (FlatHead * flatHeadSpaceOffset);
    private static Quaternion Facing(Vector3 from) => Quaternion.LookRotation(from - Head.Position);

    protected override void OnFrame()
    {
        if (IsHeld) flatHeadSpaceOffset = FlatHead.Inverse * (Transform.Position - Head.Position);
        else Follow(Maths.Clamp01(Time.Delta * Pace));
    }

    /// <summary>Hands find only what is at rest.</summary>
    private void Follow(float share)
    {
        if (pickupable.Rigidbody.Alive is not { } body) return;

        body.IsKinematic = true;
        if (Vector3.Distance(body.Position, Place) > Unmoved)
            body.MoveTo(Vector3.Lerp(body.Position, Place, share), Quaternion.Slerp(body.Rotation, Facing(body.Position), share));
    }
}
