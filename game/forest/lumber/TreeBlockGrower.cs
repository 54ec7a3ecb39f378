using System.Collections;
using QuillfenVR;

/// <summary>A block of a tree. Full grown, it lets the next blocks grow out of it, and things hang on it.</summary>
public class TreeBlockGrower : Component
{
    [Authored] private Component[] childGrowers = [];
    [Authored] private float growDuration = 0.25f;
    [Authored] private Vector3 startSize = new(1f, 0f, 1f);
    [Authored] private AttachPoint[] childAttachPoints = [];

    protected override void OnEnabled()
    {
        SetChildrenOn(false);
        Start(GrowAsync());
    }

    private IEnumerator GrowAsync()
    {
        yield return Wait.Over(growDuration, way => Transform.LocalScale = Vector3.Lerp(startSize, Vector3.One, way));
        Transform.LocalScale = Vector3.One;
        SetChildrenOn(true);
    }

    private void SetChildrenOn(bool areOn)
    {
        foreach (var next in childGrowers) next.SceneObject.SetActive(areOn);
        foreach (var point in childAttachPoints) point.Enabled = areOn;
    }
}
