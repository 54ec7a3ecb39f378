/*
 * Swaps the games as the selector is turned, and writes names and scores on the board. The first
 * OnFrame after enabling calls ShowSelected, which puts the selected game in place without playing
 * its clips; a restored selector takes the same way. Any other release stores the new position in
 * currSportsIndex and starts SelectSport, which plays the old game out and the new one in. While
 * that runs, further releases change only currSportsIndex, which the routine checks at its end.
 */
using System.Collections;
using QuillfenVR;

/// <summary>The lodge's selector: each of its positions brings another game. One board shows the score of whichever it is.</summary>
public class MountainSportsController : Component
{
    private const float BeforeChange = 0.5f, AfterChange = 1f; // seconds

    // Set in the template.
    [Authored] private MountainGame[] gamesInSnapIndexOrder = [];

    /// <summary>Seconds in which a game comes or goes.</summary>
    [Authored] private float inOutAnimationTime = 1.5f;
    [Authored] private GrabbableHinge selector;

    // The board.
    [Authored] private Text humanScore, botScore, gameName, gameMaxScore, VictoryAtLabel;

    /// <summary>
    /// The position last chosen, or -1 before the first. During a change it can be ahead of the
    /// game that is shown.
    /// </summary>
    private int currSportsIndex = -1;
    private Routine selectSportHandle;
    private bool isSetUp, selectingSport;

    [Serializable]
    public class MountainGame
    {
        /// <summary>Its things. They are there while it is shown.</summary>
        public SceneObject rootSceneObject;
        public ClipPlayer animation;
        public AnimationClip inAnimation, outAnimation;
        public MountainGameController controller;

        internal void Pose(AnimationClip clip)
        {
            // Jumps to the end of the clip, as if it had been played. A game without an animation
            // or clip is left as it is.
            if (animation != null && clip != null) animation.SetToNormalizedTimeAndSample(clip, 1f);
        }

        internal void Play(AnimationClip clip)
        {
            if (animation == null || clip == null) return;

            animation.Clip = clip;
            animation.Play();
        }
    }

    protected override void OnEnabled() => selector.OnReleasedAtSnapIndex += Selector_OnReleasedAtSnapIndex;

    protected override void OnDisabled()
    {
        selector.OnReleasedAtSnapIndex -= Selector_OnReleasedAtSnapIndex;
        // The next OnFrame then sets everything up anew. If selectingSport stayed true, later
        // releases would not start a change.
        isSetUp = selectingSport = false;
    }

    /// <summary>Once all around is awake, and the selector as it was left.</summary>
    protected override void OnFrame()
    {
        if (isSetUp) return;

        isSetUp = true;
        // A selector that has no current position yet reports a negative one, and its initial
        // position is used.
        ShowSelected(selector.CurrentSnapIndex >= 0 ? selector.CurrentSnapIndex : selector.InitialSnapIndex);
        if (currSportsIndex < 0) Log.Warning("Couldn't get snap index for mountain sports selector!", this);
    }

    /// <summary>Without a change to be seen: as it is found.</summary>
    private void ShowSelected(int selected)
    {
        for (int i = 0; i < gamesInSnapIndexOrder.Length; i++)
        {
            var game = gamesInSnapIndexOrder[i];
            // The chosen game waits until the loop is over, so the others are deactivated before
            // it is activated.
            if (i == selected) continue;

            game.Pose(game.outAnimation);
            game.rootSceneObject.SetActive(false);
            game.controller.GameDeactivated();
        }
        if (!MathUtils.IsIndexInRange(gamesInSnapIndexOrder, selected)) return;

        currSportsIndex = selected;
        var chosen = gamesInSnapIndexOrder[selected];
        chosen.rootSceneObject.SetActive(true);
        chosen.Pose(chosen.inAnimation);
        chosen.controller.GameActivated();
    }

    private void Selector_OnReleasedAtSnapIndex(LimitedIndirectGrabbableController hinge, int index)
    {
        // Until then there is no need to act, as the first OnFrame reads the selector's position
        // itself.
        if (!isSetUp) return;

        if (hinge.IsBeingRestored)
        {
            if (index != currSportsIndex) ShowSelected(index);
            return;
        }
        // Kept before it is overwritten, because the routine needs to know which game to take
        // away.
        int previous = currSportsIndex;
        currSportsIndex = index;
        if (!selectingSport) selectSportHandle = Start(SelectSport(previous)); // a running change looks again when it is through
    }

    private IEnumerator SelectSport(int previous)
    {
        selectingSport = true;
        int shown;
        do
        {
            if (MathUtils.IsIndexInRange(gamesInSnapIndexOrder, previous))
            {
                var old = gamesInSnapIndexOrder[previous];
                old.Play(old.outAnimation);
                old.controller.GameDeactivated();
            }
            // The -1 hides the victory line while no game is active.
            updateGameInfo("Switching Games...", -1);
            updatePlayerScore(0);
            updateBotScore(0);
            yield return Wait.Seconds(inOutAnimationTime);
            yield return Wait.Seconds(BeforeChange);

            if (MathUtils.IsIndexInRange(gamesInSnapIndexOrder, previous)) gamesInSnapIndexOrder[previous].rootSceneObject.SetActive(false);
            // Read only after the waits, so a selector turned from 1 on to 2 in that time brings
            // game 2 directly and game 1 never appears.
            shown = currSportsIndex;
            var game = gamesInSnapIndexOrder[shown];
            game.rootSceneObject.SetActive(true);
            yield return Wait.Seconds(AfterChange);

            game.Play(game.inAnimation);
            yield return Wait.Seconds(inOutAnimationTime);

            game.controller.GameActivated();
            previous = shown;
        }
        while (shown != currSportsIndex);
        // Reached when the game shown is the one chosen. If the selector went to 2 while game 1
        // was coming in, the loop first takes 1 away again. Each round lasts about 4.5 seconds at
        // the default times.
        selectingSport = false;
    }

    // ---- the board ----
    public void updatePlayerScore(int newScore) => humanScore.Value = newScore.ToString();
    public void updateBotScore(int newScore) => botScore.Value = newScore.ToString();

    /// <param name="maxScore">Points for victory; below 1 the board says nothing of them.</param>
    public void updateGameInfo(string name, int maxScore)
    {
        gameName.Value = name;
        gameMaxScore.Value = maxScore < 1 ? "" : maxScore.ToString();
        VictoryAtLabel.SceneObject.SetActive(maxScore >= 1);
        // The text is written each time because updateVictoryAtLabel may have replaced it.
        if (maxScore >= 1) VictoryAtLabel.Value = "Victory At";
    }

    /// <summary>
    /// Puts other words in place of the victory line and its number. Call it after updateGameInfo
    /// with a maxScore of at least 1, which shows the label and would overwrite the words if it
    /// came later.
    /// </summary>
    public void updateVictoryAtLabel(string label)
    {
        VictoryAtLabel.Value = label;
        gameMaxScore.Value = "";
    }
}
