using QuillfenVR.SceneManagement;

/// <summary>Lets all that is seen inside stand on the ground of its scene, however that slopes.</summary>
public class StandsOnIsland : Component
{
    /// <summary>Metres around the middle of each thing that have to be in the ground, too.</summary>
    [Authored] private float radius;

    protected override void OnCreated()
    {
        var ground = this.GetSceneController().GetBelow<Island>();
        foreach (var renderer in AllBelow<MeshRenderer>(includeInactive: true))
        {
            var thing = renderer.Transform;
            if (IsCarried(thing)) continue;

            var at = ground.Transform.ToLocalPoint(thing.Position);
            thing.Position = ground.Transform.ToWorldPoint(new(at.x, ground.FootingAt(at.x, at.z, radius), at.z));
            if (thing.SceneObject.Get<LiesOnSlope>() is not null)
                thing.Rotation = Quaternion.FromTo(Vector3.Up, ground.Transform.ToWorldDirection(ground.FacingAt(at.x, at.z))) * thing.Rotation;
        }
    }

    /// <summary>Whether it belongs to something that is seen, as a flame to its lantern: it comes along.</summary>
    private bool IsCarried(Transform thing)
    {
        for (var on = thing.Parent; on != null && on != Transform; on = on.Parent)
            if (on.SceneObject.Get<MeshRenderer>() is not null) return true;
        return false;
    }
}
