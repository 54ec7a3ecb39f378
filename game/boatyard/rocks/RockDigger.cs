/*
 * Turns the contacts of a hammer's head into blows on stone. OnContactBegan drops those that come
 * too soon, too slowly or while the hand is not striking. A body with a HammerHittable is then
 * told directly, while a collider without a body but with a RockInteractable goes through Mark,
 * which first finds the struck point on the texture. Both ways share nextBlow, so a blow on one
 * kind holds back the other too.
 */
using QuillfenVR;

/// <summary>A hammer for rocks. Each blow counts once.</summary>
public class RockDigger : Component, IWorksAtTip
{
    private const float SecondsBetweenBlows = 0.5f, FromAbove = 0.5f;

    /// <summary>Metres a second. What only leans against a stone leaves it whole.</summary>
    private const float SlowestBlow = 0.1f;

    /// <summary>The head.</summary>
    [Authored] private Transform tip;

    // The mark that it leaves.
    [Authored] private Sprite hitSprite;
    [Authored] private Color spriteColor = Color.White;
    [Authored] private float interactionSize = 0.05f;
    [Authored] private OneShotEffect rockParticlePrefab;

    /// <summary>
    /// Filled anew and sent out for each mark, so a listener has to copy what it wants to keep.
    /// </summary>
    private readonly RockInteractableHit hitObj = new();
    private float nextBlow;

    public Ray Tip => new(tip.Position, tip.Forward);
    public bool Strikes => true;

    protected override void OnEnabled() => hitObj.interactionSprite = hitSprite;

    protected override void OnContactBegan(Contact contact)
    {
        if (Get<GrabbableItem>().CurrInteractableHand is { Guide.IsStriking: false }) return; // only on its way
        if (Time.Now < nextBlow || contact.Points.IsEmpty || contact.RelativeVelocity.Length < SlowestBlow) return;

        var place = contact.Points[0];
        if (contact.OtherBody is { } struck)
        {
            // A body that cannot feel blows ends the matter here, without starting the pause.
            if (!struck.TryGet(out HammerHittable hittable)) return;

            nextBlow = Time.Now + SecondsBetweenBlows;
            hittable.OnHammerHit(contact.Other, place.Position, place.Normal);
        }
        else if (contact.Other.TryGet(out RockInteractable face))
        {
            nextBlow = Time.Now + SecondsBetweenBlows;
            Mark(face, contact.Other, place.Position, place.Normal.Normalized);
        }
    }

    private void Mark(RockInteractable face, Collider rock, Vector3 place, Vector3 normal)
    {
        // The texture coordinate comes from a ray against this one collider: from half a metre
        // outside, back along the normal for one metre. The normal must have length 1 for that.
        if (!rock.Raycast(place + (normal * FromAbove), -normal, out var hit, 2f * FromAbove))
        {
            Log.Error("Can't get the texture coordinate of the hammer hit! This should never happen.", this);
            return;
        }
        (hitObj.interactionColor, hitObj.textureCoord, hitObj.forceColliderUpdate, hitObj.interactionSize) = (spriteColor, hit.Uv, true, interactionSize);
        (hitObj.place, hitObj.normal) = (hit.Point, hit.Normal);
        face.OnRockHitUpdate(hitObj);
        OneShotEffectManager.Instance.PlayEffect(rockParticlePrefab, place, Quaternion.LookRotation(normal, Vector3.Up));
    }
}
