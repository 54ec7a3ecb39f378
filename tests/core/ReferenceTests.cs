/*
 * Checks the ways in which one thing finds another: unique objects by their data, resources by
 * handle, components named in a template, and classes by stored name. The tests on unique objects
 * and resources go through a whole life, from registering or loading to use and loss, so their
 * steps depend on their order. Register and Shop, at the end, supply the registered objects and
 * the component that holds handles.
 */
using System.Reflection;
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class ReferenceTests : IDisposable
{
    private readonly TestWorld world = new();
    /// <summary>
    /// The data objects serve as identities; their names turn up in the expected messages.
    /// </summary>
    private readonly UniqueObjectData beach = new() { Name = "Beach" }, hill = new() { Name = "Hill" };

    public void Dispose() => world.Dispose();

    [Fact]
    public void UniqueObjectsAreFoundByTheirIdentity()
    {
        var manager = world.Make<UniqueObjectManager>();
        var first = Register("First", beach);
        // This claims an identity that is taken. The claim is reported and First keeps its place,
        // even after the loser is destroyed.
        var second = Register("Second", beach);
        world.ExpectError("Duplicate UniqueObjectData: Tried to register Second which uses the Beach UOD, but that UOD was already registered by First");
        EngineObject.DestroyNow(second);

        var reference = new UniqueObjectRef<Transform>(beach);
        Assert.Same(first.Transform, reference.Object);
        // Asking for hill now leads to whatever beach stands for, but hill itself still does not
        // count as existing.
        manager.RegisterRedirector(hill, beach);
        Assert.Same(first, manager.GetObjectByUniqueObjectData(hill));
        Assert.False(manager.UniqueObjectExists(hill));

        EngineObject.DestroyNow(first.SceneObject);
        Assert.False(reference.IsValid);
        // The reference made before First was destroyed must find the newcomer, so it may not hold
        // on to a dead object.
        var third = Register("Third", beach);
        Assert.Same(third.Transform, reference.Object);
        // The single warning belongs to the IsValid check, the one query made while nobody was
        // registered for Beach.
        Assert.Equal("You requested a UniqueObject with a UniqueObjectData of Beach, but it is not registered.", Assert.Single(world.Warnings));
    }

    [Fact]
    public void AResourceIsLoadedOnDemand()
    {
        world.WriteContent("Cup.template", "");
        world.WriteContent("Shop.template", "Shop: { cup: Cup same: Cup other: Saucer }");
        var shop = Assets.Load<Shop>("Shop");
        // Nothing is loaded yet, so equality and hash codes have to rest on the handles alone.
        Assert.True(shop.Cup == shop.Same && shop.Cup != shop.Other);
        Assert.Equal(shop.Cup.GetHashCode(), shop.Same.GetHashCode());

        // Reading a resource before Load throws; it is not loaded silently.
        Assert.Throws<InvalidOperationException>(() => shop.Cup.Resource);
        shop.Cup.Load();
        Assert.Equal("Cup", shop.Cup.Resource.Name);
        // There is no Saucer template. Loading it reports an error instead of throwing and leaves
        // the reference unloaded.
        shop.Other.Load();
        world.ExpectError("Failed to determine resources path. Handle: Saucer");
        Assert.False(shop.Other.IsLoaded);
    }

    [Fact]
    public void AnyComponentIsOneThatDoesSomething()
    {
        world.WriteContent("Bush.template", "DisableBasedOnGPUPerformance: { behaviours: ./Crown } inside: { Crown: { RotateAtSpeed: 5 } }");
        var bush = Assets.Load<SceneObject>("Bush").Copy();
        // The field is private, so it is read by reflection; renaming it breaks this test when it
        // runs, not when it compiles. The template names just the object Crown, and the array must
        // hold its RotateAtSpeed and nothing else.
        var named = (Component[])typeof(DisableBasedOnGPUPerformance)
            .GetField("behaviours", BindingFlags.Instance | BindingFlags.NonPublic)!.GetValue(bush.Get<DisableBasedOnGPUPerformance>());
        Assert.IsType<RotateAtSpeed>(Assert.Single(named));
    }

    [Fact]
    public void ClassesAreFoundByStoredNames()
    {
        // The assembly named here does not hold the class, so the lookup must get by with the
        // class name.
        Assert.Equal(typeof(Shop), TypeRetrieval.GetType("Tidewick.Tests.Core.Shop, SomeOtherModule, Version=0.0.0.0"));
        Assert.Equal(typeof(int), TypeRetrieval.GetType("System.Int32"));
        // A generic name carries the assembly of its argument inside brackets, so cutting it at
        // the first comma would ruin it.
        Assert.Equal(typeof(List<int>), TypeRetrieval.GetType(typeof(List<int>).AssemblyQualifiedName));
        Assert.Null(TypeRetrieval.GetType("Nowhere"));
        Assert.Equal((true, true, false), (typeof(int[]).IsArrayOrList(), typeof(List<int>).IsArrayOrList(), typeof(List<>).IsArrayOrList()));
    }

    private static UniqueObject Register(string name, UniqueObjectData data)
    {
        // The component is added without data and takes its identity in the next call, so the
        // manager should be made before this runs.
        var thing = new SceneObject(name).Add<UniqueObject>();
        thing.ManualChangeUniqueObjectData(data);
        return thing;
    }
}

public class Shop : Component
{
    /// <summary>
    /// The template in AResourceIsLoadedOnDemand fills these by field name, so the names must match
    /// its keys.
    /// </summary>
    [Authored] private ResourcesReference<SceneObject> cup, same, other;

    public ResourcesReference<SceneObject> Cup => cup;
    public ResourcesReference<SceneObject> Same => same;
    public ResourcesReference<SceneObject> Other => other;
}
