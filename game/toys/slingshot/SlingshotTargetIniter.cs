using QuillfenVR;

/// <summary>Puts up a target, and says what it is worth.</summary>
public class SlingshotTargetIniter : ComponentTemplateIniter<SlingshotTarget>
{
    [Authored] private GoalData goalOnBreak;
    [Authored] private Color color = Color.White, color2 = Color.Red, emissionColor = Color.Black;

    /// <summary>It goes along with that, as with a boat.</summary>
    [Authored] private UniqueObjectData followUniqueObject;
    [Authored] private bool animateBounce;

    protected override void Init(SlingshotTarget copy) => copy.Setup(goalOnBreak, followUniqueObject, animateBounce, color, color2, emissionColor);
}
