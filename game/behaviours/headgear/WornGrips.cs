using QuillfenVR;

/// <summary>The grips of a thing that is worn on the head, moved to where a hand looks for them.</summary>
internal sealed class WornGrips
{
    private readonly List<(Transform Grip, Vector3 Position, Vector3 Scale)> grips = [];

    public void Take(PhysicsItem item)
    {
        GiveBack();
        foreach (var collider in item.AllColliders)
            if (collider.SceneObject.Layer == Layers.INTERACTABLE_INT && collider.Transform != item.Transform)
                grips.Add((collider.Transform, collider.Transform.LocalPosition, collider.Transform.LocalScale));
    }

    /// <summary>For a player of any size they are as near to the eyes.</summary>
    public void Move(Transform point, MasterHMDAndInputController rig, float nearer)
    {
        if (grips.Count == 0) return;

        float toEyes = point.ToLocalPoint(rig.CameraTransform.Position).z;
        float way = toEyes + (rig.UniformScale * ((-MathF.Abs(point.WorldScale.x) * toEyes) - nearer));
        for (int i = 0; i < grips.Count; i++)
        {
            var (grip, position, scale) = grips[i];
            if (grip == null)
            {
                Log.Error($"Interactable trigger #{i} was null on {point.Name}", point);
                continue;
            }
            grip.LocalPosition = position;
            grip.Position += point.Forward * way;
            grip.LocalScale = scale * rig.UniformScale;
        }
    }

    public void GiveBack()
    {
        foreach (var (grip, position, scale) in grips)
            if (grip != null) (grip.LocalPosition, grip.LocalScale) = (position, scale);
        grips.Clear();
    }
}
