using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Who clicks at a host waves, and has eyes for nobody else meanwhile.</summary>
internal sealed class Greeting(DesktopPlayer player)
{
    private const float SecondsOfGreeting = 1.6f, StrokesPerSecond = 1.8f, StrokeWidth = 0.13f; // to each side
    private const float BesideHost = 0.19f, BesideOffer = 0.05f, FarthestOffer = 6f, FarthestHost = 20f; // metres
    private const float FingersUp = -58f, MostSway = 18f, MovedOnPurpose = 1.5f; // degrees
    private const float SecondsToRest = 0.5f, SecondsToRestOnFoot = 0.05f;

    private const float BesideSight = 75f; // degrees

    private readonly RayHit[] inSight = new RayHit[4];
    private readonly Collider[] around = new Collider[32];
    private GazeTargetController greeted;
    private float greetedAt;
    private Vector3 wayAtRest, lastWay = Vector3.Forward;
    private bool isMoved; // the pointer, since it lay at rest

    /// <summary>Only an empty hand waves: with the other one's turn, a click is for what that holds.</summary>
    public bool IsGreeting => greeted is not null && player.Hand.Held == null;

    /// <summary>The pointer is on its way, perhaps over somebody.</summary>
    public bool IsPassing { get; private set; }

    /// <summary>A click would be a wave.</summary>
    public bool CouldGreet { get; private set; }

    /// <summary>Somebody who would notice a wave, with nothing before them that a hand could take or press, and
    /// no sign beside them that is meant. Who lies there is only touched, and a tool on the hand works.</summary>
    private GazeTargetController FindHost(in Aim aim) =>
        player.Signposts.Meant
        || Wearing.ToolOn(player.Hand) is not null
        || player.Hand.Interaction.IsCurrClosestGrabbleItem
        || (player.Hand.Guide.Wanted != null && !IsWornFarAway(aim))
        || FindHostInSight(aim, FarthestHost) is not { } host
        || IsLying(host.Transform) ? null : host;

    public GazeTargetController FindHostInSight(in Aim aim, float farthest = FarthestOffer)
    {
        var (eye, way, touches, hit) = aim;
        int count = Physics.RaycastAll(player.Origin.ToWorldPoint(eye), player.Origin.ToWorldDirection(way), inSight, farthest, 1 << Layers.GAZE_TRIGGERS_INT, triggers: true);
        for (int i = 0; i < count; i++)
            if (inSight[i].Collider.GetAbove<HandGestureListener>() is { } host
                && (touches ? hit.Collider.Transform.IsBelow(host.Transform) : IsClear(aim, inSight[i].Distance, host)))
            {
                return inSight[i].Collider.Get<GazeTargetController>();
            }

        return null;
    }

    /// <summary>Finds the host who is nearest to where the player looks, without being pointed at; behind their back only who has asked for it.</summary>
    public GazeTargetController FindCompany()
    {
        GazeTargetController company = null;
        float aside = float.PositiveInfinity;
        int count = Physics.OverlapSphere(player.Origin.ToWorldPoint(player.Eyes), FarthestOffer, around, 1 << Layers.GAZE_TRIGGERS_INT, triggers: true);
        for (int i = 0; i < count; i++)
        {
            var way = (player.Origin.ToLocalPoint(around[i].Transform.Position) - player.Eyes).Normalized;
            float angle = Vector3.Angle(MathUtils.SetY(way, 0f), player.Heading * Vector3.Forward);
            if (angle < aside
                && (angle < BesideSight || around[i].GetAbove<IWantsSelfie>() is { WantsSelfie: true })
                && FindHostInSight(new Aim(player.Eyes, way, false, default)) is { } host)
            {
                (company, aside) = (host, angle);
            }
        }
        return company;
    }

    /// <summary>Finds the host before whom one holds a thing, also over their hat, or over what they give back. Whom a click would greet takes it, too.</summary>
    public HandGestureListener FindHostBefore(in Aim aim) => FindHostUnder(aim) ?? FindHostInSight(aim)?.GetAbove<HandGestureListener>();

    private HandGestureListener FindHostUnder(in Aim aim)
    {
        var seen = aim.Hit.Collider is { } near ? near : player.FindSurface(aim.Eye, aim.Way, out var far, FarthestOffer, Hittable) ? far.Collider : null;
        return seen?.GetAbove<HandGestureListener>() ?? FindHostOfOffer(aim);
    }

