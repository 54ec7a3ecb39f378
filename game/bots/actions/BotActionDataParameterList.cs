using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Actions that are dealt out one by one, like cards: each comes once before any comes again.</summary>
public class BotActionDataParameterList() : ParameterList<BotActionData>("numberOfBotActionDatas", "botActionData")
{
    // Place of the one dealt last.
    private int index = -1;

    public BotActionData[] Datas => Items;

    public BotActionData GetNextBotActionData(bool preShuffle)
    {
        if (Items.Length == 0)
        {
            Log.Error("botActionDataList is empty");
            return null;
        }
        if (Items.Length == 1) return Items[0];

        if (index == -1 && preShuffle) MathUtils.Shuffle(Items);
        if (++index < Items.Length) return Items[index];

        index = 0;
        if (Items.Length == 2) return Items[0]; // they take turns

        var latest = Items[^1];
        MathUtils.Shuffle(Items);
        if (Items[0] == latest)
        {
            int other = SharedRandom.Range(1, Items.Length);
            (Items[0], Items[other]) = (Items[other], latest);
        }
        return Items[0];
    }
}
