using QuillfenVR;

/// <summary>Knows the snack sticks in it.</summary>
public class SnackStickItemCollectionZone : GenericPropertyItemCollectionZone<SnackStickItem>;
