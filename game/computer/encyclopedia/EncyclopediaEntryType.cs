/// <summary>
/// Decides how an entry gets its picture, listing and item count.
/// </summary>
public enum EncyclopediaEntryType { Other, Item, Bot }
