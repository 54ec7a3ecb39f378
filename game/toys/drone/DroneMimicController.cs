using QuillfenVR;

/// <summary>A screen in place of the player's first hand: it goes where the hand goes, and faces the player.</summary>
/// <remarks>A mouse has the hand elsewhere while it flies: then the screen is held up in a corner of the view.</remarks>
public class DroneMimicController : Component
{
    private const float HeldAhead = 0.6f; // metres
    private static readonly Vector3 UpperLeft = new(-1f, 1f, HeldAhead);
    private static readonly Vector2 ScreenInView = new(0.17f, 0.21f);

    [Authored] private MimicTransform mimic;
    [Authored] private Transform mimicScreen;

    private AnimatedHandController hand;

    protected override void OnEnabled()
    {
        hand = Rig.Hands[0].Get<AnimatedHandController>();
        mimic.SetSource(hand.Transform);
        hand.RegisterAnotherForForceHandToBeInvisible();
    }

    protected override void OnDisabled()
    {
        if (hand) hand.DeregisterAnotherStopForcingHandToBeInvisible();
    }

    protected override void OnLateFrame()
    {
        if (Rig.TryGet(out DesktopPlayer player) && player.IsPlaying)
        {
            var view = Rig.HMDCamera;
            mimicScreen.SetPose(view.KeepInView(view.Transform.ToWorldPoint(UpperLeft), ScreenInView, HeldAhead), view.Transform.Rotation);
            return;
        }
        var place = mimic.Transform.Position;
        mimicScreen.SetPose(place, Quaternion.LookRotation(place - Rig.Head.Transform.Position));
    }
}
