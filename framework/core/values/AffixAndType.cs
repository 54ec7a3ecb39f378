namespace QuillfenVR;

/// <summary>Where a text stands in an item's name: below <see cref="Name"/> before it, above behind it.</summary>
public enum NameAffixes
{
    Size = 0,
    Temperature = 10,
    IceCubed = 20,
    BiteState = 30,
    CookState = 40,
    Dehydrated = 50,
    Liquified = 60,
    Shrubbed = 70,
    Knitted = 80,
    Color = 90,
    Label = 95,
    Picture = 97,

    /// <summary>Takes the place of the name itself.</summary>
    Name = 100,
    Contents = 110,
}

/// <summary>A text that joins an item's name. All of an item's together make a pattern, in which {0} stands for the name of its kind.</summary>
public struct AffixAndType(string affix, NameAffixes affixType)
{
    // "MapleSyrupFluid" names the syrup in a bottle; the bottle is called after the syrup.
    public string affix = affixType == NameAffixes.Name ? affix.Replace("Fluid", "") : affix;
    public NameAffixes affixType = affixType;

    /// <summary>The pattern with a name in its place. Other braces in it are ordinary text.</summary>
    public readonly string Around(string baseName) => affix.Replace("{0}", baseName);

    public override readonly string ToString() => $"Affix:{affix}, AffixType:{affixType}";
}
