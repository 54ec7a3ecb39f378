/// <summary>What an email says in one language.</summary>
/// <remarks>
/// <code>
/// The subject, in the first line
///
/// The body.
/// ---
/// "The replies, " ["as BranchScript" | "as it"] " reads them."
/// </code>
/// </remarks>
public sealed record EmailText(string Subject, string Body, string ResponseBranchScript)
{
    private const string BeforeReplies = "\n---\n";

    public static readonly EmailText None = new("", "", "");

    public static EmailText Parse(string file)
    {
        file = file.ReplaceLineEndings("\n");
        int replies = file.LastIndexOf(BeforeReplies, StringComparison.Ordinal);
        string letter = replies < 0 ? file : file[..replies];
        int subject = (letter + '\n').IndexOf('\n');
        return new(letter[..subject].Trim(), letter[subject..].Trim(), replies < 0 ? "" : file[(replies + BeforeReplies.Length)..]);
    }
}
