using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Who uses the other hand while one holds a rod.</summary>
internal sealed class Angling(DesktopPlayer player)
{
    private const float UprightRod = 95f, LeaningRod = 45f, AcrossTheView = -38f; // degrees
    private const float AtCatch = 0.06f; // metres

    // From the eyes, for a right hand.
    private static readonly Vector3 AtHip = new(0.42f, -0.55f, 0.2f), BesideShoulder = new(0.46f, -0.55f, -0.08f);

    /// <summary>The fist turned about the rod: otherwise the arm would come from ahead, through the middle of the view.</summary>
    private static readonly Quaternion ElbowBehind = Quaternion.Euler(0f, 0f, 180f);

    private float takesUntil = float.NegativeInfinity;

    /// <summary>Whoever changes hands with a catch on the rod wants to have it.</summary>
    public void Unhook() => takesUntil = Time.RealNow + (2f * MostSecondsOnTheWay); // the rod leans over first

    /// <summary>The hand goes for the catch by itself, and holds it without the button. False without one.</summary>
    public bool TakeCatch(DesktopHand hand, in Aim aim, float seconds)
    {
        if (Time.RealNow > takesUntil || player.OtherHand.Held.Alive?.Get<ICastsFar>() is not { Catch: { } caught }) return false;

        var rotation = Quaternion.LookRotation(player.FingersTowards(aim.Way), Vector3.Up);
        var place = player.MiddleOf(caught.PhysicsItem) - (rotation * hand.GrabPoint);
        player.Posture.StandUpright();
        hand.Guide.IsSoft = true;
        hand.Follow(place, rotation, seconds);
        if (Vector3.Distance(hand.Position, place) > AtCatch) return true;

        hand.Interaction.GrabGrabbable(caught);
        caught.WorldItem.GetPropertyItem<AttachItem>()?.PullOff();
        hand.HoldOn("it took the catch off the rod");
        return true;
    }

    /// <summary>The rod stands beside the player, where nothing on its way from one side to the other hits it; with a
    /// catch, it leans over, so that the other hand can take that. False for anything else.</summary>
    public bool HoldRod(DesktopHand hand, float seconds)
    {
        if (hand.Held.Get<ICastsFar>() is not { } rod) return false;

        var (place, turn) = rod.Catch != null
            ? (AtHip, Quaternion.Euler(-LeaningRod, AcrossTheView * hand.SideSign, 0f))
            : (BesideShoulder, Quaternion.Euler(-UprightRod, 0f, 0f) * ElbowBehind);
        hand.Follow(player.HeadPosition + (player.Heading * hand.OnItsSide(place)), player.Heading * turn, seconds, CalmHand);
        return true;
    }
}
