using static QuillfenVR.Desktop.Measures;
using static QuillfenVR.Desktop.Shapes;

namespace QuillfenVR.Desktop;

/// <summary>An empty hand goes onto what it points at, or hovers before the player.</summary>
internal sealed class Reaching(DesktopPlayer player)
{
    private const float KneelingGain = 0.2f, SecondsUp = 0.3f, GripOverHandle = 0.015f;
    private const float ElbowDown = -35f, ElbowOut = 50f; // degrees

    private readonly Collider[] aroundPointer = new Collider[32];

    private float lastUp = float.NegativeInfinity;
    private GrabbableItem farItem;
    private InteractionHandController farHand;

    /// <summary>Who leads the hand: the first that has something to do.</summary>
    private Leader[] Leaders => field ??=
    [
        player.Angling.TakeCatch,
        player.Knocking.DrawBack,
        player.Catching.Lead,
        Rests,
        player.Greeting.Lead,
        player.Wrist.Lift,
        player.Climbing.ReachFor,
        player.Chopping.Lead,
        player.Wearing.ReachFor,
        player.Wearing.HoldsOverStand,
        GoOnto,
    ];

    private delegate bool Leader(DesktopHand hand, in Aim aim, float seconds);

    /// <summary>What the hand is on its way to.</summary>
    public Body Wanted { get; private set; }

    public void Lead(DesktopHand hand, in Aim aim, float seconds)
    {
        foreach (var leads in Leaders)
            if (leads(hand, aim, seconds)) return;
    }

    /// <summary>Out of the way at once: there is something to see.</summary>
    public void Lower() => lastUp = float.NegativeInfinity;

    /// <summary>Who has just come, has thrown something, or reads, leaves alone what the pointer is on; and everybody what works by itself.</summary>
    private bool Rests(DesktopHand hand, in Aim aim, float seconds)
    {
        bool isBusy = !player.Clicks.IsPressing && aim.Touches && ItemAt(aim.Hit)?.Get<IWorksLeftAlone>() is { IsWorking: true };
        if (!player.Travelling.HasJustArrived
            && !player.Throwing.HasThrown
            && !(player.Pause.IsReading && !player.Clicks.IsPressing)
            && !isBusy)
        {
            return false;
        }

        player.Posture.LeanTowards(player.Shoulder(hand), null);
        if (!player.Wrist.Lift(hand, aim, seconds)) player.Waiting.KeepLow(hand, aim, player.Heading, seconds);
        return true;
    }

    private bool GoOnto(DesktopHand hand, in Aim aim, float seconds)
    {
        var (eye, way, touches, hit) = aim;
        var fingers = player.FingersTowards(way);
        touches = touches && IsWorthATouch(hit);
        if (touches) hit = OntoTop(hit);
        var shoulder = player.Shoulder(hand);
        if (!player.Posture.StaysOverKeys(shoulder, new(eye, way, touches, hit)) && (!touches || !StepsTo(shoulder, way, hit)))
            player.Posture.LeanTowards(shoulder, touches ? hit.Point : null, player.Pointing.MeansLeader ? null : way);

        if (touches && Vector3.Distance(shoulder, hit.Point) < Reach + AlmostInReach)
        {
            if (player.Buttons.IsForOneFinger(hit, out var button))
            {
                player.Buttons.PointAt(hand, button, hit, seconds);
                return true;
            }
            // Before what stands upright, the arm comes from beside and below, or it would hide half of it.
            if (hit.Body is null or { IsKinematic: true }
                && hit.Normal.y < MostlyUp
                && LeadsToHandle(hit))
            {
                fingers = player.Heading * Quaternion.Euler(ElbowDown, -ElbowOut * hand.SideSign, 0f) * Vector3.Forward;
            }
            else fingers = player.Pouring.ComeFrom(hand, ItemAt(hit), fingers);
            float roll = RollFor(hit.Collider);
            var rotation = Quaternion.LookRotation(fingers, Vector3.Up) * Quaternion.Euler(0f, 0f, -roll * hand.SideSign);
            var position = hit.Collider.TryGet(out SoftSurface _) ? hit.Point + (player.Buttons.OverSoft(hit, seconds) / player.Scale) - (rotation * hand.GrabPoint)
                : LeadsToHandle(hit) || roll == ThumbUp ? hit.Point + (hit.Normal * GripOverHandle) - (rotation * hand.GrabPoint)
                : hit.Point + ((player.Buttons.Over(hit, seconds) - (rotation * Vector3.Forward * FingersBeforeSurface)) / player.Scale); // hands don't grow with the player
            player.HoldDistance = Math.Clamp(Vector3.Distance(eye, position), UsualHold, Reach); // what hung right before the eyes would stay there, with the wrist over all
            Wanted = hit.Body;
            lastUp = Time.RealNow;
            if (hit.Normal.y > MostlyUp && !Obstacles.IsOnWall(hit.Body)) position.y += player.Obstacles.RiseOnTheWay(hand, position, hit.Point.y) + player.Obstacles.LiftOnTheWay;
            hand.Follow(hand.PastThings(position), rotation, seconds);
            return true;
        }
        if (Wearing.ToolOn(hand) is not null)
        {
            player.Carrying.AimFromBelow(hand, touches ? hit.Point : eye + (way * FarthestSight), seconds);
            return true;
        }
        var relaxed = Quaternion.LookRotation(fingers, Vector3.Up) * Quaternion.Euler(-8f, 0f, -18f * hand.SideSign);
        // Still up: on the way to what the player bends towards, over a gap between two things,
        // and as a fist, which waves. Not once somebody took what it held.
        if (player.Clicks.IsPressing || player.Posture.Wanted != Vector3.Zero) lastUp = Time.RealNow;
        if (Time.RealNow >= lastUp + SecondsUp) player.Waiting.KeepLow(hand, aim, relaxed, seconds);
        else
        {
            hand.Guide.IsIdle = true;
            hand.Follow(eye + (way * UsualHold) + (Vector3.Down * 0.06f), relaxed, seconds);
        }
        return true;
    }

