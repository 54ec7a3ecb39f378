/// <summary>Something to think about while a task is being replaced.</summary>
public class SkipTaskQuotes : Asset
{
    public class QuoteData
    {
        [Authored] public string quote = "", attribution = "";
    }

    [Authored] private QuoteData[] skipQuotes = [];

    public QuoteData[] SkipQuotes => skipQuotes;
}
