using QuillfenVR;

/// <summary>Knows the snowballs in it.</summary>
public class SnowballCollectionZone : GenericPropertyItemCollectionZone<SnowballController>;