    private HandGestureListener FindHostOfOffer(in Aim aim)
    {
        var (from, way) = (player.Origin.ToWorldPoint(aim.Eye), player.Origin.ToWorldDirection(aim.Way));
        int count = Physics.OverlapCapsule(from + (way * NearestHold), from + (way * FarthestSight), BesideOffer, around, Touchable);
        for (int i = 0; i < count; i++)
            if (around[i].Body?.Get<PickupableItem>() is { IsOffered: true, OfferedBy: { } host } && host) return host.GetAbove<HandGestureListener>();
        return null;
    }

    /// <summary>A thing that somebody could take away, as what a host sends back, hides nobody.</summary>
    private bool IsClear(in Aim aim, float distance, HandGestureListener host) =>
        !player.FindSurface(aim.Eye, aim.Way, out var before, distance, pastThings: true)
        || before.Collider.Transform.IsBelow(host.Transform);

    /// <summary>A hat on a head that no hand gets to stands in nobody's way.</summary>
    private bool IsWornFarAway(in Aim aim) =>
        aim.Touches && IsHost(aim.Hit) && player.Posture.FindLacking(player.Shoulder(player.Hand), aim.Hit) >= MostKneeling;

    public static bool IsHost(in RayHit hit) => hit.Collider.GetAbove<HandGestureListener>() is not null;

    public static bool IsLying(Transform host) => host.Up.y < MostlyUp;

    /// <summary>The mouse was moved onto them, or on them. Nobody means a host who comes along, or to whom they have only walked up.</summary>
    public bool MeansHost(in Aim aim)
    {
        bool isAtRest = Time.RealNow > player.View.LastPush + (player.Walking.Steps == Vector2.Zero ? SecondsToRest : SecondsToRestOnFoot);
        if (isAtRest && isMoved) isMoved = FindHostUnder(aim) is not null; // beside them isn't on them
        if (isAtRest && !isMoved) wayAtRest = aim.Way;
        IsPassing = player.View.IsPushed && Vector3.Angle(aim.Way, lastWay) > MovedOnPurpose; // not because the eyes follow him
        if (IsPassing) lastWay = aim.Way;
        return isMoved |= Vector3.Angle(aim.Way, wayAtRest) > MovedOnPurpose;
    }

    /// <summary>On arrival.</summary>
    public void MeanNobody() => (wayAtRest, isMoved) = (player.Sight(player.View.Pointer), false);

    /// <summary>Where the pointer rests, there the player looks.</summary>
    private bool IsLookedAt(GazeTargetController host) => host && !player.Wrist.IsWanted && Time.RealNow > player.View.LastPush + SecondsToRest
        && Vector3.Distance(host.Transform.Position, player.Head.Transform.Position) < FarthestOffer;

    /// <summary>The eyes are on nobody until the pointer rests on somebody again.</summary>
    public void LookAhead() => player.Head.Gaze?.Target = null;

    /// <summary>False when there is nobody to wave to.</summary>
    public bool Lead(DesktopHand hand, in Aim aim, float seconds)
    {
        var host = FindHost(aim);
        CouldGreet = host is not null;
        if (player.Controls.grab.WentDown) (greeted, greetedAt) = (host, Time.RealNow);
        float time = Time.RealNow - greetedAt;
        if (!greeted || time > SecondsOfGreeting) greeted = null;
        if (player.Head.Gaze is { } gaze) gaze.Target = greeted ? greeted : IsLookedAt(host) ? host : null;
        if (greeted is null) return false;

        var towards = (player.Origin.ToLocalPoint(greeted.Transform.Position) - aim.Eye).Normalized;
        float stroke = MathF.Sin(time * StrokesPerSecond * MathF.Tau);
        var aside = player.Heading * Vector3.Right * ((BesideHost * hand.SideSign) + (StrokeWidth * stroke));
        hand.Follow(aim.Eye + (towards * UsualHold) + aside, Quaternion.LookRotation(towards, Vector3.Up) * Quaternion.Euler(FingersUp, 0f, -MostSway * stroke), seconds);
        return true;
    }
}
