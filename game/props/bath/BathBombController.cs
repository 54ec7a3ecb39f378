using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Bursts when it gets wet, or is eaten, and gives the water its colour.</summary>
public class BathBombController : Component
{
    [Authored] private BuoyancyBodyController buoyancyBodyController;
    [Authored] private ParticleSystem pfx;

    /// <summary>What is to be seen of it until then.</summary>
    [Authored] private SceneObject disableOnImpact;

    /// <summary>Seconds in which all of a tub's water takes on the colour.</summary>
    [Authored] private float fluidAddLength = 0.6f;
    [Authored] private SoundClip burstSound;
    [Authored] private float burstVolume = 0.5f, burstPitch = 1f;
    [Authored] private Color particleColor = Color.White;

    private readonly FluidImpactParticleManager.FluidImpactDetails dummyImpactDetails = new();
    private PickupableItem pickupableItem;
    private EdibleItem edibleItem;
    private bool hasBurst;

    public Color ParticleColor => particleColor;

    protected override void OnCreated() => (pickupableItem, edibleItem) = (Get<PickupableItem>(), Get<EdibleItem>());

    protected override void OnEnabled()
    {
        buoyancyBodyController.OnUnderwaterStateChange += GotWet;
        if (edibleItem != null) edibleItem.OnFullyConsumed += Eaten;
    }

    protected override void OnDisabled()
    {
        buoyancyBodyController.OnUnderwaterStateChange -= GotWet;
        if (edibleItem != null) edibleItem.OnFullyConsumed -= Eaten;
    }

    /// <summary>In the next frame: the water is still counting what floats in it. It also tells of what is put away.</summary>
    private void GotWet(BuoyancyBodyController body)
    {
        if (IsActive) Start(Burst(waits: true));
    }

    private void Eaten(EdibleItem food, MouthController mouth) => Start(Burst(waits: false));

    private IEnumerator Burst(bool waits)
    {
        if (waits) yield return null;
        if (hasBurst) yield break;

        hasBurst = true;
        try
        {
            ShowBurst();
            if (buoyancyBodyController.ActiveFluidArea is { } area && area.AssociatedParticleCollectionZone is { } water && water.GetTotalQuantity() > 0f)
            {
                yield return ColorWater(water);
                yield return Wait.Seconds(MathF.Max(0f, pfx.Duration - fluidAddLength));
            }
            else yield return Wait.Seconds(pfx.Duration);
        }
        finally
        {
            if (SceneObject) DestroyBomb();
        }
    }

    private void ShowBurst()
    {
        disableOnImpact.SetActive(false);
        Transform.Rotation = Quaternion.Identity;
        pickupableItem.LeaveHand(applyReleaseForces: true);
        pickupableItem.Rigidbody.IsKinematic = true;
        pfx.Play();
        this.PlayHere(burstSound, burstVolume, burstPitch);
    }

    /// <summary>All the water goes round once, and comes back in the colour of the bomb.</summary>
    private IEnumerator ColorWater(ParticleCollectionZone water)
    {
        float volume = water.GetTotalQuantity();
        var fluid = water.MajorityFluidData != null ? water.MajorityFluidData : water.ParticleQuantities[0].FluidData;
        for (float left = volume; left > 0f;)
        {
            float share = MathF.Min(left, volume * Time.Delta / fluidAddLength);
            water.RemoveParticleQuantity(share, dummyImpactDetails);
            water.ApplyParticleQuantity(fluid, particleColor, share, TemperatureManager.ROOM_TEMPERATURE_CELSIUS);
            left -= share;
            yield return null;
        }
    }

    private void DestroyBomb()
    {
        pickupableItem.LeaveHand();
        if (TryGet(out AttachItem attached) && attached.HasParent) attached.ForceDetachFromParent(playEffects: false, mute: true, willBeDestroyed: true);
        Destroy(SceneObject);
    }
}
