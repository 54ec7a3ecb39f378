using static QuillfenVR.Desktop.Measures;

namespace QuillfenVR.Desktop;

/// <summary>What the last click was for: whoever clicks is faster than the hand.</summary>
internal sealed class Clicks(DesktopPlayer player)
{
    private const float SamePlace = 3f; // degrees

    private float last = float.NegativeInfinity;
    private Vector3 way; // where the pointer was
    private Vector2 moved; // how far the mouse was pushed since
    private bool hasJustClicked;

    /// <summary>When somebody last took the thing before the click.</summary>
    private float takenBefore;

    public GrabbableItem Item { get; private set; }

    /// <summary>The hand may still be on its way.</summary>
    public bool IsRecent => Time.RealNow < last + MostSecondsOnTheWay;

    /// <summary>The mouse was left alone since the last click, also for who clicks just now.</summary>
    public bool IsStill => moved.Length < Taken.LeastMove;

    /// <summary>The button is still down for something that is over.</summary>
    public bool IsRelieved { get; set; }

    /// <summary>The button is still down for what the other hand holds.</summary>
    public bool IsForOtherHand { get; set; }

    public bool IsPressing => player.Controls.grab.IsDown && !IsRelieved;

    /// <summary>The hand closes when it is there, and again if it closed a moment too soon.</summary>
    /// <remarks>A button that was grabbed has let go of the hand already.</remarks>
    public bool IsOnItsWay => player.Hand.Held == null
        && IsRecent
        && player.Hand.Guide.Wanted.Alive is { } item && item == Item
        && item.TimeOfLastGrab == takenBefore
        && (player.Hand.IsClosed || player.Hand.Interaction.CurrClosestGrabbableItem != item);

    /// <summary>The hand has closed around what was clicked.</summary>
    public bool HasTaken => Item is not null && Item.TimeOfLastGrab != takenBefore;

    /// <summary>It was clicked itself, or came out of what was, as a snowball out of its heap.</summary>
    public bool HasBrought(GrabbableItem held) => HasTaken && Item.TimeOfLastGrab == held.TimeOfLastGrab;

    public void NoteMove(Vector2 push) => (moved, hasJustClicked) = (hasJustClicked ? push : moved + push, player.Controls.grab.WentDown);

    public void Note()
    {
        var grab = player.Controls.grab;
        if (grab.WentDown)
        {
            var item = player.GoingOn.Next != null ? player.GoingOn.Next as GrabbableItem : player.Levers.IsMeantAgain ? player.Hand.Held : player.Hand.Guide.Wanted;
            Mean(item == null && SpringsBack ? Item : item);
            way = player.Pointing.Ray.direction;
        }
        if (grab.IsDown && !grab.WentDown) return;

        IsForOtherHand = false;
        player.Wearing.Finish();
    }

    public void Mean(GrabbableItem item)
    {
        (last, Item, takenBefore) = (Time.RealNow, item, item == null ? 0f : item.TimeOfLastGrab);
        player.Hanging.Click(item);
    }

    /// <summary>A pump that the last click has pushed down is meant again, though it isn't up yet.</summary>
    private bool SpringsBack => Vector3.Angle(way, player.Pointing.Ray.direction) < SamePlace
        && Item.Alive?.Get<LimitedIndirectGrabbableController>() is { IsTweening: true };

    /// <summary>Only now the hand is free for it.</summary>
    public void BeginAnew() => last = Time.RealNow;

    /// <summary>It has done its work: what lets go by itself isn't taken again.</summary>
    public void Forget() => last = float.NegativeInfinity;
}
