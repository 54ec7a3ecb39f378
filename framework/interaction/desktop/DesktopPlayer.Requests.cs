namespace QuillfenVR;

// What the game asks of the player, who may be somebody with a mouse.
public partial class DesktopPlayer
{
    /// <summary>Neither a headset nor a script moves the player.</summary>
    public bool IsPlaying => Input.Headset.Mover == Mover;
    public bool IsClicking => controls.grab.IsDown;

    /// <summary>From the eyes through the pointer, in the world.</summary>
    public Ray LineOfSight => new(rig.Origin.ToWorldPoint(pointing.Ray.origin), rig.Origin.ToWorldDirection(pointing.Ray.direction));

    /// <summary>Where the eyes are once the player no longer bends over something.</summary>
    public Vector3 UprightEyes => Input.Headset.Mover == Mover ? rig.Origin.ToWorldPoint(HeadPosition) : rig.HMDCamera.Transform.Position;

    /// <summary>The player would like to walk on, and has just found that there is no way.</summary>
    public bool IsAtDeadEnd => walking.IsAtDeadEnd;

    /// <summary>To where one arrives: there is room for what opens before the eyes. False on the way there.</summary>
    public bool StepsBack() => walking.StepsBack();

    /// <summary>To where the player stood before that, unless they have walked on since.</summary>
    public void StepForth() => walking.StepForth();

    /// <summary>Whoever has come to what waits for their face, say, walks on past it only with the next step.</summary>
    public static void Arrive()
    {
        if (QuillfenVRStorage.Instance.MasterHMDAndInputController.TryGet(out DesktopPlayer player)) player.walking.Stay();
    }

    /// <summary>Turns the view until this is near its middle.</summary>
    public void LookAt(Vector3 place) => view.LookAt(place);

    /// <summary>What has no room at arm's length is seen whole from farther back, as long as the player stands still before it.</summary>
    public void LeanBack(Vector3 way) => posture.LeanBack(rig.Origin.ToLocalDirection(way));

    /// <summary>Whoever puts away what hung before their eyes sees again what they saw before it came, unless they turn elsewhere.</summary>
    public void LookBack() => view.LookBack();

    /// <summary>For what the player set off with eyes on the hand: the view turns there, unless the mouse says otherwise.</summary>
    public static void Show(Vector3 place)
    {
        if (QuillfenVRStorage.Instance.MasterHMDAndInputController.TryGet(out DesktopPlayer player) && player.IsPlaying) player.view.Offer(place);
    }
}
