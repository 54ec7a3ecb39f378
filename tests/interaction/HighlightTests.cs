/*
 * Shows a highlight on a skinned model from the resort, finds the copy that the manager hangs
 * below it, and checks that hiding takes the copy away again.
 */
using QuillfenVR;

namespace Tidewick.Tests.Interaction;

public sealed class HighlightTests
{
    [Fact]
    public void CopiesOfASkinnedModelFollowItAndGoBackToThePool()
    {
        using var world = new TestWorld();
        Resort.Open("Resort");
        var source = World.Current.Scenes.FindAll<SkinnedMeshRenderer>().First(r => r.Mesh != null && r.Mesh.SubMeshCount > 0);
        var model = source.Add<HighlightModel>();
        model.SetSkinnedMeshRenderers([source]);
        var material = QuillfenVRSettings.Instance.GrabHighlightMaterial;

        var shown = HighlightManager.Instance.ShowBoundHighlight(model, material);
        // Single also fails if more than one copy was made.
        var copy = World.Current.Scenes.FindAll<SkinnedMeshRenderer>().Single(r => r != source && r.Transform.Parent == source.Transform && r.Name == "Highlight");
        // Sharing the very same bones is what makes the copy follow each pose.
        Assert.Same(source.Bones, copy.Bones);
        Assert.Same(material, copy.SharedMaterials[0]);

        HighlightManager.Instance.HideHighlight(shown);
        Assert.NotSame(source.Transform, copy.Transform.Parent);
    }
}
