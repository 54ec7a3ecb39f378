/*
 * Passes one flavour's material and cereal prefab to the box's Setup, in that order.
 */
using QuillfenVR;

/// <summary>Makes a box of one flavour.</summary>
public class MiniCerealPrefabIniter : ComponentTemplateIniter<MiniCerealController>
{
    [Authored] private Material material;
    [Authored] private SceneObject cerealPrefab;

    protected override void Init(MiniCerealController box) => box.Setup(material, cerealPrefab);
}
