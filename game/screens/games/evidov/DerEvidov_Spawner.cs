using QuillfenVR;

/// <summary>Puts a copy of a template in its own place.</summary>
public class DerEvidov_Spawner : Component
{
    [Authored] private SceneObject prefab;

    private bool spawned;

    protected override void OnCreated() => Spawn();

    /// <summary>Once. Its level calls it before it looks for what it holds.</summary>
    public void Spawn()
    {
        if (spawned) return;

        spawned = true;
        SpawnUtils.SpawnFromTemplate(prefab, Transform.Position, Transform.Rotation, Transform.Parent);
        Destroy(SceneObject);
    }
}
