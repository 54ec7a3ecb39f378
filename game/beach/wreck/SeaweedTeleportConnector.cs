/*
 * Bends weeds aside while a listed teleport zone has focus, provided that the current zone is on
 * the list too. On creation every bend group gets its own bent copies of its materials. Focus
 * events then start a routine that moves one shared bend amount towards 1 or 0, and BendBy writes
 * it to the copies. All groups follow that amount and differ only in direction.
 */
using System.Collections;
using QuillfenVR.Teleportation;

/// <summary>Weeds between some zones: they bend aside for who wants to go from one to another.</summary>
public class SeaweedTeleportConnector : Component
{
    private static readonly PropertyName BendDirection = "_BendDirection", BendIntensity = "_BendIntensity";

    /// <summary>Weeds that bend the same way.</summary>
    public class SeaweedBendGroup
    {
        /// <summary>Degrees about the vertical.</summary>
        public float direction;
        public MeshRenderer[] meshes = [];
    }

    private sealed record SeaweedMatGroup(Material Straight, Material Bent, MeshRenderer[] Meshes);

    [Authored] private SeaweedBendGroup[] bendGroups = [];

    /// <summary>Seconds.</summary>
    [Authored] private float timeToBend = 0.5f;
    [Authored] private List<TeleportZone> zonesToUse = [];

    private readonly List<SeaweedMatGroup> matGroups = [];
    private float currentBendAmount;
    private Routine bendHandle;

    protected override void OnCreated()
    {
        foreach (var group in bendGroups)
        {
            // Weeds of a group that share a material share one copy, so five meshes on two
            // materials make two copies. The direction is stored in the material, so another group
            // can't use the same copy.
            foreach (var weeds in group.meshes.GroupBy(static m => m.SharedMaterial))
            {
                var bent = new Material(weeds.Key);
                bent.SetFloat(BendDirection, group.direction);
                matGroups.Add(new(weeds.Key, bent, [.. weeds]));
            }
        }
    }

    protected override void OnEnabled()
    {
        foreach (var zone in zonesToUse)
        {
            zone.OnFocusStarted += Zone_OnFocusStarted;
            zone.OnFocusStopped += Zone_OnFocusStopped;
        }
    }

    protected override void OnDisabled()
    {
        foreach (var zone in zonesToUse)
        {
            if (zone == null) continue;

            zone.OnFocusStarted -= Zone_OnFocusStarted;
            zone.OnFocusStopped -= Zone_OnFocusStopped;
        }
        BendBy(0f);
    }

    private void Zone_OnFocusStarted(TeleportZone zone, bool linkIsEnabled)
    {
        if (zonesToUse.Contains(TeleportManager.Instance.CurrentZone)) BendTo(1f);
    }

    private void Zone_OnFocusStopped(TeleportZone zone, bool linkIsEnabled) => BendTo(0f);

    private void BendTo(float target)
    {
        // Two routines would pull the one amount different ways, so the old one ends first. The
        // new one goes on from the amount it had reached.
        bendHandle?.Stop();
        bendHandle = Start(Bend(target));
    }

    private IEnumerator Bend(float target)
    {
        while (currentBendAmount != target)
        {
            yield return null;
            // With 0.5 seconds for the full way, going from 0.4 back to 0 takes 0.2 seconds. The
            // step lands exactly on the target, which the loop's test for equality depends on.
            BendBy(Maths.MoveTowards(currentBendAmount, target, Time.Delta / timeToBend));
        }
    }

    private void BendBy(float amount)
    {
        currentBendAmount = amount;
        foreach (var (straight, bent, meshes) in matGroups)
        {
            bent.SetFloat(BendIntensity, amount);
            foreach (var mesh in meshes) mesh.SharedMaterial = amount > 0f ? bent : straight;
        }
    }
}

/// <summary>Marks a clump of kelp.</summary>
public class KelpClumpController : Component;