    /// <summary>What is tapped from above is so wherever one points at it.</summary>
    public RayHit OntoTop(RayHit hit)
    {
        if (hit.Collider.TryGet(out SoftSurface soft) && soft.Top) (hit.Point, hit.Normal) = (player.Origin.ToLocalPoint(soft.Top.Position), Vector3.Up);
        return hit;
    }

    /// <summary>Before a wall, a canvas or the backpack an empty hand would only be in the way, unless something there feels it.</summary>
    private bool IsWorthATouch(in RayHit hit)
    {
        if (hit.Normal.y > MostlyUp || ItemAt(hit) != null || hit.Collider.TryGet(out SoftSurface _)) return true;
        if (hit.Body is not null && hit.Collider.SceneObject.Layer != HandleOnly) return true;

        return FeelsTouch(hit.Point);
    }

    public bool FeelsTouch(Vector3 place)
    {
        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(place), PalmOverSurface, aroundPointer, triggers: true);
        for (int i = 0; i < count; i++)
            if (aroundPointer[i].TryGet(out BodyPartItemCollectionZone _)) return true;
        return false;
    }

    /// <summary>Tall things are taken from the side, with the thumb up; plates and books with the thumb on top; the rest from above.</summary>
    private static float RollFor(Collider collider)
    {
        if (!IsLoose(collider.Body)) return 12f;

        var size = collider.Bounds.Size;
        if (collider is not SphereCollider && size.y > MathF.Max(size.x, size.z) * 0.8f) return ThumbUp;
        return size.y < 0.05f && MathF.Min(size.x, size.z) > 0.12f ? 80f : 12f;
    }

    /// <summary>Whoever clicks at a thing that is a step too far takes that step, gets down to what is on the floor,
    /// also to somebody small, and stretches up to what hangs too high.</summary>
    private bool StepsTo(Vector3 shoulder, Vector3 way, in RayHit hit)
    {
        bool isMeant = hit.Collider.TryGet(out SoftSurface soft) && soft.Top ? player.Buttons.IsTapping(hit)
            : IsButton(hit.Body) ? player.Buttons.Presses(hit.Body.Get<PushableButton>())
            : (player.Clicks.IsPressing || player.Levers.IsTakingOver || player.Hanging.IsReaching)
                && hit.Body is not null
                && (hit.Point.y <= KneeHeight || ItemAt(hit) != null);
        if (!isMeant) return false;

        float lacking = player.Posture.FindLacking(shoulder, hit);
        if (lacking > MostStooping) player.Walking.GoesTo(hit.Point);
        if (player.Walking.GoesThere)
        {
            player.Pointing.StayOn(hit.Point);
            return true; // nobody bends down on the way, or the head would be past it
        }
        if (lacking < MostLean + Stretch && player.Posture.IsTooHigh(shoulder, hit.Point))
        {
            player.Posture.StretchTo(shoulder, hit.Point, way);
            return true;
        }
        if (lacking is < MostLean or > MostStooping) return false;

        player.Posture.LeanBy(way * (lacking + KneelingGain));
        return true;
    }

    /// <summary>What a click would get shows it, though no hand is there yet.</summary>
    public void SelectFarItem(in Aim aim)
    {
        bool isFar = player.Hand.Held == null
            && aim.Touches
            && !player.Travelling.IsChoosing
            && player.Posture.FindLacking(player.Shoulder(player.Hand), aim.Hit) is > MostLean - Stretch and var lacking
            && (lacking < MostStooping || player.Walking.LeadsTo(aim.Hit.Point));
        var item = isFar ? player.Hand.Guide.Wanted : null;
        bool isLeft = !ReferenceEquals(item, farItem) || player.Hand.Interaction != farHand;
        if (isLeft && farItem && farHand.CurrClosestGrabbableItem != farItem) farItem.InteractableItem.DeselectItem(farHand);
        if (item != null) item.InteractableItem.SelectItem(player.Hand.Interaction); // again, once a hand that came by is gone
        (farItem, farHand) = (item, player.Hand.Interaction);
    }
}
