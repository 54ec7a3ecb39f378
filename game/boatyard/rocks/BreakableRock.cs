using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Loses one part with each blow. What sticks in it comes free with the last.</summary>
public class BreakableRock : HammeredRock
{
    [Authored] private SceneObject itemInsidePrefab;
    [Authored] private List<Collider> rockParts = [];
    [Authored] private OneShotEffect particleEffect;

    private WorldItem objectInside;
    private FixedJoint objectInsideJoint;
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

    protected override void OnStarted()
    {
        objectInside = SpawnUtils.SpawnFromTemplate<WorldItem>(itemInsidePrefab, Transform.Position, Transform.Rotation, this.GetTransientSceneRoot());
        objectInside.GrabbableItem.Enabled = false;
        objectInsideJoint = objectInside.Add<FixedJoint>();
        objectInsideJoint.ConnectedBody = Get<Body>();
        comesWithRock = objectInside.Add<LaidOutAnew>();
    }

    /// <summary>Whoever takes the rock away takes all of it.</summary>
    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        if (objectInsideJoint != null) Destroy(objectInside.SceneObject);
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
        if (rockParts.Count > 0 || objectInsideJoint == null) return;

        Destroy(objectInsideJoint);
        Destroy(comesWithRock);
        objectInsideJoint = null;
        objectInside.PutIntoWorld();
        Escape.Replace(WorldItem, objectInside);
    }

    private void Lose(Collider part)
    {
        rockParts.Remove(part);
        part.SceneObject.SetActive(false);
    }
}
