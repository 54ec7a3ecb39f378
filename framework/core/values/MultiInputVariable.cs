/*
 * Keeps one number derived from a list of inputs. When an input is added, removed or given another
 * value, Calculate works the number out again and calls the handler if it differs from
 * CurrentValue. For this the manager lists its inputs, and each input holds a reference back to
 * its manager. The float and int managers supply the rules for two or more inputs, built on Fold.
 */
using System.Numerics;

namespace QuillfenVR;

/// <summary>A number that many inputs drive together. One handler hears of it, and only when it really changes.</summary>
/// <remarks>Set the default, the rule and the handler, then <see cref="Calculate"/>: setting alone publishes nothing.</remarks>
public abstract class MultiInputVariableManager<T> where T : struct, INumber<T>
{
    private readonly List<MultiInputVariableInput<T>> inputs = [];
    private T defaultValue;
    private InvokeHandler variableChange;

    public delegate void InvokeHandler(T value);

    public T CurrentValue { get; private set; }
    protected int NumOfInputs => inputs.Count;

    /// <summary>The value without inputs.</summary>
    public void SetDefault(T value) => defaultValue = value;
    /// <summary>
    /// Replaces the earlier handler. The new one isn't told the current value, only the next
    /// change.
    /// </summary>
    public void SetInvoke(InvokeHandler handler) => variableChange = handler;

    /// <summary>
    /// An input reports to the manager it was added to last, so it should belong to one at a time.
    /// Added twice, it counts twice.
    /// </summary>
    public void AddInput(MultiInputVariableInput<T> input)
    {
        inputs.Add(input);
        input.SetManager(this);
        Calculate();
    }

    public void RemoveInput(MultiInputVariableInput<T> input)
    {
        if (inputs.Remove(input)) Calculate();
        else Log.Warning("Attempted to remove input to multiple input, but entry wasn't found");
    }

    public void Calculate()
    {
        // A single input needs no rule: its maximum, minimum, sum, product and average are all the
        // value itself.
        var value = inputs.Count switch { 0 => defaultValue, 1 => inputs[0].Value, _ => FullMultipleCalculation() };
        // CurrentValue starts at zero, so a first calculation that gives 0 calls nobody.
        if (value == CurrentValue) return;

        // Stored before the call, so a handler that reads CurrentValue, or changes an input in
        // turn, works from the new number.
        CurrentValue = value;
        variableChange?.Invoke(value);
    }

    /// <summary>Combines two or more inputs by the rule in force.</summary>
    protected abstract T FullMultipleCalculation();

    /// <summary>
    /// Joins from the first input added to the last. It needs at least one; Calculate asks for the
    /// rule only when there are two or more.
    /// </summary>
    protected T Fold(Func<T, T, T> join)
    {
        var result = inputs[0].Value;
        for (int i = 1; i < inputs.Count; i++) result = join(result, inputs[i].Value);
        return result;
    }
}

/// <summary>One owner's say in a multi-input variable.</summary>
public abstract class MultiInputVariableInput<T>(T value) where T : struct, INumber<T>
{
    private MultiInputVariableManager<T> manager;

    public T Value { get; private set; } = value;

    public void SetManager(MultiInputVariableManager<T> manager) => this.manager = manager;

    /// <summary>
    /// Before the input is added to a manager, the value is merely kept, and counts from AddInput
    /// on.
    /// </summary>
    public void SetValue(T value)
    {
        if (value == Value) return;

        Value = value;
        manager?.Calculate();
    }
}

public sealed class MultiInputVariableInputFloat() : MultiInputVariableInput<float>(0f);

public sealed class MultiInputVariableInputInt(int value = 0) : MultiInputVariableInput<int>(value);

public sealed class MultiInputVariableManagerFloat : MultiInputVariableManager<float>
{
    /// <summary>
    /// Max until SetType is called, being the enum's zero value.
    /// </summary>
    private FloatCalcTypes currCalcType;

    public enum FloatCalcTypes { Max, Min, Average, Multiply }

    public void SetType(FloatCalcTypes type) => currCalcType = type;

    /// <summary>
    /// Average sums everything and divides once. Averaging pair by pair would favour later inputs:
    /// 1, 2 and 6 would give 3.75 instead of 3.
    /// </summary>
    protected override float FullMultipleCalculation() => currCalcType switch
    {
        FloatCalcTypes.Min => Fold(float.Min),
        FloatCalcTypes.Average => Fold(static (a, b) => a + b) / NumOfInputs,
        FloatCalcTypes.Multiply => Fold(static (a, b) => a * b),
        _ => Fold(float.Max),
    };
}

public sealed class MultiInputVariableManagerInt : MultiInputVariableManager<int>
{
    private IntCalcTypes currCalcType;

    public enum IntCalcTypes { Max, Min, Average, Sum, Multiply }

    public void SetType(IntCalcTypes type) => currCalcType = type;

    /// <summary>
    /// Average divides whole numbers and drops the fraction: 1 and 2 give 3 / 2 = 1, -1 and -2 give
    /// -1.
    /// </summary>
    protected override int FullMultipleCalculation() => currCalcType switch
    {
        IntCalcTypes.Min => Fold(int.Min),
        IntCalcTypes.Average => Fold(static (a, b) => a + b) / NumOfInputs,
        IntCalcTypes.Sum => Fold(static (a, b) => a + b),
        IntCalcTypes.Multiply => Fold(static (a, b) => a * b),
        _ => Fold(int.Max),
    };
}
