/// <summary>Entries beyond the ordinary items, such as the hosts of a place.</summary>
[Content(Home = "Computer")]
public class EncyclopediaEntryCollection : Asset
{
    [Authored] private EncyclopediaEntry[] entries = [];

    public IReadOnlyList<EncyclopediaEntry> Entries => entries;
}
