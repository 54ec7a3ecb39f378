/*
 * Checks render targets, their read-back and command lists, and how commands and the fade land in
 * the window. Commands are recorded into a CommandList and take effect when it is run, either
 * directly or by a camera at a given moment. Tests marked as drawing ones compare real pixels; the
 * plain one covers a read-back that has to fail.
 */
namespace Tidewick.Tests;

public class TargetTests
{
    [DrawingFact]
    public void ReadBackBringsTheLowestRowFirst()
    {
        using var picture = new Picture();
        var target = new RenderTarget(4, 2);
        var commands = new CommandList();
        commands.SetTarget(target);
        commands.ClearTarget(depth: true, color: true, Picture.Blue);
        commands.SetView(Matrix4x4.Identity, Projections.Orthographic(-1, 1, -1, 1, 0, 10));
        // Fills the upper half.
        var square = picture.Square(Picture.Red);
        commands.Draw(square.Mesh, Matrix4x4.PositionRotationScale(new Vector3(0, 0.5f, 1), Quaternion.Identity, new Vector3(2, 1, 1)), square.SharedMaterial);
        commands.Run();

        byte[] arrived = null;
        // The answer comes through the callback during a later step, so the request isn't done yet
        // here. The bytes are copied within the callback.
        var request = ReadBack.Request(target, r => arrived = r.Bytes.ToArray());
        Assert.False(request.IsDone);

        // The wait ends after 100 steps, so an answer that never comes fails the test instead of
        // hanging it.
        for (int i = 0; i < 100 && arrived is null; i++) picture.World.Step();
        // Four pixels of four bytes make a row of 16 bytes: index 0 starts the lower row, still
        // blue from the clear, and index 16 the upper one, which the square covers.
        Assert.Equal([0, 0, 255, 255], arrived[..4]);
        Assert.Equal([255, 0, 0, 255], arrived[16..20]);

        target.Read();
        Assert.Equal(arrived, target.Bytes.ToArray());
        Assert.Equal(arrived, Texture.FromPng(target.ToPng()).Bytes.ToArray());
    }

    [Fact]
    public void ReadBackFailsInTimeWhereNothingDraws()
    {
        using var world = new TestWorld();
        ReadBack answer = null;
        ReadBack.Request(new RenderTarget(4, 4), r => answer = r);
        world.Step();
        Assert.True(answer.HasFailed);
    }

    [DrawingFact]
    public void CommandsDrawHiddenThingsInTheirOwnOrder()
    {
        using var picture = new Picture();
        var target = new RenderTarget(64, 32);
        var (first, second) = (picture.Square(Picture.Red, z: 1), picture.Square(Picture.Green, z: 2));
        first.SceneObject.SetActive(false);
        // With this shader the later draw ends on top, although the second square lies at z 2 and
        // the first at z 1.
        foreach (var square in new[] { first, second }) square.SharedMaterial.Shader = Shader.Sprite;
        var values = new PropertyBlock();
        values.SetColor("_Color", Picture.Blue);
        first.SetPropertyBlock(values);

        var commands = new CommandList();
        commands.SetTarget(target);
        commands.ClearTarget(depth: true, color: true);
        commands.SetView(Matrix4x4.Identity, Projections.Orthographic(-2, 2, -1, 1, 0, 10));
        commands.Draw(first);
        commands.Run();
        Assert.Equal(Picture.Blue, Picture.In(target)); // the renderer's own value

        // Farther away, but drawn later.
        commands.Draw(second);
        commands.Run();
        Assert.Equal(Picture.Green, Picture.In(target));
    }

    /// <summary>A slow machine draws fewer pixels, and what has its place in the window keeps it.</summary>
    [DrawingTheory]
    [InlineData(1f)]
    [InlineData(0.5f)]
    public void APartOfTheWindowIsWhereItsPixelsAre(float scale)
    {
        using var picture = new Picture();
        var commands = new CommandList();
        // The rectangle is given in pixels of the full window, from its lower edge. At scale 0.5
        // it must still cover the lower right quarter, and no other.
        commands.SetViewport(new Rect(Picture.Width / 2f, 0f, Picture.Width / 2f, Picture.Height / 2f));
        commands.Cover(new Material(Shader.Find("Copy")) { Color = Picture.Red });
        picture.Camera().AddCommands(CameraMoment.AfterAll, commands);
        picture.Drawing.Device.Scale = scale;
        Assert.Equal(Picture.Red, picture.Draw(1f, -0.5f));
        Assert.Equal(Color.Black, picture.Seen(-1f, -0.5f));
        Assert.Equal(Color.Black, picture.Seen(1f, 0.5f));
    }

    [DrawingFact]
    public void AShaderIsMadeReadyUnseen()
    {
        using var picture = new Picture();
        picture.Camera();
        picture.Square(Picture.Red);
        picture.Draw();
        picture.Drawing.Prepare(Shader.Find("Copy"), []); // one that covers the view
        // Seen doesn't render again, so anything that Prepare had drawn into the picture would
        // show up here.
        Assert.Equal(Picture.Red, picture.Seen());
    }

    [DrawingFact]
    public void FadeCoversTheWindow()
    {
        using var picture = new Picture();
        picture.Camera();
        picture.Square(Picture.Red);
        picture.Drawing.Fade = new Color(0, 0, 1, 0.5f);
        var mixed = picture.Draw();
        // Half of the red stays and half of the blue is added: 0.5 each. The comparer adds up both
        // deviations and allows 0.02 in all.
        Assert.Equal((0.5f, 0.5f), (mixed.r, mixed.b), (a, b) => MathF.Abs(a.Item1 - b.Item1) + MathF.Abs(a.Item2 - b.Item2) < 0.02f);
    }
}
