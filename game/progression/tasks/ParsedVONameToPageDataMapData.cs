/// <summary>The pages that recorded lines speak of, by the name in the recording.</summary>
public class ParsedVONameToPageDataMapData : Asset
{
    public class ParsedNamePageDataPair
    {
        [Authored] public string pageName = "";
        [Authored] public PageData pageData;
    }

    [Authored] private ParsedNamePageDataPair[] nameToDataMap = [];

    /// <summary>Several pages can share a name.</summary>
    public Dictionary<string, List<PageData>> GetDictionary() =>
        nameToDataMap.GroupBy(static p => p.pageName).ToDictionary(static g => g.Key, static g => g.Select(static p => p.pageData).ToList());
}
