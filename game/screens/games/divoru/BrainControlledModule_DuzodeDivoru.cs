using System.Runtime.CompilerServices;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a brain tell its story on the screen that shows the game.</summary>
public class BrainControlledModule_DuzodeDivoru : BrainControlledModule
{
    private static readonly PerWorld<DuzodeDivoru_Manager> active = new();

    /// <summary>The speakers, each with a colour of their own.</summary>
    public enum SpeechColors { Default, Pomrey, Ulvine, Brasso, Morvel, Kendro }

    /// <summary>The game that was shown last; none while none is on.</summary>
    public static DuzodeDivoru_Manager Manager { get => active.Value; set => active.Value = value; }

    [BrainEffectOutcomes("true", "false")]
    public void IfManagerIsSet(BrainEffectInstance requestingEffect) => Complete(requestingEffect, Manager ? "true" : "false");

    public void DoText(BrainEffectInstance requestingEffect, string text, SpeechColors color)
    {
        if (Listens(requestingEffect)) Manager.RunText(text, color);
    }

    [BrainEffectOutcomes("choice0", "choice1", "choice2", "choice3", "choice4")]
    public void DoChoice(BrainEffectInstance requestingEffect, string topText, SpeechColors topColor, DuzodeDivoru_ChoiceSet choice, SpeechColors choiceColor)
    {
        if (!Listens(requestingEffect)) return;

        // What can't be chosen keeps its number. Without its variable, it can.
        string[] options = [.. choice.Choices.Select(c => c.HasCondition && Holds(c.Condition, requestingEffect) == false ? null : c.ChoiceText)];
        Manager.RunChoice(topText, topColor, options, choiceColor);
    }

    public void DoEnding(BrainEffectInstance requestingEffect, string endText, GoalData endingGoal)
    {
        GoalManager.Instance.CompleteGoal(endingGoal);
        if (Manager == null) Complete(requestingEffect);
        else if (Listens(requestingEffect)) Manager.RunEnding(endText);
    }

    /// <summary>Takes its time, and shows nothing.</summary>
    public void Fade(BrainEffectInstance requestingEffect, float length, Color color) => CompleteAfter(requestingEffect, length);

    /// <summary>Shakes nothing yet.</summary>
    public void ScreenShake(BrainEffectInstance requestingEffect, float length, float amount) => Complete(requestingEffect);

    /// <summary>Whether there is a game to show it; then its answer will complete the effect.</summary>
    private bool Listens(BrainEffectInstance effect, [CallerMemberName] string caller = "")
    {
        if (Manager)
        {
            RegisterCallback(new BrainCallback_DuzodeDivoru(effect, AutoUnregisterCallbackAndComplete, Manager));
            return true;
        }
        Log.Error($"Called {caller} for Duzode Divoru but no game instance exists", SceneObject);
        Complete(effect);
        return false;
    }
}
