using QuillfenVR;

/// <summary>Takes another pose each time it is switched on: something that moves only while nobody looks.</summary>
public class PosesUnseen : Component
{
    /// <summary>One of them shows.</summary>
    [Authored] private SceneObject[] poses = [];

    /// <summary>How often each comes; all alike without.</summary>
    [Authored] private float[] weights = [];

    private readonly WeightedSelector<SceneObject> others = new();
    private SceneObject shown;

    protected override void OnEnabled()
    {
        others.ClearChoices();
        for (int i = 0; i < poses.Length; i++)
            if (poses[i] != shown) others.AddChoice(poses[i], i < weights.Length ? weights[i] : 1f);
        shown = others.Select();
        foreach (var pose in poses) pose.SetActive(pose == shown);
    }
}
