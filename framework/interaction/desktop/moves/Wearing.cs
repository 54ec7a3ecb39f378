using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>Hats, glasses and moustaches go onto the player's own head, and come off again.</summary>
internal sealed class Wearing(DesktopPlayer player)
{
    // Metres ahead and to the side, where fingers find what is on the face. Glasses are held at the temple, a monocle by its ribbon.
    private const float BeforeFace = 0.035f, AtTemple = 0.1f, AtRibbon = 0.1f, AlmostOn = 0.05f, OverWorn = 0.3f, OverStand = 0.1f;

    private readonly List<(Collider Worn, Collider Held)> passing = []; // through each other, or a hat's brim would keep glasses off the face
    private bool bringsToHead;
    private HandTool awayFromStand;

    /// <summary>The button is still down for what is on the head by now.</summary>
    public bool HasPutOn { get; private set; }

    public float PutOnAt { get; private set; } = float.NegativeInfinity;

    /// <summary>The button is up, or down for something else.</summary>
    public void Finish() => HasPutOn = false;

    /// <summary>The hand has just taken something, or let go.</summary>
    public void Begin()
    {
        bringsToHead = false;
        foreach (var (own, other) in passing) PhysicsSafe.IgnoreCollision(own, other, ignore: false);
        passing.Clear();
        if (player.Hand.Held is not PickupableItem { PhysicsItem: { } held, WorldItem: { } thing }
            || thing.GetPropertyItem<AttachItem>() is not { } item
            || FindPlaceOnHead(item).OnHead is null)
        {
            return;
        }

        foreach (var point in HeadPoints)
            if (point.FirstAttachedItem is { PhysicsItem: { } worn } && worn != held)
                foreach (var own in worn.AllColliders)
                    foreach (var other in held.AllColliders) passing.Add((own, other));
        foreach (var (own, other) in passing) PhysicsSafe.IgnoreCollision(own, other);
    }

    private ReadOnlySpan<AttachPoint> HeadPoints => player.Wrist.Player is { } wearer ? wearer.WearPoints : default;

    public bool IsOnHead(AttachPoint point) => HeadPoints.Contains(point);

    public bool IsWearing
    {
        get
        {
            foreach (var point in HeadPoints)
                if (point.HasChildren) return true;
            return false;
        }
    }

    public bool IsWorn(Collider collider)
    {
        foreach (var point in HeadPoints)
            if (point.FirstAttachedItem is { PhysicsItem: { } worn } && worn.AllColliders.Contains(collider)) return true;
        return false;
    }

    /// <summary>Where the hand brings something to wear right before its place on the head; null for what can't be worn.</summary>
    public Vector3? OntoHead(DesktopHand hand) =>
        hand.Held.WorldItem.GetPropertyItem<AttachItem>() is { } item && FindPlaceOnHead(item) is ({ } point, { } own)
            ? hand.Position + Outside(point, ItemOverSurface) - player.Origin.ToLocalPoint(own.Transform.Position) : null;

    /// <summary>Where the thing is worn, and its own point that goes there. Of two places that fit, such as the two eyes, the free one.</summary>
    private (AttachPoint OnHead, AttachPoint Own) FindPlaceOnHead(AttachItem item)
    {
        (AttachPoint OnHead, AttachPoint Own) found = default;
        foreach (var point in HeadPoints)
        {
            if ((found.OnHead is not null && point.HasChildren) || Slots.FindPointFor(point, item) is not { } own) continue;

            found = (point, own);
            if (!point.HasChildren) break;
        }
        return found;
    }

