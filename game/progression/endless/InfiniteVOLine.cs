/// <summary>A line of a guest, which may have the name of an item in its middle.</summary>
public class InfiniteVOLine
{
    /// <summary>Its words, for authors.</summary>
    [Authored] public string Text = "", suffixText = "", Id = "";
    [Authored] public BotActionData actionData, suffixActionData;
    [Authored] public bool isProcedural;

    /// <summary>Who says it, from 1 on.</summary>
    [Authored] public int guestBotNumber;

    public void CopyFromLine(InfiniteVOLine source)
    {
        (Text, suffixText, Id) = (source.Text, source.suffixText, source.Id);
        (actionData, suffixActionData, isProcedural, guestBotNumber) = (source.actionData, source.suffixActionData, source.isProcedural, source.guestBotNumber);
    }

    public List<BotActionData> GetStitchedSentence(BotActionData middle, out int botNumber)
    {
        botNumber = Math.Max(guestBotNumber - 1, 0);
        return isProcedural ? [.. new[] { actionData, middle, suffixActionData }.Where(static a => a != null)] : [actionData];
    }
}
