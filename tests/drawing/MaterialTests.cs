/*
 * Tests how renderers share or own materials, how a material's queue follows its shader, and that
 * all shaders compile.
 */
namespace Tidewick.Tests;

public class MaterialTests
{
    [Fact]
    public void ReadingTheOwnMaterialCopiesItOnce()
    {
        using var world = new TestWorld();
        var shared = new Material { Color = Color.White };
        var (one, other) = (world.Make<MeshRenderer>(), world.Make<MeshRenderer>());
        one.SharedMaterials = [shared, null];
        other.SharedMaterial = shared;

        // The first reading puts a copy in the slot of the shared material; from then on both
        // properties return that copy, and the other renderer keeps its white.
        var own = one.Material;
        own.Color = Color.Black;
        Assert.Same(own, one.Material);
        Assert.Same(own, one.SharedMaterial);
        Assert.Equal(Color.White, other.SharedMaterial.Color);
        Assert.Null(one.Materials[1]);

        one.SharedMaterial = shared;
        // Assigning a shared material ends the ownership, so the next reading has to copy again.
        Assert.NotSame(shared, one.Material);
    }

    [Fact]
    public void NewShaderBringsItsOwnQueue()
    {
        var material = new Material(Shader.Lit) { RenderQueue = 2450 };
        material.Shader = Shader.Sprite;
        Assert.Equal(Shader.Sprite.RenderQueue, material.RenderQueue);
    }

    [DrawingFact]
    public void EveryShaderCompiles() // a fault is logged, and fails the test
    {
        using var picture = new Picture();
        foreach (var shader in Assets.LoadAll<Shader>())
        {
            picture.Drawing.Prepare(shader, []);
            // Shaders that cover the whole view are not prepared in the variant for shadows.
            if (!shader.CoversView) picture.Drawing.Prepare(shader, ["SHADOW"]);
        }
    }
}
