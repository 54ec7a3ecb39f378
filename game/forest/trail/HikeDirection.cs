/// <summary>
/// Names the ways off a spot; None must stay last, as HikeController.ChangeHikeSpot loops up to it.
/// </summary>
public enum HikeDirection { North, East, South, West, None }
