/*
 * Outside a demo the component destroys itself as soon as it is enabled. In a demo it starts a
 * routine that checks a global brain variable each frame until the party starts, blends the dance
 * in, and blends it out again after a second variable is set.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Lets a crab dance at the party with which a demo ends. At other times it only sits there.</summary>
public class CrabWaitForDanceParty : Component
{
    private const float FadeSeconds = 0.2f;
    private const int AboveItsRest = 10;

    [Authored] private ClipPlayer anim;
    [Authored] private AnimationClip danceAnimClip;

    private ClipState danceAnimState;

    protected override void OnCreated()
    {
        danceAnimState = anim[danceAnimClip.Name];
        danceAnimState.Layer = AboveItsRest;
    }

    protected override void OnEnabled()
    {
        if (ProgressionManager.IsDemo) Start(WaitForDancePartyAsync());
        else Destroy(this);
    }

    private IEnumerator WaitForDancePartyAsync()
    {
        while (!HasHappened("DemoStartPartySequence")) yield return null;

        try
        {
            // The loop below wants full weight as well as the stop variable, so a stop that comes
            // during these 0.2 seconds only counts once the dance is fully blended in.
            anim.Blend(danceAnimState.Name, 1f, FadeSeconds);
            while (danceAnimState.Weight < 1f || !HasHappened("DemoStopAllCoroutines")) yield return null;
        }
        finally
        {
            // The crab's player can be gone by the time this block runs, hence the test.
            if (anim) anim.Blend(danceAnimState.Name, 0f, FadeSeconds);
        }
    }

    private static bool HasHappened(string variable) => BrainManager.Instance.GlobalVariableListStatus.GetBoolVariable(variable);
}
