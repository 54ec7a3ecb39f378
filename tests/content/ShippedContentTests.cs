using System.Reflection;
using QuillfenVR;
using QuillfenVR.Saving;

namespace Tidewick.Tests.Content;

public sealed class ShippedContentTests
{
    /// <summary>A wrong name somewhere in <c>content/</c> is found here, and not by the guest who first goes there.</summary>
    [Fact]
    public void EverythingLoadsWithoutAFault()
    {
        using var world = new TestWorld(); // which fails on any error that is logged
        Assert.True(Assets.CheckAll() > 1000);
    }

    /// <summary>Later ones would never be seen.</summary>
    [Fact]
    public void HostsPullTheirFacesWhileTheySpeak()
    {
        using var world = new TestWorld();
        Assert.Empty(Assets.LoadAll<BotActionData>("")
            .Where(static l => l.EmoteKeyframes.Concat<BotAnimationSpecialKeyframe>(l.LookAtKeyframes).Any(k => k.Time >= l.GetTotalLength()))
            .Select(static l => l.AssetPath));
    }

    /// <summary>A save knows a thing's kind by its name alone: of two, the next day could bring the wrong one.</summary>
    [Fact]
    public void WhatSavesNameHasANameOfItsOwn()
    {
        using var world = new TestWorld();
        Assert.Empty(Assets.PathsOf("asset")
            .Where(static p => Assets.ClassOf(p)?.IsDefined(typeof(CreateAssetPathDataLookupAttribute), inherit: false) == true)
            .GroupBy(static p => (Assets.ClassOf(p), p[(p.LastIndexOf('/') + 1)..]))
            .Where(static g => g.Count() > 1)
            .Select(static g => string.Join(" and ", g)));
    }

    /// <summary>A mesh isn't counted: what has nothing else, as a ball in it, is put down as if it were a point, and held so low that it presses what is below.</summary>
    [Fact]
    public void WhatHandsTakeHasASize()
    {
        using var world = new TestWorld();
        Assert.DoesNotContain(Assets.PathsOf("template"), static p =>
            Assets.Load<SceneObject>(p) is { } thing
            && thing.TryGet(out PickupableItem _)
            && thing.TryGet(out MeshCollider _)
            && thing.AllBelow<Collider>(includeInactive: true).All(static c => c is MeshCollider || c.IsTrigger || c.SceneObject.Layer == Layers.ATTACH_POINT_INT));
    }

    /// <summary>Else it is written down, and missing the next day.</summary>
    [Fact]
    public void WhatSavesNameIsFoundAgain() =>
        Assert.Empty(new[] { typeof(PropertyItem), typeof(PuzzleCube) }.SelectMany(static t => t.Assembly.GetTypes())
            .SelectMany(static t => t.GetFields(Members).Where(IsSaved).Select(static f => f.FieldType)
                .Concat(t.GetProperties(Members).Where(IsSaved).Select(static p => p.PropertyType)))
            .Select(static t => t.GetElementType() ?? t)
            .Where(static t => typeof(Asset).IsAssignableFrom(t) && !t.IsDefined(typeof(CreateAssetPathDataLookupAttribute), inherit: false))
            .Distinct());

    private const BindingFlags Members = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic;

    private static bool IsSaved(MemberInfo member) => member.IsDefined(typeof(SaveAndLoadAttribute));

    /// <summary>Things lie on the level ground itself: what is drawn higher than they are hides them.</summary>
    [Fact]
    public void WhatLiesOnTheWayThroughThePlaygroundIsSeen()
    {
        using var world = new TestWorld();
        Vector3[] lawn = [.. Assets.Load<Mesh>("Playground/playlawn").Positions];
        Assert.InRange(lawn.Where(static p => MathF.Abs(p.x) < 3f && MathF.Abs(p.z) < 3f).Max(static p => p.y), 0f, 0.01f); // poppies grow farther out
    }
}
