/*
 * Plays looping effects on a flat surface, for the items tracked on it and for fluid spilt there.
 * Temperature areas report items coming and going, and particle zones report fluid to Pour.
 * currentItemsOnSurface and spills hold the running effects, which ManualUpdate moves or ends.
 * OnDisabled stops the effects and empties both collections, so enabling again starts afresh.
 */
using QuillfenVR;

public enum FlatHeatingSurfaceBoundsType { Circle, Rectangle }

/// <summary>Shows that a flat surface is hot: under what lies on it, and where something is spilt on it.</summary>
public class FlatHeatingSurfaceEffectZone : Component, IManualUpdate
{
    [Authored] private FlatHeatingSurfaceBoundsType boundsType;

    // Metres.
    [Authored] private float circleBoundsRadius = 0.1f;
    [Authored] private Vector2 rectangleBoundsArea = new(0.1f, 0.1f);
    [Authored] private TemperatureModifierArea[] temperatureAreas = [];
    [Authored] private LoopingEffect itemOnSurfaceEffect;

    /// <summary>Effects follow their items only in every so many frames.</summary>
    [Authored] private int cookingEffectUpdateFrameDelay = 3;
    [Authored] private ParticleImpactZone[] particleImpactZones = [];
    [Authored] private WorldItemDataCollection flammableFluidsList;
    [Authored] private LoopingEffect normalFluidPouredOnSurfaceEffect, flammableFluidPouredOnSurfaceEffect;

    /// <summary>Seconds after the last drop.</summary>
    [Authored] private float fluidEffectDecayTime = 0.5f;

    /// <summary>Nearer drops share one effect.</summary>
    [Authored] private float distanceToCombineFluidEffects = 0.1f;
    /// <summary>
    /// The divisor in Pour's frame test, so it must not be 0; 1 lets drops through on each frame.
    /// </summary>
    [Authored] private int fluidImpactEffectFrameDelay = 3;
    [Authored] private WorldItemData[] ignoredItemDatas = [];

    private readonly Dictionary<TemperatureItem, LoopingEffectController> currentItemsOnSurface = [];
    private readonly List<Spill> spills = [];

    /// <summary>
    /// One running fluid effect. Its place is kept by the effect itself, and new drops set
    /// SecondsLeft back to the full time.
    /// </summary>
    private sealed class Spill
    {
        public LoopingEffectController Effect;
        public bool IsFlammable;
        public float SecondsLeft;
    }

    protected override void OnEnabled()
    {
        UpdateManager.RegisterManualUpdate(this);
        foreach (var area in temperatureAreas)
        {
            // Items already lying in the area are taken up here, since the event tells only of
            // those that enter later.
            foreach (var item in area.TemperatureItemCollectionZone.CollectionList) BeginTrackingItem(item);
            area.TemperatureItemCollectionZone.OnPropertyItemEntered += BeginTrackingItem;
            area.TemperatureItemCollectionZone.OnPropertyItemExited += EndTrackingItem;
        }
        foreach (var zone in particleImpactZones) zone.OnSpecificParticleAppliedUpdate += Pour;
    }

    protected override void OnDisabled()
    {
        UpdateManager.UnRegisterManualUpdate(this);
        foreach (var area in temperatureAreas)
        {
            area.TemperatureItemCollectionZone.OnPropertyItemEntered -= BeginTrackingItem;
            area.TemperatureItemCollectionZone.OnPropertyItemExited -= EndTrackingItem;
        }
        foreach (var zone in particleImpactZones) zone.OnSpecificParticleAppliedUpdate -= Pour;
        foreach (var effect in currentItemsOnSurface.Values) Stop(effect);
        foreach (var spill in spills) Stop(spill.Effect);
        currentItemsOnSurface.Clear();
        spills.Clear();
    }

    private static void Stop(LoopingEffectController effect)
    {
        LoopingEffectManager.Instance?.StopEffect(effect);
    }

