using QuillfenVR;

namespace Tidewick.Tests.Interaction;

public sealed class HighlightTests
{
    [Fact]
    public void CopiesOfASkinnedModelFollowItAndGoBackToThePool()
    {
        using var world = new TestWorld();
        Resort.Open();
        var source = World.Current.Scenes.FindAll<SkinnedMeshRenderer>().First(r => r.BlendShapeCount > 0);
        var model = source.Add<HighlightModel>();
        model.SetSkinnedMeshRenderers([source]);
        var material = new Material("Ghost");

        var shown = HighlightManager.Instance.ShowBoundHighlight(model, material);
        var copy = source.SceneObject.Children.Select(c => c.Get<SkinnedMeshRenderer>()).Single(c => c != null);
        Assert.Same(source.Bones, copy.Bones);
        Assert.Same(material, copy.SharedMaterials[0]);
        source.SetBlendShapeWeight(0, 40f);
        world.Step();
        Assert.Equal(source.BlendShapeWeight(0), copy.BlendShapeWeight(0));

        HighlightManager.Instance.HideHighlight(shown);
        Assert.NotSame(source.Transform, copy.Transform.Parent);
    }
}
