namespace QuillfenVR;

/// <summary>Serves the elements of an array in shuffled order: each once per round, and never the same twice in a row.</summary>
public class ElementSequence<T>
{
    public T[] elements = [];

    /// <summary>The order of this round, as places in <see cref="elements"/>.</summary>
    public int[] sequence = [];

    private int current;
    private int last = -1;

    public ElementSequence(T[] elements)
    {
        if (elements.Length == 0) return;

        InitializeSequence(elements.Length);
        elements.CopyTo(this.elements, 0);
    }

    public int Length => sequence.Length;

    /// <summary>Makes room for so many elements, which the caller fills in.</summary>
    public void InitializeSequence(int length)
    {
        last = -1;
        elements = new T[length];
        sequence = new int[length];
        ResetSequence();
    }

    /// <summary>Starts a new round, or without scrambling the same one again.</summary>
    public void ResetSequence(bool scramble = true)
    {
        current = 0;
        if (!scramble) return;

        for (int i = 0; i < sequence.Length; i++) sequence[i] = i;
        ShuffleSequence();
    }

    public void ShuffleSequence()
    {
        if (sequence.Length == 0) return;

        MathUtils.Shuffle(sequence);
        if (sequence[0] == last) (sequence[0], sequence[^1]) = (sequence[^1], sequence[0]);
        last = sequence[^1];
    }

    public bool IsDone() => current >= Length;

    /// <summary>The next of this round; none when it is done.</summary>
    public T Next() => IsDone() ? default : elements[sequence[current++]];

    /// <summary>What was served last in this round.</summary>
    public T Current() => current == 0 ? default : elements[sequence[current - 1]];

    /// <summary>The next of this round or, when it is done, the first of a new one.</summary>
    public T GetNext()
    {
        if (IsDone()) ResetSequence();
        return Next();
    }

    public override string ToString() => string.Concat(sequence.Select(static place => $"{place},"));
}
