using System.Text;

/// <summary>Reads the notation in which authors write the replies that a player may put together.</summary>
/// <remarks>
/// Texts in quotes follow one another. Between brackets, bars part alternatives, each of one text or one group in brackets. What stands
/// between &lt; and &gt; labels the choice; without it, the text itself does. A group that begins with a bar may be skipped.
/// <code>
/// "Dear &lt;Pip&gt;, " [ "I am &lt;fine&gt;" | "I am &lt;sandy&gt;" ] [| " all over"] "."
/// </code>
/// </remarks>
public static class BranchScript
{
    /// <summary>The node before the first choices.</summary>
    public static BranchingTextNode Parse(string script)
    {
        var root = new BranchingTextNode("", "");
        int at = 0;
        ParseGroup(script, ref at, [root], isInner: false);
        return root;
    }

    /// <summary>Reads up to the group's end. Its elements go on from these nodes.</summary>
    /// <returns>The nodes from which the text after the group goes on.</returns>
    public static List<BranchingTextNode> ParseGroup(string script, ref int at, List<BranchingTextNode> entries, bool isInner = true)
    {
        var ends = new List<BranchingTextNode>(entries);
        bool hasAlternatives = false;
        while (at < script.Length)
        {
            char sign = script[at++];
            if (sign == ']') return ends;

            if (sign == '|') hasAlternatives = true;
            if (sign is not ('"' or '[')) continue;

            var from = hasAlternatives ? entries : ends;
            var reached = sign == '"' ? [ParseText(script, ref at)] : ParseGroup(script, ref at, from);
            if (sign == '"')
                foreach (var node in from) node.AddTarget(reached[0]);
            if (hasAlternatives) ends.AddRange(reached);
            else ends = reached;
        }
        if (isInner) ReportOpen("group", script);
        return ends;
    }

    /// <summary>Reads a text up to its closing quote.</summary>
    public static BranchingTextNode ParseText(string script, ref int at)
    {
        StringBuilder text = new(), keyword = new();
        bool isInKeyword = false;
        while (at < script.Length)
        {
            char sign = script[at++];
            switch (sign)
            {
                case '"': return new(text.ToString(), keyword.ToString());
                case '\0': continue;
                case '<' when !isInKeyword: isInKeyword = true; continue;
                case '>' when isInKeyword: isInKeyword = false; continue;
                case '\\' when at < script.Length: sign = EscapeCharacter(script[at++]); break;
            }
            text.Append(sign);
            if (isInKeyword) keyword.Append(sign);
        }
        ReportOpen("text", script);
        return new(text.ToString(), keyword.ToString());
    }

    public static bool IsWhitespace(char sign) => sign is '\t' or '\n' or '\r' or ' ';

    /// <summary>What a sign after a backslash stands for.</summary>
    public static char EscapeCharacter(char sign) => sign switch { 'n' => '\n', 't' => '\t', _ => sign };

    private static void ReportOpen(string what, string script) => Log.Error($"A {what} is still open at the end of a branch script: {script}");
}
