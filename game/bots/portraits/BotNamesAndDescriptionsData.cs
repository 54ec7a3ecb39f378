using QuillfenVR;

/// <summary>Names and short lives for bots who have none of their own.</summary>
public class BotNamesAndDescriptionsData : Asset
{
    [Authored] public List<string> names = [], descriptions = [];

    private ElementSequence<string> namesSequence, descriptionsSequence;

    public string GetRandomName() => (namesSequence ??= new([.. names])).GetNext();
    public string GetRandomDescription() => (descriptionsSequence ??= new([.. descriptions])).GetNext();
}
