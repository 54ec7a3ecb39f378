/*
 * Passes the authored body, item data, speed, speed curve and lean limit to a creature's Setup
 * when Init receives the copy; the spawn weight isn't handed on, only readable here.
 */
using QuillfenVR;

/// <summary>Says of which kind a sea creature is.</summary>
public class SeaCreaturePrefabIniter : ComponentTemplateIniter<SeaCreature>
{
    [Authored] private SceneObject bodyPrefab;
    [Authored] private WorldItemData worldItemData;
    [Authored] private float moveSpeed = 5f, maxLean = 50f;
    [Authored] private Curve moveSpeedCurve = new();
    [Authored] private float spawnWeight = 1f;

    public float SpawnWeight => spawnWeight;

    protected override void Init(SeaCreature copy) => copy.Setup(bodyPrefab, worldItemData, moveSpeed, moveSpeedCurve, maxLean);
}
