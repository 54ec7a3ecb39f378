/*
 * Holds the lines of one bot voice and picks what it says next. The GetRandom methods end in Next,
 * which goes through a list by way of an ElementSequence kept in sequences, so callers that draw
 * from the same list share one order. General lines go through GetNextVOLine, which may yield an
 * empty line by chance; lines about a page go through GroupFor, which finds the group that names
 * it. A chosen VOLine becomes playable through GetVOContainer.
 */
using QuillfenVR;

/// <summary>How a bot talks about the pages of tasks. All lines of a kind come before one comes again.</summary>
public class BotVOProfileData : Asset
{
    public class VOLine
    {
        /// <summary>
        /// If both are set, info goes first; clip is used only when info is missing or has no clip
        /// of its own.
        /// </summary>
        [Authored] private SoundClip clip;
        [Authored] private BotActionData info;

        public VOLine() { }
        public VOLine(SoundClip clip) => this.clip = clip;
        public VOLine(BotActionData info) => this.info = info;

        /// <summary>None for an empty line.</summary>
        public VOContainer GetVOContainer(BotVoiceController.VOImportance importance) =>
            info != null && info.VoClip != null ? new(info, importance, BotVoiceController.VOType.Normal)
            : clip != null ? new(clip, importance, BotVoiceController.VOType.Normal)
            : null;
    }

    /// <summary>What stands around the name of a thing.</summary>
    public class VOPair
    {
        [Authored] public VOLine prefixLine, suffixLine;
    }

    public class VOClause
    {
        public enum RelationToSubject { before, after }

        [Authored] public RelationToSubject relationToSubject;
        [Authored] public VOPair pair;
    }

    /// <summary>What is said of certain pages.</summary>
    public class VOPairGroup
    {
        [Authored] public PageData[] pageDataReferences = [];
        [Authored] public VOPair[] introPairs = [], requestPairs = [], successPairs = [], skipPairs = [], failurePairs = [];
        [Authored] public VOClause[] requestClauses = [];
    }

    [Authored] private CharacterVoiceType voiceType;
    [Authored] private BotCostumeData optionalCustomCostumeForCharacter;
    [Authored] private VOLine[] introLines = [], outroLines = [], taskSuccessLines = [], taskSkipLines = [], pageCompleteLines = [];
    [Authored] private VOLine[] sentenceConjunctionLines = [], finalSentenceConjunctionLines = [], clauseConjunctionLines = [];
    [Authored] private VOPairGroup[] pageSpecificLines = [];

    /// <summary>
    /// One running order for each list, made at its first draw. The key is the array itself and
    /// arrays compare by reference, so two lists with equal lines keep separate orders.
    /// </summary>
    private readonly Dictionary<Array, object> sequences = [];

    public CharacterVoiceType VoiceType => voiceType;
    public BotCostumeData Costume => optionalCustomCostumeForCharacter;

    /// <summary>In a new order from now on.</summary>
    public void Init() => sequences.Clear();

    public VOLine GetRandomIntro() => GetNextVOLine(introLines);
    public VOLine GetRandomOutro(float chance) => GetNextVOLine(outroLines, chance);
    public VOLine GetRandomSuccessLine() => GetNextVOLine(taskSuccessLines);
    public VOLine GetRandomSkipLine() => GetNextVOLine(taskSkipLines);
    public VOLine GetRandomPageCompleteLine(float chance) => GetNextVOLine(pageCompleteLines, chance);
    public VOLine GetRandomSentenceConjunctionLine() => GetNextVOLine(sentenceConjunctionLines);
    public VOLine GetRandomFinalSentenceConjunctionLine() => GetNextVOLine(finalSentenceConjunctionLines);
    public VOLine GetRandomClauseConjunctionLine() => GetNextVOLine(clauseConjunctionLines);

    // None when there is nothing to say of a page.
    public VOPair GetRandomIntroVOPairForPage(string page) => Next(GroupFor(page)?.introPairs);
    public VOPair GetRandomRequestVOPairForPage(string page) => Next(GroupFor(page)?.requestPairs);
    public VOPair GetRandomSuccessVOPairForPage(string page) => Next(GroupFor(page)?.successPairs);
    public VOPair GetRandomSkipVOPairForPage(string page) => Next(GroupFor(page)?.skipPairs);
    public VOPair GetRandomFailureVOPairForPage(string page) => Next(GroupFor(page)?.failurePairs);
    public VOClause GetRandomRequestVOClauseForPage(string page) => Next(GroupFor(page)?.requestClauses);

    /// <summary>-1 when there is none.</summary>
    public int GetVOPairGroupIndexForPage(string page) => Array.FindIndex(pageSpecificLines, g => Array.Exists(g.pageDataReferences, p => p.Name == page));

    /// <summary>
    /// The first group that names the page wins. For index -1 ElementAtOrDefault gives null, which
    /// passes through Next, so callers get null.
    /// </summary>
    private VOPairGroup GroupFor(string page) => pageSpecificLines.ElementAtOrDefault(GetVOPairGroupIndexForPage(page));

    /// <summary>
    /// A random value of 0.6 against a chance of 0.25 gives a VOLine without sound rather than
    /// null, as does an empty list, and the order doesn't move on.
    /// </summary>
    private VOLine GetNextVOLine(VOLine[] lines, float chance = 1f) => lines.Length > 0 && SharedRandom.Value <= chance ? Next(lines) : new();

    private T Next<T>(T[] options) where T : class
    {
        if (options is not { Length: > 0 }) return null;
        if (!sequences.TryGetValue(options, out object order)) sequences[options] = order = new ElementSequence<T>(options);
        // The cast holds because the order was made for the same array, and so with the same T.
        return ((ElementSequence<T>)order).GetNext();
    }
}