    /// <summary>What was brought to its place on the head stays there, also when the button is still down.</summary>
    public bool PutsOn(DesktopHand hand)
    {
        if (player.AtFace.Key.WentDown) bringsToHead = true;
        if (!player.AtFace.Key.WentUp
            || !bringsToHead
            || hand.Held.WorldItem.GetPropertyItem<AttachItem>() is not { HasParent: false } item)
        {
            return false;
        }

        if (FindPlaceOnHead(item) is not ({ } point, { } own)
            || Vector3.Distance(own.Transform.Position, point.Transform.Position) > (point.HasChildren ? OverWorn : AlmostOn))
        {
            return false;
        }

        // Who tries on one hat after another has the last one in the hand, where the new one was: over each other on the head, neither would come off.
        var worn = point.FirstAttachedItem;
        var (place, turn) = (item.Transform.Position, item.Transform.Rotation);
        if (worn != null) worn.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: false);
        hand.Interaction.TryRelease(applyReleaseForces: false, forced: true);
        item.ForceAttachTo(point, playEffects: true, mute: false);
        if (worn != null)
        {
            worn.Transform.SetPose(place, turn);
            hand.Interaction.GrabGrabbable(worn.PickupableItem);
        }
        else
        {
            hand.LetGo();
            (HasPutOn, PutOnAt) = (true, Time.RealNow);
        }
        return true;
    }

    /// <summary>What an empty hand is about to take off, whatever the pointer is on; null for none. Who
    /// looks up means the hat first, all others what is on the face.</summary>
    public AttachPoint FindFor(Vector3 way)
    {
        if (!player.AtFace.Key.IsDown || player.Hand.Held != null) return null;

        AttachPoint found = null;
        foreach (var point in HeadPoints)
        {
            if (!point.HasChildren) continue;

            found = point;
            if (way.y > 0f) break;
        }
        return found;
    }

    /// <summary>A hat is taken from above. For the face, the hand comes from below and beside, and so leaves the view free.</summary>
    public bool ReachFor(DesktopHand hand, in Aim aim, float seconds)
    {
        if (FindFor(aim.Way) is not { } worn) return false;

        player.Posture.LeanTowards(player.Shoulder(hand), null);
        if (worn == player.Wrist.Player.HatAttachPoint)
        {
            hand.Follow(Outside(worn, PalmOverSurface), Quaternion.LookRotation(player.FingersTowards(aim.Way), Vector3.Up), seconds);
            return true;
        }
        var rotation = player.HeadRotation * Quaternion.LookRotation(new Vector3(-0.45f * hand.SideSign, 1f, 0f), Vector3.Forward);
        bool isGlasses = worn == player.Wrist.Player.GlassesAttachPoint;
        float aside = isGlasses ? AtTemple : BeforeFace, below = isGlasses || worn == player.Wrist.Player.MouthAttachPoint ? 0f : AtRibbon;
        var place = Outside(worn, BeforeFace) + (player.HeadRotation * new Vector3(aside * hand.SideSign, -below, 0f));
        hand.Follow(place - (rotation * hand.GrabPoint), rotation, seconds);
        return true;
    }

    /// <summary>The tool that a hand wears; null for none.</summary>
    public static HandTool ToolOn(DesktopHand hand) => hand.Interaction.HandWorldItem.Alive?.GetPropertyItem<ToolUser>()?.CurrentTool.Alive;

    /// <summary>Whoever points at the stand of the tool that they wear holds it over there, where a click leaves it; not at once when it was taken.</summary>
    public bool HoldsOverStand(DesktopHand hand, in Aim aim, float seconds)
    {
        var tool = ToolOn(hand);
        if (tool?.Place.Alive is not { } stand || !IsAt(stand, hand, aim))
        {
            awayFromStand = tool;
            return false;
        }
        if (awayFromStand != tool) return false;

        var (shoulder, place) = (player.Shoulder(hand), player.Origin.ToLocalPoint(stand.Transform.Position));
        player.Posture.LeanBy((place - shoulder).Normalized * MathF.Max(0f, player.Posture.FindLacking(shoulder, place)));
        hand.Follow(Outside(stand, OverStand), player.Heading, seconds);
        return true;
    }

    private bool IsAt(AttachPoint stand, DesktopHand hand, in Aim aim)
    {
        var place = player.Origin.ToLocalPoint(stand.Transform.Position);
        bool isMeant = aim.Touches && aim.Hit.Collider.GetAbove<MeansSlot>() is { } sign && sign.Slots.Contains(stand);
        return player.Posture.FindLacking(player.Shoulder(hand), place) < MostLean + Stretch
            && (isMeant || Vector3.Distance(aim.Eye + (aim.Way * Vector3.Dot(place - aim.Eye, aim.Way)), place) < OverStand);
    }

    private Vector3 Outside(AttachPoint point, float distance) =>
        player.Origin.ToLocalPoint(point.Transform.Position) + (player.Origin.ToLocalDirection(point.Transform.Forward) * distance);
}
