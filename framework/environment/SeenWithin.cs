namespace QuillfenVR;

/// <summary>What slides across a board is seen only between its sides. It wears materials of the shader <c>SeenWithin</c>.</summary>
public class SeenWithin : Component
{
    private static readonly PropertyName AcrossId = "_Across";

    // Set in the template.
    [Authored] private Material[] materials = [];
    [Authored] private float width = 1f;

    protected override void OnLateFrame()
    {
        var across = Transform.Right / (width * 0.5f);
        foreach (var material in materials) material.SetVector(AcrossId, new Vector4(across.x, across.y, across.z, Vector3.Dot(Transform.Position, across)));
    }
}
