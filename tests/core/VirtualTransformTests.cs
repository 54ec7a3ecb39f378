/*
 * Checks a VirtualTransform's world and local values against numbers worked out by hand, first
 * hung on its own object's transform and then on another VirtualTransform.
 */
using QuillfenVR;

namespace Tidewick.Tests.Core;

public sealed class VirtualTransformTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Fact]
    public void ChainsEndAtTheObject()
    {
        var outer = world.Make<VirtualTransform>("Outer", new Vector3(1, 0, 0));
        outer.Transform.LocalScale = Vector3.One * 2f;
        outer.localPosition = new Vector3(1, 0, 0);
        // The object stands at x 1 with scale 2, so local 1 gives 1 + 2 * 1 = 3. The way back is
        // (5 - 1) / 2 = 2.
        Assert.Equal(new Vector3(3, 0, 0), outer.position);
        outer.position = new Vector3(5, 0, 0);
        Assert.Equal(new Vector3(2, 0, 0), outer.localPosition);

        var inner = world.Make<VirtualTransform>("Inner", new Vector3(0, 9, 0));
        inner.TRS(outer, new Vector3(0, 0, 1), Quaternion.Euler(0, 90, 0), Vector3.One * 3f);
        outer.localRotation = Quaternion.Euler(0, 90, 0);
        // The outer turn takes forward to +x at scale 2: 5 + 2 * 1 = 7. The inner object's own
        // height of 9 no longer counts.
        Assert.True((inner.position - new Vector3(7, 0, 0)).Length < 1e-4f);
        // Two quarter turns take forward to -z, and the scales multiply: 2 * 3 = 6.
        Assert.True((inner.TransformDirection(Vector3.Forward) - new Vector3(0, 0, -6)).Length < 1e-4f);
        Assert.True((inner.InverseTransformPoint(inner.TransformPoint(Vector3.One)) - Vector3.One).Length < 1e-4f);
        Assert.True(Quaternion.Angle(inner.rotation, Quaternion.Euler(0, 180, 0)) < 0.01f);
    }
}
