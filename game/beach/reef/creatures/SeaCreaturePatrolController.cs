using QuillfenVR;

/// <summary>Keeps creatures on their rounds: so many on each path, evenly spread, of one kind after the other.</summary>
public class SeaCreaturePatrolController : Component
{
    [Authored] private SplinePath[] paths = [];
    [Authored] private SceneObject[] seaCreatures = [];
    [Authored] private int creaturesPerPath = 1;

    protected override void OnCreated()
    {
        if (seaCreatures.Length == 0) return;

        int next = 0;
        foreach (var path in paths)
        {
            var line = path.GetOptimizedPath();
            for (int i = 0; i < creaturesPerPath; i++)
            {
                var creature = SpawnUtils.SpawnFromTemplate<SeaCreature>(seaCreatures[next++ % seaCreatures.Length], parent: Transform);
                float start = (float)i / creaturesPerPath;
                creature.Position = line.GetPoint(start);
                creature.Rotation = Quaternion.LookRotation(line.GetForward(start));
                creature.MoveAlongPath(path, forceToStartPoint: false);
                // From the end of a path it swims back to its beginning.
                creature.OnFinishedSpline += static c => c.RestartCurrentPath();
            }
        }
    }
}
