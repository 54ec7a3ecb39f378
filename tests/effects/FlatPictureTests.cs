/*
 * Checks the geometry behind flat pictures: the corners of stretched sprites, the shared texture
 * of sprites drawn together, and the ribbon of a trail. Meshes and bounds are inspected directly,
 * so nothing has to be rendered. The tests with moving parts advance the shared TestWorld by hand.
 */
namespace Tidewick.Tests.Effects;

public sealed class FlatPictureTests : IDisposable
{
    private readonly TestWorld world = new();

    public void Dispose() => world.Dispose();

    [Theory] // size in pixels of a picture of 30 with a border of 10: where its columns of corners lie
    [InlineData(SpriteFill.Simple, 90, "0 30")]
    [InlineData(SpriteFill.Sliced, 90, "0 10 80 90")]
    [InlineData(SpriteFill.Sliced, 10, "0 5 10")] // too narrow for both borders
    [InlineData(SpriteFill.Tiled, 45, "0 10 20 30 35 45")]
    public void StretchesBetweenItsBorders(SpriteFill fill, float width, string columns)
    {
        var picture = world.Make<SpriteRenderer>();
        picture.Sprite = new Sprite(new Texture(30, 30), new Rect(0, 0, 30, 30), Vector2.Zero, 1, Vector4.One * 10);
        (picture.Fill, picture.Size) = (fill, new(width, 30));

        var flat = new FlatMesh();
        // At one pixel a metre, positions read as pixels. Tiled at 45, the borders leave 25 for
        // the middle: tiles end at 20 and 30, and the last is cut at 35. Sliced at 10, each border
        // shrinks to 5.
        flat.Sprite(picture.Sprite, new Rect(0, 0, picture.LocalBounds.Size.x, 30), Color.White, fill, 1);
        Assert.Equal(columns, string.Join(' ', flat.Positions.ToArray().Select(p => MathF.Round(p.x)).Distinct().Order()));
    }

    [Fact]
    public void WhatIsDrawnAsOneMeshLiesOnOneTexture()
    {
        var newest = new Texture(4, 4);
        Sprite Paint() => new(new Vector2(4, 4), () => (newest, new Rect(0, 0, 4, 4)), null, 100f, default);
        Sprite[] signs = [Paint(), Paint()];
        // This paints the first sign on the old texture, so Gather has to paint it anew to bring
        // both onto one.
        signs[0].Ready();
        newest = new Texture(4, 4); // the first one is full
        Assert.All(Sprite.Gather(signs), sign => Assert.Same(newest, sign.Texture));
        Assert.NotSame(newest, signs[0].Texture); // whoever shows it still does

        var sparks = world.Make<ParticleSystem>().Add<ParticleRenderer>();
        sparks.Looks = signs;
        world.Run(seconds: 1);
        Assert.NotEqual(default, sparks.Bounds);
        Assert.All(sparks.Looks, look => Assert.Same(newest, look.Texture));
    }

    [Fact]
    public void TrailFollowsAndRunsOut()
    {
        var trail = world.Make<Trail>();
        trail.Seconds = 0.5f;
        for (int i = 0; i < 90; i++)
        {
            trail.Transform.Position += Vector3.Right * 0.02f;
            world.Step();
        }
        // At 0.02 m a step this is the way of the last 45 of the 90 steps.
        Assert.Equal(0.9f, trail.Bounds.Size.x, 1); // half a second's way

        world.Run(0.6f);
        Assert.True(trail.Bounds.Size.x < 0.1f);

        trail.Transform.Position += Vector3.Up * 50;
        trail.Clear();
        world.Step(2);
        Assert.True(trail.Bounds.Size.y < 0.1f); // no streak from where it was
    }
}
