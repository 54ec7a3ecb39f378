using QuillfenVR;

namespace Tidewick.Tests.Forest;

/// <summary>The camp fire, with the mouse.</summary>
public sealed class CampTests : IDisposable
{
    private readonly TestWorld world = new();

    public CampTests()
    {
        Resort.Open("Forest");
        world.Run(seconds: 1);
    }

    public void Dispose() => world.Dispose();

    [Fact]
    public void X()
    {
        _ = new InputScript(File.ReadAllText("/tmp/camp/f1.input"), World.Current);
        var sb = new System.Text.StringBuilder();
        for (float z = -2f; z < 3f; z += 0.21f) { for (float x = -3f; x < 3f; x += 0.13f) sb.Append(World.Current.Physics.Raycast(new Vector3(x, 2, z), Vector3.Down, out var h, 5f) ? h.Collider.Name[0] : (char)46); sb.AppendLine(); }
        Assert.Fail(sb.ToString());
    }
}
