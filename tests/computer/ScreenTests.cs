/*
 * Checks that a user interface panel works as an object in the world: the camera sees it, and the
 * real mouse position hovers and clicks its button. The panel is written as a template, copied in
 * front of the camera and given a plain white sprite, then driven by reported mouse input.
 */
using QuillfenVR.UI;

namespace Tidewick.Tests.Computer;

public class ScreenTests
{
    [DrawingFact]
    public void AScreenCanStandInTheWorldAndBePointedAt()
    {
        using var picture = new Picture();
        picture.Camera();
        picture.World.WriteContent("Panel.template", """
            { UIContext: { container: ./Root } UIStandardInput: { context: . useMouseInput: yes hideSystemCursorOnInteraction: yes }
              inside: { Root: { UIContainer: {} inside: { Button: { at: [1 .5 0] UIButton: { background: ./Back hitBounds: { extents: [.5 .5 .1] } }
                inside: { Back: { SpriteRenderer: {} UIGraphic: {} } } } } } } }
            """);
        // The button sits at (1, 0.5, 0) inside the panel, so this position puts it at (0, 0, 5),
        // straight ahead in the middle of the picture.
        var panel = Assets.Load<UIContext>("Panel").Copy(new Vector3(-1f, -0.5f, 5f), Quaternion.Identity);
        var button = panel.GetBelow<UIButton>();
        var white = new Texture(4, 4);
        white.Bytes.Fill(255);
        // Four pixels at four per metre make a sprite one metre wide, matching the hit bounds of
        // half a metre to each side.
        button.GetBelow<SpriteRenderer>().Sprite = new Sprite(white, pixelsPerMetre: 4f);
        int clicks = 0;
        button.OnClicked += _ => clicks++;

        Assert.Equal((Color.White, Color.Black), (picture.Draw(), picture.Seen(1.5f)));
        PointAt(Picture.Width / 2, Picture.Height / 2);
        Assert.True(Input.Mouse.IsHidden);
        foreach (bool isDown in new[] { true, false })
        {
            Input.Mouse.Report(MouseControl.Left, isDown);
            // Press and release are each given their own steps; together they must count as one
            // click.
            picture.World.Step(2);
        }
        Assert.Equal(1, clicks);
        PointAt(0, 0);
        Assert.False(Input.Mouse.IsHidden);

        void PointAt(int x, int y)
        {
            Input.Mouse.ReportMove(new Vector2(x, y), default);
            picture.World.Step(2);
        }
    }
}
