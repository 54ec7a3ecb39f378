using QuillfenVR;

namespace Tidewick.Tests.Items;

public sealed class FlyingDiskTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    /// <summary>Thrown flat from the hand, it flies much farther than a stone would; on edge, it doesn't.</summary>
    [Fact]
    public void GlidesWhenItIsThrownFlat()
    {
        Resort.Open("Beach");
        var disk = Find<FlyingDiskController>();
        float flat = Throw(disk, 0f), onEdge = Throw(disk, 80f);
        Assert.InRange(flat, 12f, 30f);
        Assert.InRange(onEdge, 3f, flat * 0.75f);
    }

    /// <summary>Metres until it has fallen from the height of a hand, high above everything that could stop it.</summary>
    private float Throw(FlyingDiskController disk, float tilt)
    {
        var body = disk.Get<Body>();
        body.SetPose(new Vector3(0f, 51.3f, 0f), Quaternion.Euler(-6f, 0f, tilt));
        (body.Velocity, body.AngularVelocity, disk.Enabled) = (new Vector3(0f, 1.2f, 10f), Vector3.Zero, true);
        for (int i = 0; i < 700 && body.Position.y > 50f; i++) world.Step();
        return body.Position.z;
    }
}
