/*
 * Shows a column through a frame, shifted by an offset from 0 at the top to Spare, the height that
 * doesn't fit. Wheel, drag and Position all change it through MoveTo, which keeps it in that
 * range. ArrangeParts measures the content and places the column by the offset, and Draw cuts it
 * to the frame.
 */
namespace Tidewick.Engine;

/// <summary>A column in a frame that is too low for it: turn the wheel, or drag it.</summary>
public sealed class ScrollBox : Layout
{
    private const float PointsPerNotch = 50f, BarWidth = 8f;

    private float offset, contentHeight, heldAt;

    /// <summary>How far down the view is: 0 to 1.</summary>
    public float Position
    {
        get => Spare > 0 ? offset / Spare : 0;
        set => MoveTo(Maths.Clamp01(value) * Spare);
    }

    private protected override bool TakesPointers => Spare > 0;
    private float Spare => MathF.Max(contentHeight - Inner.height, 0);

    // The content goes along with the pointer.
    internal override void Press(Vector2 at) => heldAt = at.y - offset;
    internal override void Drag(Vector2 at) => MoveTo(at.y - heldAt);

    internal override void ArrangeParts()
    {
        var frame = Inner;
        contentHeight = MeasureContent(Place.width).y - (2 * Padding);
        // The content may have shrunk, so the offset is cut to the new Spare before it is used.
        offset = Math.Clamp(offset, 0, Spare);
        // Y grows upwards: with 300 of content in a frame 100 high, offset 0 puts the column's
        // bottom 200 below the frame's, and offset 200 puts them level.
        ArrangeIn(new Rect(frame.x, frame.y + frame.height + offset - contentHeight, frame.width - (Spare > 0 ? BarWidth * 2 : 0), contentHeight), spreads: false);
    }

    internal override void Draw(PanelPainter painter)
    {
        DrawBack(painter);
        painter.EnterFrame(Inner);
        DrawParts(painter);
        painter.LeaveFrame();
        if (Spare <= 0) return;

        float height = MathF.Max(Inner.height * Inner.height / contentHeight, BarWidth * 3), top = Inner.y + Inner.height - ((Inner.height - height) * Position);
        painter.Box(new Rect(Inner.x + Inner.width - BarWidth, top - height, BarWidth, height), Look.well, Look.faint);
    }

    /// <summary>
    /// Parts scrolled out of view keep their places, but must not be hit there.
    /// </summary>
    internal override Pressable? Find(Vector2 at) => Place.Contains(at) ? base.Find(at) : null;

    internal override bool Scroll(Vector2 at, float notches)
    {
        if (base.Scroll(at, notches)) return true;
        if (!Place.Contains(at) || Spare <= 0) return false;

        MoveTo(offset - (notches * PointsPerNotch));
        return true;
    }

    private void MoveTo(float target)
    {
        offset = Math.Clamp(target, 0, Spare);
        Refresh();
    }
}
