/*
 * Cools a rock once, in either of two ways: by water on its impact zone, or by a breakable item
 * that reports breaking against it. Both end in Cool, which takes away the collider and then
 * raises OnHit.
 */
using QuillfenVR;

/// <summary>Glows until water hits it, or something breaks on it.</summary>
public class MoltenRock : Component
{
    [Authored] private WorldItem wItem;

    /// <summary>Plays as it cools.</summary>
    [Authored] private ClipPlayer anim;
    [Authored] private Collider moltenRockCollider;
    [Authored] private ParticleImpactZone water;
    [Authored] private ParticleSystem lavaEffectsToStop;

    private bool cooled;

    public event Action<MoltenRock> OnHit = delegate { };

    protected override void OnEnabled() => water.OnAnyParticleAppliedUpdate += WaterArrived;
    protected override void OnDisabled() => water.OnAnyParticleAppliedUpdate -= WaterArrived;

    /// <summary>
    /// A touch alone cools nothing: it only subscribes to the break, which may come later or
    /// against something else.
    /// </summary>
    protected override void OnContactBegan(Contact contact)
    {
        if (contact.Other.GetAbove<WorldItem>() is not { } item || item.GetPropertyItem<BreakableItem>() is not { } breakable) return;

        breakable.OnBreakAgainstWorldItem -= BrokeAgainst; // it may bounce
        breakable.OnBreakAgainstWorldItem += BrokeAgainst;
    }

    private void BrokeAgainst(BreakableItem breakable, WorldItem hit)
    {
        breakable.OnBreakAgainstWorldItem -= BrokeAgainst;
        if (hit == wItem) Cool();
    }

    private void WaterArrived(ParticleImpactZone zone, ParticleImpactZone.ParticleImpactParams drops) => Cool();

    private void Cool()
    {
        // Water may report many times; without this OnHit would be raised again, and
        // MoltenRockPathController counts each one.
        if (cooled) return;

        cooled = true;
        moltenRockCollider.Enabled = false;
        anim.Play();
        if (lavaEffectsToStop != null) lavaEffectsToStop.Stop();
        OnHit(this);
    }
}
