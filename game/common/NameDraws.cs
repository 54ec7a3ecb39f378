/// <summary>A sequence of draws that belongs to a name: whoever is called the same gets the same ones, whenever and wherever.</summary>
/// <remarks>It borrows the generator that everybody draws from. Give it back before each pause, and take it again after.</remarks>
public sealed class NameDraws(string name)
{
    private RandomState? own;
    private RandomState others;

    public void Take()
    {
        others = SharedRandom.State;
        if (own is { } state) SharedRandom.State = state;
        else SharedRandom.Seed(HashOf(name));
    }

    public void GiveBack()
    {
        own = SharedRandom.State;
        SharedRandom.State = others;
    }

    /// <summary>A number for a name: the same in every run and every version, so that a duck keeps its stars, and a shrub its flowers.</summary>
    public static int HashOf(string name)
    {
        int even = 5381, odd = 5381;
        for (int i = 0; i < name.Length && name[i] != '\0'; i += 2)
        {
            even = unchecked(even * 33) ^ name[i];
            if (i + 1 == name.Length || name[i + 1] == '\0') break;

            odd = unchecked(odd * 33) ^ name[i + 1];
        }
        return unchecked(even + (odd * 1566083941));
    }
}
