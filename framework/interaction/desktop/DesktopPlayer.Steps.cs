namespace QuillfenVR;

// What lies a step too far away, or on the floor.
public partial class DesktopPlayer
{
    private const float KneeHeight = 0.45f, MostKneeling = 1.3f, KneelingGain = 0.2f;

    private GrabbableItem farItem;
    private InteractionHandController farHand;

    /// <summary>Whoever clicks at a thing that is a step too far takes that step, and gets down to what is on the floor, also to somebody small.</summary>
    private bool StepsTo(Vector3 shoulder, Vector3 way, in RayHit hit)
    {
        if (!controls.grab.IsDown || hit.Body is null || (hit.Point.y > KneeHeight && ItemAt(hit) == null) || !IsAStepAway(shoulder, hit, out float lacking)) return false;

        wantedLean = way * (lacking + KneelingGain);
        return true;
    }

    private bool IsAStepAway(Vector3 shoulder, in RayHit hit, out float lacking)
    {
        lacking = Vector3.Distance(hit.Point, shoulder - lean) - Reach;
        return lacking is >= MostLean and <= MostKneeling;
    }

    /// <summary>What a click would get shows it, though no hand is there yet.</summary>
    private void SelectFarItem(in Aim aim)
    {
        bool isFar = Hand.Held == null && aim.Touches && !controls.teleport.IsDown && IsAStepAway(Shoulder(Hand), aim.Hit, out _);
        var item = isFar ? Hand.Guide.Wanted : null;
        if (ReferenceEquals(item, farItem) && Hand.Interaction == farHand) return;

        if (farItem && farHand.CurrClosestGrabbableItem != farItem) farItem.InteractableItem.DeselectItem(farHand);
        (farItem, farHand) = (item, Hand.Interaction);
        if (item != null) item.InteractableItem.SelectItem(farHand);
    }
}
