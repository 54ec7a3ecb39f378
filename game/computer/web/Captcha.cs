using System.Collections;
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>A small puzzle for people only. The program that shows it switches its object on, hands it the keys, and hears when it is solved.</summary>
public abstract class Captcha : Component
{
    [Authored] private SoundClip completeClip, errorClip;

    protected ComputerProgram Program { get; private set; }

    public event Action<Captcha> OnCompleted;

    public void SetProgram(ComputerProgram owner) => Program = owner;
    public virtual void ProcessKeyDown(int key) { }
    public void PlayErrorSound() => Program.OS.PlaySound(errorClip);

    public void Complete()
    {
        Program.OS.PlaySound(completeClip);
        SceneObject.SetActive(false);
        OnCompleted?.Invoke(this);
    }
}

/// <summary>Solved by whatever calls <see cref="Captcha.Complete"/>.</summary>
public class Captcha_Identification : Captcha;

/// <summary>Solved by a tick in a box.</summary>
public class Captcha_Checkbox : Captcha
{
    private const float TickTime = 0.25f;

    [Authored] private UIButton checkbox;
    [Authored] private UIGraphic checkmark;

    private readonly ClickHandlers clicks = new();
    private Vector3 fullCheckmarkScale;
    private Routine checking;

    protected override void OnCreated() => fullCheckmarkScale = checkmark.Transform.LocalScale;

    protected override void OnEnabled()
    {
        checkmark.Transform.LocalScale = Vector3.Forward;
        clicks.Add(checkbox, () =>
        {
            StartOnce(ref checking, Check());
        });
    }

    protected override void OnDisabled()
    {
        Stop(checking);
        clicks.Clear();
    }

    private IEnumerator Check()
    {
        yield return Wait.Over(TickTime, way =>
        {
            float size = CommonCurves.Overshoot.Evaluate(way);
            checkmark.Transform.LocalScale = new Vector3(size * fullCheckmarkScale.x, size * fullCheckmarkScale.y, 1f);
            Program.OS.SetContextDirty();
        });
        Complete();
    }
}

/// <summary>Solved by typing the code that its picture hides.</summary>
public class Captcha_Obfuscation : Captcha
{
    /// <summary>The number that is painted in the picture.</summary>
    private const string Code = "10110";

    [Authored] private Text answerText, statusText;
    [Authored] private UIButton clearButton, submitButton;
    [Authored] private Color errorStatusTextColor = Color.White;

    private readonly ClickHandlers clicks = new();
    private Color origStatusTextColor;
    private Routine checking;
    private string correctAnswer;

    /// <summary>Letters type longer numbers. The two keys that say &lt; and OK do what they say, as a guest expects.</summary>
    public override void ProcessKeyDown(int key)
    {
        if (key == ComputerKeys.Return) Submit();
        else if (key != ComputerKeys.Backspace) answerText.Value += $"{key - '0'}";
        else if (answerText.Value.Length > 0) answerText.Value = answerText.Value[..^1];
    }

    protected override void OnCreated() => origStatusTextColor = statusText.Color;

    protected override void OnEnabled()
    {
        statusText.Value = "";
        Generate();
        clicks.Add(clearButton, () => answerText.Value = "");
        clicks.Add(submitButton, Submit);
    }

    protected override void OnDisabled()
    {
        Stop(checking);
        clicks.Clear();
    }

    private void Submit()
    {
        StartOnce(ref checking, Check());
    }

    private void Generate() => (correctAnswer, answerText.Value) = (Code, "");

    private IEnumerator Check()
    {
        bool isRight = answerText.Value == correctAnswer;
        if (!isRight) PlayErrorSound();
        (statusText.Value, statusText.Color) = isRight ? ("Correct!", origStatusTextColor) : ("Incorrect!", errorStatusTextColor);
        Program.OS.SetContextDirty();
        yield return Wait.Seconds(1f);
        if (isRight)
        {
            Complete();
            yield break;
        }
        Generate();
        statusText.Value = "";
        Program.OS.SetContextDirty();
    }
}
