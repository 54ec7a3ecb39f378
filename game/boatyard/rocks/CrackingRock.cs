using QuillfenVR;
using QuillfenVR.Saving;
using QuillfenVR.SceneManagement;

/// <summary>Cracks under a hammer, a little more with each blow, and falls apart under the last.</summary>
public abstract class CrackingRock : HammeredRock
{
    [Authored] private int numberOfHits = 3;

    /// <summary>The cracks: a material that shows less and less of itself.</summary>
    [Authored] private MeshRenderer breakingMesh;
    [Authored] private int breakingMeshMatIndex;

    /// <summary>How much of that there is after the last blow but one, and before the first.</summary>
    [Authored] private float breakingMeshMinAlpha, breakingMeshMaxAlpha = 1f;
    [Authored] private SceneObject[] parts = [];
    [Authored] private OneShotEffect breakEffect;

    private static readonly PropertyName Cutoff = "_Cutoff";

    [SaveAndLoad] public int Health { get; set; }

    protected override void FlexibleAwake()
    {
        base.FlexibleAwake();
        Health = numberOfHits;
        ShowCracks();
    }

    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ShowCracks();
    }

    protected override void Hit(Collider struck, Vector3 point, Vector3 normal)
    {
        if (Health < 2)
        {
            Break();
            return;
        }
        Health--;
        ShowCracks();
        StateChanged();
    }

    private void ShowCracks()
    {
        if (breakingMesh != null)
            breakingMesh.Materials[breakingMeshMatIndex].SetFloat(Cutoff, Maths.Lerp(breakingMeshMinAlpha, breakingMeshMaxAlpha, (float)Health / numberOfHits));
    }

    private void Break()
    {
        foreach (var part in parts)
        {
            part.Transform.SetParent(this.GetTransientSceneRoot());
            part.SetActive(true);
        }
        if (breakEffect != null) OneShotEffectManager.Instance.PlayEffect(breakEffect, Transform.Position);
        Free();
    }

    /// <summary>What was inside comes out, and the rock is gone.</summary>
    protected abstract void Free();
}
