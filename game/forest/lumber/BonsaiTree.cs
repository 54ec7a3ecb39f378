using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Remembers how the tree in the pot grew, and lets it grow again when a saved game brings the pot back.</summary>
public class BonsaiTree : PropertyItem
{
    [Authored] private Replica replica;

    /// <summary>Off until then.</summary>
    [Authored] private TreeGenerator generator;

    [SaveAndLoad] private bool hasTree;
    [SaveAndLoad] private int iterations, seed;
    [SaveAndLoad] private float ratio, ratio2, angle, angle2, jitter;

    internal void Remember(TreeGenerator grown)
    {
        hasTree = true;
        (iterations, ratio, ratio2, angle, angle2, jitter, seed) = grown.Growth;
        StateChanged();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        if (!hasTree) return;

        generator.SceneObject.SetActive(true);
        generator.GrowAgain((iterations, ratio, ratio2, angle, angle2, jitter, seed));
        replica.CopyFrom(generator.Transform, generator.Trunk.Transform);
        DestroyNow(generator.Trunk.SceneObject);
        generator.SceneObject.SetActive(false);
    }
}
