using QuillfenVR;

/// <summary>A screen in place of the player's first hand: it goes where the hand goes, and faces the player.</summary>
public class DroneMimicController : Component
{
    [Authored] private MimicTransform mimic;
    [Authored] private Transform mimicScreen;

    private AnimatedHandController hand;

    private static MasterHMDAndInputController Rig => QuillfenVRStorage.Instance.MasterHMDAndInputController;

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
        var place = mimic.Transform.Position;
        mimicScreen.SetPose(place, Quaternion.LookRotation(place - Rig.Head.Transform.Position));
    }
}
