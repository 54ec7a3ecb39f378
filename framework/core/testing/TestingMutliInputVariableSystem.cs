/*
 * Works through a fixed script, one step per frame, that feeds the manager's inputs and the lens's
 * requests in pairs with equal values. Add, Change and Remove touch both sides, and each side
 * reports its product to its own handler. HearNewSystem just stores and logs; the comparison
 * happens in HearOldSystem, so the manager has to report first. After the sixth step, frame
 * matches no case and nothing more is driven.
 */
namespace QuillfenVR.Testing;

/// <summary>Drives a multi-input variable and a lens with the same values for six frames, and reports where they differ.</summary>
public class TestingMutliInputVariableSystem : Component
{
    private const float defaultValue = -1f;
    private const float firstValue = 1f;

    private readonly LensManager<float> lens = new(static values => LensUtils.Multiply(values, defaultValue));
    private readonly MultiInputVariableManagerFloat manager = new();
    private readonly MultiInputVariableInputFloat[] inputs = [new(), new(), new()];
    /// <summary>
    /// Filled in OnStarted, because a field initializer can't pass this.
    /// </summary>
    private LensRequest<float>[] requests;
    private float newSystem, oldSystem;
    private int frame;

    protected override void OnStarted()
    {
        manager.SetDefault(defaultValue);
        manager.SetType(MultiInputVariableManagerFloat.FloatCalcTypes.Multiply);
        manager.SetInvoke(HearNewSystem);
        foreach (var input in inputs) input.SetValue(firstValue);
        requests = [new(this, firstValue, "Words"), new(this, firstValue, "Words2"), new(this, firstValue, "Words3")];
        lens.OnEvaluate += HearOldSystem;
    }

    protected override void OnFrame()
    {
        switch (frame++)
        {
            case 0:
                Add(0);
                Change(0, 2f); // 2
                break;
            case 1:
                Add(1);
                Change(1, 3f); // 6
                break;
            case 2:
                // Input 0 held 2, so the product falls from 6 to 3 before input 1 changes.
                Remove(0); // 3
                Change(1, 10f); // 10
                break;
            case 3:
                Add(2);
                Change(2, 2f); // 20
                break;
            case 4:
                Change(2, 3f); // 30
                Change(1, 5f); // 15
                break;
            case 5:
                Change(2, 10f); // 50
                break;
        }
    }

    private void Add(int i)
    {
        manager.AddInput(inputs[i]);
        lens.AddRequest(requests[i]);
    }

    private void Change(int i, float value)
    {
        inputs[i].SetValue(value);
        requests[i].value = value;
        // Evaluated last, since HearOldSystem compares with whatever newSystem holds at that
        // moment.
        lens.Evaluate();
    }

    private void Remove(int i)
    {
        manager.RemoveInput(inputs[i]);
        lens.RemoveRequest(requests[i]);
    }

    private void HearNewSystem(float value)
    {
        newSystem = value;
        Log.Info($"Output New System:{value}", this);
    }

    private void HearOldSystem(float value)
    {
        oldSystem = value;
        Log.Info($"Output Out System:{value}", this);
        // Exact comparison suits the scripted products, small whole numbers that a float holds
        // exactly. A mismatch is logged and the script goes on.
        if (newSystem != oldSystem) Log.Info($"ERROR: newSystem:{newSystem}, oldSystem:{oldSystem}", this);
    }
}
