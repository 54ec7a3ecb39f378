using QuillfenVR;

/// <summary>Marks food that counts for an achievement once it is eaten.</summary>
public class EdibleItemAchievementTracker : PropertyItem;