    public void ManualUpdate()
    {
        // With a delay of 3, items are followed on frames 0, 3, 6 and so on. The spills below are
        // counted down on each call.
        if (Time.FrameCount % cookingEffectUpdateFrameDelay == 0)
        {
            foreach (var (item, effect) in currentItemsOnSurface)
            {
                if (item == null) continue;

                effect.SetPosition(ConstrainPositionToSurface(item.Transform.Position));
                effect.SetRotation(Transform.Rotation);
            }
        }
        // Backwards, so that RemoveAt does not shift spills still to be visited.
        for (int i = spills.Count - 1; i >= 0; i--)
        {
            spills[i].SecondsLeft -= Time.Delta;
            if (spills[i].SecondsLeft > 0f) continue;

            Stop(spills[i].Effect);
            spills.RemoveAt(i);
        }
    }

    /// <summary>The surface's point for a place above or beside it, in the world.</summary>
    public Vector3 ConstrainPositionToSurface(Vector3 position)
    {
        var local = Transform.ToLocalPoint(position);
        if (boundsType == FlatHeatingSurfaceBoundsType.Rectangle)
        {
            // With an area of 0.1 by 0.1 each half is 0.05, so a local point (0.08, 0.02, -0.01)
            // becomes (0.05, 0, -0.01). The area's y runs along the local z axis.
            var half = rectangleBoundsArea * 0.5f;
            local = new Vector3(Math.Clamp(local.x, -half.x, half.x), 0f, Math.Clamp(local.z, -half.y, half.y));
        }
        else if (local.Length > circleBoundsRadius) local *= circleBoundsRadius / local.Length;
        return Transform.ToWorldPoint(MathUtils.SetY(local, 0f));
    }

    // ---- items ----
    public void BeginTrackingItem(TemperatureItem item)
    {
        // Nothing is tracked without an effect or a manager, and an item already tracked keeps the
        // effect it has. Playing another would overwrite the entry and leave the first with
        // nothing to stop it.
        if (itemOnSurfaceEffect == null
            || !LoopingEffectManager.Instance
            || currentItemsOnSurface.ContainsKey(item)
            || Array.IndexOf(ignoredItemDatas, item.WorldItem.Data) >= 0)
        {
            return;
        }

        currentItemsOnSurface[item] = LoopingEffectManager.Instance.PlayEffect(itemOnSurfaceEffect, ConstrainPositionToSurface(item.Transform.Position), Quaternion.Identity);
    }

    private void EndTrackingItem(TemperatureItem item)
    {
        if (currentItemsOnSurface.Remove(item, out var effect)) Stop(effect);
    }

    // ---- fluids ----
    private void Pour(ParticleImpactZone zone, WorldItemData fluid, float quantity, Vector3 position)
    {
        // Drops on the frames between are ignored. The effect lasts through them as long as the
        // next counted drop comes before fluidEffectDecayTime runs out: 3 frames at 60 a second
        // are 0.05 seconds, against 0.5.
        if (Time.FrameCount % fluidImpactEffectFrameDelay != 0 || !LoopingEffectManager.Instance) return;

        bool isFlammable = flammableFluidsList != null && flammableFluidsList.Contains(fluid, topLevelSearch: true);
        var looks = isFlammable ? flammableFluidPouredOnSurfaceEffect : normalFluidPouredOnSurfaceEffect;
        if (looks == null) return;

        var place = ConstrainPositionToSurface(position);
        if (SpillNear(place, isFlammable) is not { } spill)
        {
            spill = new Spill { Effect = LoopingEffectManager.Instance.PlayEffect(looks, place, Quaternion.Identity), IsFlammable = isFlammable };
            spills.Add(spill);
        }
        // The effect moves to the newest drop, so it follows a wandering stream, and its time
        // starts again.
        spill.Effect.SetPosition(place);
        spill.SecondsLeft = fluidEffectDecayTime;
    }

    private Spill SpillNear(Vector3 place, bool isFlammable)
    {
        Spill nearest = null;
        // Shrinks to the nearest match so far. With a limit of 0.1 and spills 0.08 and 0.03 away,
        // the second wins; one 0.12 away is out.
        float distance = distanceToCombineFluidEffects;
        foreach (var spill in spills)
        {
            float away = Vector3.Distance(spill.Effect.Position, place);
            if (spill.IsFlammable == isFlammable && away <= distance) (nearest, distance) = (spill, away);
        }
        return nearest;
    }
}
