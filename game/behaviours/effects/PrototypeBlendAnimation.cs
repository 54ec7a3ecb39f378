using System.Collections;

/// <summary>Turns models into their other shapes, in steps that may overlap.</summary>
public class PrototypeBlendAnimation : Component
{
    [Authored] private BlendAnimation[] blendAnimations = [];

    /// <summary>The one before stops where it is.</summary>
    public void PlayBlendAnimationByIndex(int index)
    {
        StopRoutines();
        foreach (var step in blendAnimations[index].steps) Start(Blend(blendAnimations[index].mesh, step));
    }

    private IEnumerator Blend(SkinnedMeshRenderer mesh, BlendAnimationStep step)
    {
        float from = mesh.BlendShapeWeight(step.blendShapeIndex);
        bool isDone = false;
        try
        {
            yield return Wait.Seconds(step.timeDelay);

            yield return Wait.Over(step.timeToBlendTarget, way =>
            {
                float share = Maths.Clamp01(step.blendCurve.Evaluate(way));
                mesh.SetBlendShapeWeight(step.blendShapeIndex, Maths.Lerp(from, step.blendTargetWeight, share));
            });
            isDone = true;
        }
        finally
        {
            if (mesh && (isDone || !SceneObject.ActiveInHierarchy)) mesh.SetBlendShapeWeight(step.blendShapeIndex, step.blendTargetWeight);
        }
    }
}

public class BlendAnimation
{
    /// <summary>For whoever reads the template.</summary>
    [Authored] public string name = "";
    [Authored] public SkinnedMeshRenderer mesh;
    [Authored] public BlendAnimationStep[] steps = [];
}

public class BlendAnimationStep
{
    // Seconds.
    [Authored] public float timeDelay, timeToBlendTarget;

    /// <summary>The weight to reach, from 0 to 100.</summary>
    [Authored] public float blendTargetWeight;
    [Authored] public int blendShapeIndex;

    /// <summary>How far it has come, over its time; both from 0 to 1.</summary>
    [Authored] public Curve blendCurve = Curve.Line(0f, 0f, 1f, 1f);
}
