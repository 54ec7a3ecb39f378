/*
 * Hands the authored traits of one kind of critter to the controller it is given, through
 * CustomizeCritter; the two empty subclasses only bind the type parameter to the butterfly and the
 * dragonfly controller.
 */
using QuillfenVR;

/// <summary>One kind of critter: how it looks, and how shy it is.</summary>
public abstract class CritterPrefabIniter<T> : ComponentTemplateIniter<T> where T : CritterController
{
    [Authored] private WorldItemData worldItemData;
    [Authored] private CritterIdleMode idleMode;
    [Authored] private float detectionRadius = 0.5f, sensitiveSpeedThreshold = 2f;
    [Authored] private Material styleMat;

    protected override void Init(T critter) => critter.CustomizeCritter(worldItemData, idleMode, detectionRadius, sensitiveSpeedThreshold, styleMat);
}

public class ButterflyPrefabIniter : CritterPrefabIniter<ButterflyController>;
public class DragonflyPrefabIniter : CritterPrefabIniter<DragonflyController>;
