using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Loses one part with each blow. What sticks in it comes free with the last.</summary>
public class BreakableRock : HammeredRock
{
    [Authored] private SceneObject itemInsidePrefab;
    [Authored] private List<Collider> rockParts = [];
    [Authored] private OneShotEffect particleEffect;

    private WorldItem objectInside;
    private LaidOutAnew comesWithRock;

    /// <summary>The names of those that it has yet to lose.</summary>
    [SaveAndLoad]
    public string[] PartsLeft
    {
        get => [.. rockParts.Select(static p => p.Name)];
        set
        {
            foreach (var lost in rockParts.FindAll(p => !value.Contains(p.Name))) Lose(lost);
        }
    }

    /// <summary>Without a body of its own it goes wherever the rock does, also into a backpack.</summary>
    protected override void OnStarted()
    {
        objectInside = SpawnUtils.SpawnFromTemplate<WorldItem>(itemInsidePrefab, Transform.Position, Transform.Rotation, Transform);
        objectInside.Transform.LocalScale = Vector3.One; // the rock may already lie in a backpack, and be small there
        objectInside.GrabbableItem.Enabled = false;
        objectInside.GetPropertyItem<PhysicsItem>().RemoveRigidbody();
        comesWithRock = objectInside.Add<LaidOutAnew>();
    }

    protected override void Hit(Collider struck, Vector3 point, Vector3 normal)
    {
        if (rockParts.Contains(struck))
        {
            Lose(struck);
            StateChanged();
            if (particleEffect != null)
                OneShotEffectManager.Instance.PlayEffect(particleEffect, struck.Transform.Position, Quaternion.LookRotation(normal, Vector3.Up));
        }
        if (rockParts.Count > 0 || comesWithRock == null) return;

        Destroy(comesWithRock);
        comesWithRock = null;
        objectInside.PutIntoWorld();
        Escape.Replace(WorldItem, objectInside);
    }

    private void Lose(Collider part)
    {
        rockParts.Remove(part);
        part.SceneObject.SetActive(false);
    }
}
