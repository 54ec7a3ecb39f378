/*
 * Runs a film clapperboard with a lever and two dials, driven by the events of its hinges. The
 * lever shows the call when it locks at its upper end and clears it on leaving; each dial goes
 * through OnDialTurned, which changes its number, rewrites the texts and reports the new state.
 * The trigger of the holding hand starts Clap, which only moves the lever and leaves the text to
 * those same events.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>Says which scene it is, which take, and when to begin.</summary>
public class ClapperBoardController : PropertyItem, IWorksByTrigger
{
    private const string Action = "ACTION!";
    private const float SecondsToOpen = 0.16f, SecondsToClap = 0.07f;

    // Set in the template. The lever claps at its upper end.
    [Authored] private GrabbableHinge clapLever, sceneDial, takeDial;
    [Authored] private Text sceneText, takeText, leverText;
    [Authored] private int sceneInt = 1, takeInt = 1;

    /// <summary>
    /// The marks on which the dials last stood; a turn's direction comes from the difference to
    /// them.
    /// </summary>
    private int prevSceneSnap, prevTakeSnap;
    private Routine clapping;

    [SaveAndLoad] public int Scene { get => sceneInt; set => sceneInt = value; }
    [SaveAndLoad] public int Take { get => takeInt; set => takeInt = value; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        clapLever.OnUpperLocked += Clapped;
        clapLever.OnUpperUnlocked += Opened;
        sceneDial.OnSnapIndexSelected += SceneDialTurned;
        takeDial.OnSnapIndexSelected += TakeDialTurned;
        GrabbableItem.OnGrabbedUpdate += Held;
        ShowNumbers();
        leverText.Value = "";
    }

    protected override void OnDisabled()
    {
        clapLever.OnUpperLocked -= Clapped;
        clapLever.OnUpperUnlocked -= Opened;
        sceneDial.OnSnapIndexSelected -= SceneDialTurned;
        takeDial.OnSnapIndexSelected -= TakeDialTurned;
        GrabbableItem.OnGrabbedUpdate -= Held;
        base.OnDisabled();
    }

    /// <summary>
    /// Loading sets the numbers through Scene and Take, which touch no text, so the board is
    /// written anew here.
    /// </summary>
    public override void DeserializationCompleted()
    {
        base.DeserializationCompleted();
        ShowNumbers();
    }

    private void ShowNumbers() => (sceneText.Value, takeText.Value) = (sceneInt.ToString(), takeInt.ToString());

    // ---- the clapper ----
    private void Clapped(GrabbableHinge lever, bool isInitial)
    {
        if (!isInitial) leverText.Value = Action;
    }

    private void Opened(GrabbableHinge lever) => leverText.Value = "";

    /// <summary>Claps for whoever has no other hand free.</summary>
    private void Held(GrabbableItem item, InteractionHandController hand)
    {
        if (hand.IsSqueezedButtonDown()) StartOnce(ref clapping, Clap(hand));
    }

    /// <summary>Stays open until the trigger is let go.</summary>
    private IEnumerator Clap(InteractionHandController hand)
    {
        clapLever.TweenToNormalizedAxisValue(0f, SecondsToOpen);
        yield return Wait.Seconds(SecondsToOpen);
        while (GrabbableItem.CurrInteractableHand == hand && hand.IsSqueezedButton()) yield return null;

        clapLever.TweenToNormalizedAxisValue(1f, SecondsToClap);
    }

    // ---- the dials ----
    private void SceneDialTurned(GrabbableHinge dial, int index) => OnDialTurned(dial, index, ref prevSceneSnap, ref sceneInt);
    private void TakeDialTurned(GrabbableHinge dial, int index) => OnDialTurned(dial, index, ref prevTakeSnap, ref takeInt);

    /// <summary>A dial goes round, so the shorter way tells which way it went. Clockwise, towards lower marks, counts up.</summary>
    private void OnDialTurned(GrabbableHinge dial, int index, ref int previous, ref int number)
    {
        // With 10 marks, going from 0 to 9 gives ahead 9, and 18 > 10 counts one up; from 0 to 1
        // gives 1 and counts one down. Adding marks keeps the remainder from being negative. Each
        // event counts one, however many marks it skipped.
        int marks = dial.SnapValues.Length, ahead = (index - previous + marks) % marks;
        // Remembered even if the dial is only being restored, so that the next turn is measured
        // from there.
        previous = index;
        if (ahead == 0 || dial.IsBeingRestored) return;

        number = Math.Max(number + (ahead * 2 > marks ? 1 : -1), 0);
        ShowNumbers();
        StateChanged();
    }
}
