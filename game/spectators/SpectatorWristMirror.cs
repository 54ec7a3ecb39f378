/*
 * Puts the onlookers' picture on a player's wrist and decides in two stages whether it is seen.
 * Review, run at the start and on the view manager's events, switches the whole object. While that
 * is on, OnFrame compares gaze and glass and switches only the picture. The handlers stay
 * subscribed until destruction, so an object that is off can come on again.
 */
using QuillfenVR;

/// <summary>Shows players how others see them, while they look at their wrist.</summary>
public class SpectatorWristMirror : Component
{
    private const float Margin = 10f; // degrees, so that it doesn't flicker at the edge

    // Set in the template.
    [Authored] private WornOnHand frame;
    [Authored] private Picture mirrorVisual;

    /// <summary>Its forward axis leads out of the glass.</summary>
    [Authored] private Transform gazeTrigger;
    [Authored] private float eyeConeAngle = 50f, mirrorConeAngle = 20f;

    private HandController hand;
    private Vector3 originalLocalScale;

    private static Transform Eye => Rig.CameraTransform;
    private static SpectatorViewManager Views => SpectatorViewManager.Instance;

    protected override void OnCreated()
    {
        originalLocalScale = mirrorVisual.Transform.LocalScale;
        hand = GetAbove<HandController>(includeInactive: true);
        hand.OnHandednessChange += Hand_OnHandednessChange;
        // The event tells only of later changes, so the present hand is applied here, after the
        // scale has been stored.
        Hand_OnHandednessChange(hand.Handedness);
    }

    protected override void OnStarted()
    {
        if (Views)
        {
            mirrorVisual.Texture = Views.ViewTexture;
            Views.ViewActiveChanged += Views_ViewActiveChanged;
            Views.ViewPointChanged += Views_ViewPointChanged;
        }
        Review();
    }

    protected override void OnDestroyed()
    {
        hand.OnHandednessChange -= Hand_OnHandednessChange;
        if (!Views) return;

        Views.ViewActiveChanged -= Views_ViewActiveChanged;
        Views.ViewPointChanged -= Views_ViewPointChanged;
    }

    /// <summary>
    /// Works from the stored scale, so repeated calls don't flip it back: an x of 0.2 becomes -0.2
    /// on the left hand.
    /// </summary>
    private void Hand_OnHandednessChange(Handedness handedness) =>
        mirrorVisual.Transform.LocalScale = handedness == Handedness.Left ? MathUtils.SetX(originalLocalScale, -originalLocalScale.x) : originalLocalScale;

    private void Views_ViewActiveChanged(bool isActive) => Review();
    private void Views_ViewPointChanged(SpectatorViewPoint point) => Review();

    /// <summary>Through their own eyes, players see themselves enough.</summary>
    private void Review()
    {
        Show(false);
        SceneObject.SetActive(Views && Views.ViewActive && Views.CurrentViewPoint != null && !Views.ShowingPlayerView);
    }

    private void Show(bool isShown) => mirrorVisual.SceneObject.SetActive(isShown);

    protected override void OnFrame()
    {
        bool isShown = mirrorVisual.SceneObject.ActiveSelf;
        float margin = isShown ? Margin : 0f;
        var way = gazeTrigger.Position - Eye.Position;
        // Eyes and glass must face each other, hence -way. With the default cones it appears
        // within 50 and 20 degrees, and once shown it goes only beyond 60 or 30.
        bool isSeen = Vector3.Angle(Eye.Forward, way) <= eyeConeAngle + margin && Vector3.Angle(gazeTrigger.Forward, -way) <= mirrorConeAngle + margin;
        isSeen &= frame.Thinness == 0f;
        if (isSeen != isShown) Show(isSeen);
    }
}
