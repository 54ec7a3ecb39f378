using QuillfenVR;
using QuillfenVR.Events;

namespace Tidewick.Tests.Core;

public sealed class LifetimeTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void AChildCanLeaveADyingParent()
    {
        var (first, second) = (new SceneObject("First"), new SceneObject("Second"));
        var child = new SceneObject("Child", first.Transform).Add<DispatchOnParentDestroyEvent>();
        var sibling = new SceneObject("Sibling", second.Transform);
        int heard = 0;
        child.OnParentDestroyed += c =>
        {
            heard++;
            c.Transform.SetParent(null);
        };
        child.Transform.SetParent(second.Transform);
        Assert.Null(first.Get<DispatchOnDestroyEvent>()); // nobody listens there any more

        EngineObject.Destroy(first);
        world.Step();
        Assert.Equal(0, heard);
        EngineObject.Destroy(second);
        world.Step();

        Assert.Equal(1, heard);
        Assert.True(child.IsActive);
        Assert.True(sibling == null);
    }
}
