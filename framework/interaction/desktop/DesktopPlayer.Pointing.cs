namespace QuillfenVR;

// What the player points at, and what is chosen from afar, without a hand.
public partial class DesktopPlayer
{
    private const float ThumbWidth = 0.03f; // a metre from who stands upright
    private const float LargestMeant = 0.5f; // metres; what is larger is pointed at, or not
    private const float OverLeader = 0.2f, BehindRim = 0.25f; // metres
    private const float High = -0.3f, StillHigh = -0.42f; // halves of the picture, from its middle

    /// <summary>Where the pointer leads, in the play space: from the eyes along a way, and to the first thing there.</summary>
    private readonly record struct Aim(Vector3 Eye, Vector3 Way, bool Touches, RayHit Hit)
    {
        public void Deconstruct(out Vector3 eye, out Vector3 way) => (eye, way) = (Eye, Way);
    }

    /// <summary>Hands go through hosts, but nobody means what is hidden behind one. Who lies there is touched like any other thing.</summary>
    private Aim FindSeen(Vector3 eye, Vector3 way)
    {
        bool touches = FindSurface(eye, way, out var hit, layers: Seen);
        bool isBehind = FindSurface(eye, way, out var host, touches ? Vector3.Distance(eye, hit.Point) : FarthestSight, Hosts) && Greeting.IsHost(host) && !(touches && Greeting.IsHost(hit));
        return isBehind ? new Aim(eye, way, Greeting.IsLying(host.Transform), host) : new Aim(eye, way, touches, hit);
    }

    private GrabbableItem leader; // of what the player points at, as a screen's mouse

    private (Vector3 Place, Vector3 Head, Quaternion Turn)? spot; // under the pointer, in the play space, and how the player stood

    /// <summary>The pointer of who leaves the mouse alone stays there while they bend towards it.</summary>
    private void StayOnSpot()
    {
        if (spot is not var (place, head, turn) || view.LastPush == Time.RealNow || head != HeadPosition || turn != HeadRotation)
        {
            spot = null;
            return;
        }
        var (seen, room) = (HeadRotation.Inverse * (place - Eyes), view.RoomToPoint(rig.HMDCamera.Aspect));
        if (seen.z < NearestHold) return;

        view.Pointer = new Vector2(Math.Clamp(seen.x / (seen.z * SlopeOfView), -room.x, room.x), Math.Clamp(seen.y / (seen.z * SlopeOfView), -room.y, room.y));
        posture.IgnorePointer();
    }

    /// <summary>It stays in the hand without the button, which may be up again before the hand is there.</summary>
    private bool IsTakingLeader => Hand.Held == null && leader != null && clickedItem == leader && Time.RealNow < lastClick + MostSecondsOnTheWay;

    /// <summary>Whoever points a thumb's width beside something small or a button, or through a banana's bend, means it; and at a screen, its mouse.</summary>
    private Aim Mean(in Aim aim)
    {
        var screen = aim.Touches && aim.Hit.Body is null ? aim.Hit.Collider.GetAbove<ILedFromAfar>() : null;
        leader = null;
        if (!aim.Touches || (Hand.Held != null ? taken.IsUnmoved(aim) : screen?.Leader == null)) spot = null;
        else spot ??= (aim.Hit.Point, HeadPosition, HeadRotation);
        if (Hand.Held == null && aim.Touches && pairs.FindOwnGrip(ItemAt(aim.Hit)) is { } grip && FindSurface(aim.Eye, (rig.Origin.ToLocalPoint(grip.Transform.Position) - aim.Eye).Normalized, out var hold)) return aim with { Hit = hold };
        if (Hand.Held != null || (aim.Touches && (aim.Hit.Body is not null || ItemAt(aim.Hit) != null))) return aim;
        if (aim.Touches && aim.Hit.Collider.TryGet(out MeansThing sign) && FindSurface(aim.Eye, (rig.Origin.ToLocalPoint(sign.Thing.WorldCenterOfMass) - aim.Eye).Normalized, out var thing) && thing.Body == sign.Thing) return aim with { Hit = thing };

        var meant = FindSmall(aim);
        if (screen?.Leader == null || meant != aim || !FindSurface(rig.Origin.ToLocalPoint(screen.Leader.Transform.Position) + (Vector3.Up * OverLeader), Vector3.Down, out var top, OverLeader)) return meant;

        leader = screen.Leader;
        return aim with { Hit = top };
    }

    private Aim FindSmall(in Aim aim)
    {
        var (eye, localWay) = aim;
        float distance = aim.Hit.Collider is not null ? Vector3.Distance(aim.Eye, aim.Hit.Point) : FarthestSight;
        var (from, way) = (rig.Origin.ToWorldPoint(aim.Eye), rig.Origin.ToWorldDirection(aim.Way));
        int count = Physics.OverlapCapsule(from + (way * NearestHold), from + (way * (distance + BehindRim)), ThumbWidth * (distance + posture.Lean.Length), inTheWay, Touchable);
        var meant = aim;
        float least = ThumbWidth;
        for (int i = 0; i < count; i++)
        {
            var item = ItemOn(inTheWay[i]); // what lies in a holder has no body of its own
            if (!(IsLoose(inTheWay[i].Body) || IsButton(inTheWay[i].Body) || item is PickupableItem) || IsHeld(inTheWay[i]) || inTheWay[i].Bounds.Size.Length > LargestMeant) continue;

            var middle = inTheWay[i].Bounds.center - from;
            var seen = inTheWay[i].ClosestPoint(from + (way * Vector3.Dot(middle, way))) - from;
            // Of a ball in a bowl one may see only the top.
            if (!Shows(seen, Vector3.Lerp(seen, middle, 0.2f), inTheWay[i].Body, item)) Shows(middle + (Vector3.Up * (inTheWay[i].Bounds.extents.y * 0.8f)), null, inTheWay[i].Body, item);
        }
        return meant;

        bool Shows(Vector3 spot, Vector3? within, Body body, GrabbableItem item)
        {
            float aside = Vector3.ProjectOnPlane(spot, way).Length / (spot.Length + posture.Lean.Length);
            if (aside >= least || !FindSurface(eye, rig.Origin.ToLocalDirection((within ?? spot).Normalized), out var hit) || hit.Body != body || ItemAt(hit) != item) return false;

            (least, meant) = (aside, new(eye, localWay, true, hit));
            return true;
        }
    }

    /// <summary>Neither a headset nor a script moves the player.</summary>
    public bool IsPlaying => Input.Headset.Mover == Mover;
    public bool IsClicking => controls.grab.IsDown;

    /// <summary>From the eyes through the pointer, in the world.</summary>
    public Ray LineOfSight => new(rig.Origin.ToWorldPoint(pointing.origin), rig.Origin.ToWorldDirection(pointing.direction));

    /// <summary>So far up that it would lie across what is below the hand, as on a board with many things to press.</summary>
    private bool RisesIntoView(Sleeve sleeve)
    {
        var wrist = rig.HMDCamera.Transform.ToLocalPoint(sleeve.Transform.Position);
        return wrist.z > 0f && wrist.y > (sleeve.IsThin ? StillHigh : High) * SlopeOfView * wrist.z;
    }
}
