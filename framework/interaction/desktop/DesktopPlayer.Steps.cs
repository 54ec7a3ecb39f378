namespace QuillfenVR;

// What lies a step too far away, or on the floor.
public partial class DesktopPlayer
{
    private const float KneeHeight = 0.45f, MostKneeling = 1.3f, KneelingGain = 0.2f; // metres; hosts make room for who comes closer

    private GrabbableItem farItem;
    private InteractionHandController farHand;

    /// <summary>Whoever clicks at a thing that is a step too far takes that step, and gets down to what is on the floor, also to somebody small.</summary>
    private bool StepsTo(Vector3 shoulder, Vector3 way, in RayHit hit)
    {
        bool isMeant = hit.Collider.TryGet(out SoftSurface soft) && soft.Top ? buttons.IsTapping(hit)
            : IsButton(hit.Body) ? buttons.Presses(hit.Body.Get<PushableButton>(), hit.Point)
            : (controls.grab.IsDown || levers.IsTakingOver) && hit.Body is not null && (hit.Point.y <= KneeHeight || ItemAt(hit) != null);
        if (!isMeant) return false;

        float lacking = posture.FindLacking(shoulder, hit);
        if (lacking is < MostLean or > MostKneeling) return false;

        posture.LeanBy(way * (lacking + KneelingGain));
        return true;
    }

    /// <summary>Who lets go with the pointer on a table, a tray or a bucket that is a step too far takes that step, as for a thing there.</summary>
    private bool IsTableStepAway(in Aim aim) =>
        Hand.Held is PickupableItem { PhysicsItem: { } held } && slots.Receiver == null && aim.Touches && !Greeting.IsHost(aim.Hit) && posture.IsStepAway(Shoulder(Hand), aim.Hit.Point)
        && ((aim.Hit.Normal.y > MostlyUp && aim.Hit.Point.y > KneeHeight) || hollows.Find(aim.Hit, held, out _));

    /// <summary>What a click would get shows it, though no hand is there yet.</summary>
    private void SelectFarItem(in Aim aim)
    {
        bool isFar = Hand.Held == null && aim.Touches && !controls.teleport.IsDown && posture.FindLacking(Shoulder(Hand), aim.Hit) is > MostLean - Stretch and < MostKneeling;
        var item = isFar ? Hand.Guide.Wanted : null;
        bool isLeft = !ReferenceEquals(item, farItem) || Hand.Interaction != farHand;
        if (isLeft && farItem && farHand.CurrClosestGrabbableItem != farItem) farItem.InteractableItem.DeselectItem(farHand);
        if (item != null) item.InteractableItem.SelectItem(Hand.Interaction); // again, once a hand that came by is gone
        (farItem, farHand) = (item, Hand.Interaction);
    }
}
