/*
 * Follows materials through the addressable loader: loading over several steps, assignment to
 * renderers, and release on unloading or a change of scene.
 */
using AddressableHandler;

namespace Tidewick.Tests.Content;

public sealed class AssetLoaderTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AMaterialComesWithItsSceneAndGoesWithIt()
    {
        var renderer = world.Make<MeshRenderer>("Lamp");
        var loader = renderer.Add<AddressableLoader_Material>();
        int times = 0;
        loader.AssetLoaded += _ => times++;
        loader.Init(new AssetReferenceMaterial("Core/GrabHighlight"));
        world.Step();
        // One step is not enough to finish the load; two more are, and then the material is in
        // place.
        Assert.True(AddressableAsyncOperationHandleManager.LoadInProgress);
        world.Step(2);
        Assert.False(AddressableAsyncOperationHandleManager.LoadInProgress);
        Assert.Equal("GrabHighlight", renderer.SharedMaterial.Name);

        var home = world.Scenes.Active;
        world.Scenes.Active = world.Scenes.Create("Elsewhere");
        // The material goes as soon as another scene becomes active, without a step in between.
        Assert.Null(renderer.SharedMaterial);
        world.Scenes.Active = home;
        // Returning home asks for the material again, and unloading at once must stop that load.
        // The event count therefore stays at 1.
        loader.Unload(); // before it is there
        world.Step(3);
        Assert.False(AddressableAsyncOperationHandleManager.LoadInProgress);
        Assert.Equal((null, 1), (renderer.SharedMaterial, times));
    }

    [Fact]
    public void SeveralRenderersShareOneMaterial()
    {
        Renderer[] twins = [world.Make<MeshRenderer>("A"), world.Make<MeshRenderer>("B")];
        foreach (var twin in twins) twin.SharedMaterials = [Material.Plain, Material.Plain];
        world.WriteContent("Worn.asset", "Material: { shader: Unlit }");
        world.WriteContent("Loader.template", "AddressableLoader_Material: { materialReference: { key: Worn } materialIndex: 1 }");
        var loader = Assets.Load<AddressableLoader_Material>("Loader").Copy();
        loader.Init(loader.MaterialReference, twins);
        // This load is requested outright, whereas the loader in the test above gets going after
        // Init alone.
        loader.StartLoad();
        world.Step(3);
        Assert.All(twins, t => Assert.Equal("Worn", t.SharedMaterial.Name)); // whatever the index
        loader.Unload();
        // This slot held the plain material at first, so null shows that the loader had reached
        // the second slot as well.
        Assert.Null(twins[0].SharedMaterials[1]);
    }
}
