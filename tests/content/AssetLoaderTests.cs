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
        Assert.True(AddressableAsyncOperationHandleManager.LoadInProgress);
        world.Step(2);
        Assert.False(AddressableAsyncOperationHandleManager.LoadInProgress);
        Assert.Equal("GrabHighlight", renderer.SharedMaterial.Name);

        var home = world.Scenes.Active;
        world.Scenes.Active = world.Scenes.Create("Elsewhere");
        Assert.Null(renderer.SharedMaterial);
        world.Scenes.Active = home;
        loader.Unload(); // before it is there
        world.Step(3);
        Assert.False(AddressableAsyncOperationHandleManager.LoadInProgress);
        Assert.Equal((null, 1), (renderer.SharedMaterial, times));
    }
}
