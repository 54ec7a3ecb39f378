using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.Saving;

/// <summary>Makes a drink of whatever is in its jug: a drink of apple, or of duck. A handle at the spout lets it out.</summary>
public class BlenderController : Component
{
    private const float OnFrom = 0.06f, SlowestBlade = 200f, FasterBlade = 800f, NeedleDegrees = 155f;

    // Of one thing: seconds, shortened by each second at full power, and what it gives.
    private const float SecondsToGrind = 4f, MillilitresOfOne = 1250f, SmallestSize = 0.05f;

    /// <summary>Millilitres a second, with the handle pulled all the way.</summary>
    private const float Flow = 4500f;

    [Authored] private PickupableItemCollectionZone collectionZone;

    /// <summary>Things go there while they get smaller.</summary>
    [Authored] private Transform killLocation;
    [Authored] private GrabbableHinge powerLever;
    [Authored] private Transform spinner, speedMeter;
    [Authored] private FluidContainerController fluidContainer;
    [Authored] private ParticleCollectionZone particleCollection;
    [Authored] private GrabbableHinge spout;
    [Authored] private Transform dispenseLocation;
    [Authored] private AudioSourceHelper motor;

    private readonly List<PickupableItem> blendingItems = [];
    private float lastPowerLeverNormalizedAxisValue;

    private float Power => Maths.Clamp01(powerLever.NormalizedAxisValue);
    private bool IsOn => powerLever.NormalizedAxisValue >= OnFrom;

    protected override void OnEnabled()
    {
        collectionZone.OnPropertyItemEntered += Zone_OnItemEntered;
        SaveStateManager.Instance?.OnPreprocessSave += WillSave;
        lastPowerLeverNormalizedAxisValue = -1f; // its motor has stopped meanwhile
    }

    protected override void OnDisabled()
    {
        collectionZone.OnPropertyItemEntered -= Zone_OnItemEntered;
        SaveStateManager.Instance?.OnPreprocessSave -= WillSave;
    }

    /// <summary>A saved game has what is in there whole, and none of its drink. Whoever plays on sees it blended anew.</summary>
    private void WillSave(ProposedSave save) => StopRoutines();

    protected override void OnFrame()
    {
        if (Power != lastPowerLeverNormalizedAxisValue) ShowPower();
        if (IsOn)
        {
            spinner.LocalRotation *= Quaternion.AngleAxis((SlowestBlade + (FasterBlade * Power)) * Time.Delta, Vector3.Up);
            if (blendingItems.Count == 0)
                for (int i = collectionZone.CollectionList.Count - 1; i >= 0; i--) Blend(collectionZone.CollectionList[i]); // each leaves the list
        }
        if (spout.Grabbable.IsCurrInHand && spout.NormalizedAxisValue > 0f && fluidContainer.FluidFullPercent > 0f)
            fluidContainer.ManualPourLiquid(Flow * Maths.Clamp01(spout.NormalizedAxisValue) * Time.Delta, dispenseLocation.Position);
    }

    private void ShowPower()
    {
        lastPowerLeverNormalizedAxisValue = Power;
        speedMeter.LocalRotation = Quaternion.AngleAxis(NeedleDegrees * Power, Vector3.Forward);
        if (motor == null) return;

        motor.Volume = 0.2f + (0.3f * Power);
        if (!IsOn) motor.Stop();
        else if (!motor.IsPlaying) motor.Play();
    }

    private void Zone_OnItemEntered(PickupableItem item)
    {
        if (IsOn) Blend(item);
    }

    /// <summary>Nobody grinds what lives.</summary>
    private void Blend(PickupableItem item)
    {
        if (!blendingItems.Contains(item) && !LivingThingController.HasLivingThingInChildren(item.PhysicsItem)) Start(Grind(item));
    }

    private IEnumerator Grind(PickupableItem item)
    {
        blendingItems.Add(item);
        var thing = item.WorldItem;
        float progress = 0f;
        try
        {
            item.Enabled = false;
            if (item.PhysicsItem.HasRigidbody) item.PhysicsItem.PrimaryRigidbody.IsKinematic = true;
            var (place, size) = (item.Transform.Position, item.Transform.LocalScale);
            float started = Time.Now, duration = SecondsToGrind;
            while (IsOn && progress < 1f && thing)
            {
                yield return null;

                duration -= Power * Time.Delta;
                float next = duration > 0f ? Maths.Clamp01((Time.Now - started) / duration) : 1f;
                AddLiquid(thing, next - progress);
                progress = next;
                item.Transform.Position = Vector3.Lerp(place, killLocation.Position, progress);
                item.Transform.LocalScale = Vector3.Lerp(size, Vector3.One * SmallestSize, progress);
            }
            if (!thing) yield break;

            AddLiquid(thing, 1f - progress); // who switches it off gets all of it at once
            Destroy(thing.SceneObject);
            thing = null;
        }
        finally
        {
            blendingItems.Remove(item);
            if (thing) // the guest has left
            {
                thing.PutIntoWorld();
                TakeBack(thing.Data, progress);
            }
        }
    }

    private void TakeBack(WorldItemData kind, float share)
    {
        if (particleCollection.ParticleQuantities.Find(q => q.FluidData == kind) is { } drink)
            particleCollection.RemoveParticleQuantity(drink, MathF.Min(drink.Quantity, MillilitresOfOne * share), out _);
    }

    private void AddLiquid(WorldItem thing, float share)
    {
        if (share > 0f) particleCollection.ApplyParticleQuantity(thing.Data, thing.OverallColor, MillilitresOfOne * share, temperature: 0f);
    }
}
