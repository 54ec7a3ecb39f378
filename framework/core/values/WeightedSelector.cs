namespace QuillfenVR;

/// <summary>Draws one of several values, each as likely as its weight says.</summary>
public class WeightedSelector<T>
{
    private readonly List<Choice> _choices = [];
    private float _totalWeight;

    public void AddChoice(T value, float weight = 1f)
    {
        _choices.Add(new Choice { Value = value, Weight = weight });
        _totalWeight += weight;
    }

    public void ClearChoices()
    {
        _choices.Clear();
        _totalWeight = 0f;
    }

    /// <exception cref="InvalidOperationException">There are no choices.</exception>
    public T Select()
    {
        if (_choices.Count == 0) throw new InvalidOperationException("Cannot make selection from 0 choices.");

        float draw = SharedRandom.Range(0f, _totalWeight);
        var chosen = _choices[0];
        foreach (var choice in _choices)
        {
            if (draw <= choice.Weight) return choice.Value;

            draw -= choice.Weight;
            if (choice.Weight > 0f) chosen = choice;
        }
        // Rounding left a rest: it belongs to the last that can be drawn.
        return chosen.Value;
    }

    public class Choice
    {
        public T Value;
        public float Weight = 1f;
    }
}
