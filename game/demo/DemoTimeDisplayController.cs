/// <summary>Shows how long a demo still lasts, on a panel that slides in and out at a key.</summary>
public class DemoTimeDisplayController : Component
{
    [Authored] private int DemoTimeInSeconds = 548;
    [Authored] private Label timeDisplayText;
    [Authored] private Key keyToPressToHideShow = Key.T;
    [Authored] private Element animationContainer;

    /// <summary>How far away the panel hides.</summary>
    [Authored] private float yPositionOnHidden;
    [Authored] private float timeToHideShow;

    /// <summary>
    /// Seconds left. It stops falling once it is 1 or less, and the label reads 0:00 from there on.
    /// </summary>
    private float remaining;
    /// <summary>
    /// The whole second that the label shows. No real count is -1, so the first frame always writes
    /// the text.
    /// </summary>
    private int shownSeconds = -1;
    private Vector2 shownPos, hiddenPos;
    private bool hidden = true;

    protected override void OnStarted()
    {
        shownPos = animationContainer.Shift;
        // The authored place is where the panel is shown; it starts hidden, moved from there in y
        // only.
        animationContainer.Shift = hiddenPos = shownPos + new Vector2(0f, yPositionOnHidden);
        remaining = DemoTimeInSeconds;
    }

    protected override void OnFrame()
    {
        CountDown();
        Slide();
    }

    private void CountDown()
    {
        if (remaining > 1f) remaining -= Time.Delta;
        // The fraction is cut off: 547.9 becomes 547 and reads 9:07.
        int seconds = remaining > 1f ? (int)remaining : 0;
        if (seconds == shownSeconds) return;

        shownSeconds = seconds;
        timeDisplayText.Text = $"{seconds / 60}:{seconds % 60:00}";
    }

    private void Slide()
    {
        if (Input.Keys[keyToPressToHideShow].WentDown) hidden = !hidden;

        var target = hidden ? hiddenPos : shownPos;
        if (animationContainer.Shift == target) return;

        // Turned back halfway, it takes half the time.
        float step = timeToHideShow > 0f ? MathF.Abs(yPositionOnHidden) / timeToHideShow * Time.Delta : float.PositiveInfinity;
        // MoveTowards stops at the target, so y lands on it exactly and the comparison above ends
        // the slide. An offset of 300 with a time of 0.5 moves 600 units a second; a time of 0
        // makes the step infinite and the panel jumps.
        animationContainer.Shift = new(target.x, Maths.MoveTowards(animationContainer.Shift.y, target.y, step));
    }
}
