/*
 * Compares the tree that the guest has set up with a row of wanted trees, and moves on when they
 * match. OnPhysicsStep passes changed settings to treeGenerator; the judge button scores
 * treePropertyItem against the tree at treesToMakeIndex, lights the bulbs and, if all is right,
 * calls LevelUp. When the row is used up, hasWon is set and stays so, and from then on the same
 * button makes small copies of the grown tree instead of judging it.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Sliders and knobs grow a tree. When it is like the one in the picture, there is another picture, and in the end a tree to take along.</summary>
/// <remarks>Beside it: Controls.</remarks>
public partial class TreeGenerationMachine : Component
{
    /// <summary>Seconds that the bulbs help after a mistake, and that they shine after a success.</summary>
    private const float indicatorHintDuration = 5f, SuccessDuration = 2f;
    private const float SecondsUntilFirstTree = 0.25f;

    [Authored] private TreeGenerator treeGenerator;
    [Authored] private FractalTreePropertyItem treePropertyItem;
    [Authored] private Text scoreText;
    [Authored] private FractalTreeData[] treesToMake = [];
    [Authored] private Picture treeToMakeImage;
    [Authored] private SoundClip successClip, completeSuccessClip, incorrectClip;
    [Authored] private PushableButton judgeButton;

    /// <summary>A small copy of the grown tree.</summary>
    [Authored] private Replica fractalTreeBonsaiReplica;
    [Authored] private Transform bonsaiSpawnPoint;

    /// <summary>Branchings, lengths and angles; chance has none.</summary>
    [Authored] private MeshRenderer iterationsBulb, ratio1Bulb, ratio2Bulb, angle1Bulb, angle2Bulb;
    [Authored] private Material bulbOffMaterial, bulbIncorrectMaterial, bulbCorrectMaterial;

    /// <summary>
    /// Stays -1 until the first LevelUp, which OnStarted calls after a short wait.
    /// </summary>
    private int treesToMakeIndex = -1;
    private bool hasWon;
    private Routine showScoreRoutine;

    protected override void OnStarted()
    {
        scoreText.SceneObject.SetActive(false);
        ShowBulbs(null);
        TimeManager.Invoke(LevelUp, SecondsUntilFirstTree);
    }

    protected override void OnEnabled() => judgeButton.OnButtonPushed += Judge_OnButtonPushed;

    protected override void OnDisabled()
    {
        judgeButton.OnButtonPushed -= Judge_OnButtonPushed;
        // Puts the bulbs out without counting on ShowScoreAsync to reach its last step.
        ShowBulbs(null);
    }

    private void LevelUp()
    {
        if (hasWon) return;

        // With three trees, the calls make the index 0, 1 and 2, and the fourth call wins; the
        // index then stays on the last tree.
        if (treesToMakeIndex + 1 < treesToMake.Length)
        {
            treesToMakeIndex++;
            WorldEventsManager.Instance.EventOccurredSingleItemWithAmount(treePropertyItem.WorldItem.Data, WorldEvents.USED_PARTIALLY, treesToMakeIndex);
            treeToMakeImage.Texture = treesToMake[treesToMakeIndex].Image;
            return;
        }
        hasWon = true;
        scoreText.SceneObject.SetActive(true);
        scoreText.Value = "WIN";
        treePropertyItem.WorldItem.Report(WorldEvents.USED);
        if (completeSuccessClip != null) this.PlayHere(completeSuccessClip);
    }

    private void Judge_OnButtonPushed(PushableButton button)
    {
        if (hasWon)
        {
            var bonsai = SpawnUtils.SpawnFromTemplate(fractalTreeBonsaiReplica, bonsaiSpawnPoint.Position);
            bonsai.Get<PhysicsItem>().GoBesideOthers();
            bonsai.CopyFrom(treeGenerator.Trunk.Transform.Parent, treeGenerator.Trunk.Transform);
            // Hands over the numbers the tree grew from, so that a loaded game can grow it again.
            if (bonsai.TryGet(out BonsaiTree tree)) tree.Remember(treeGenerator);
            return;
        }
        // Before the first picture is up there is nothing to compare with, and -1 would be no
        // valid index.
        if (treesToMakeIndex < 0) return;

        // An earlier run that is still waiting would otherwise put out the bulbs of the new score.
        Stop(showScoreRoutine);
        showScoreRoutine = Start(ShowScoreAsync());
    }

    private IEnumerator ShowScoreAsync()
    {
        var score = FractalTreePropertyItem.GetFractalTreeScores(treePropertyItem, treesToMake[treesToMakeIndex].FractalTreeProperty);
        var clip = score.AreAllRight ? successClip : incorrectClip;
        if (clip != null) this.PlayHere(clip);
        ShowBulbs(score);
        // Moves on at once, while the bulbs go on showing the score that was taken before the
        // index changed.
        if (score.AreAllRight) LevelUp();
        yield return Wait.Seconds(score.AreAllRight ? SuccessDuration : indicatorHintDuration);

        ShowBulbs(null);
    }

    /// <param name="score">None switches them off.</param>
    private void ShowBulbs(FractalTreeScore score)
    {
        // Without a score this passes null, not false, and null is what picks the off material.
        Show(iterationsBulb, score?.iterations);
        Show(ratio1Bulb, score?.ratio1);
        Show(ratio2Bulb, score?.ratio2);
        Show(angle1Bulb, score?.angle1);
        Show(angle2Bulb, score?.angle2);

        void Show(MeshRenderer bulb, bool? isRight) =>
            bulb.SharedMaterial = isRight switch { null => bulbOffMaterial, true => bulbCorrectMaterial, false => bulbIncorrectMaterial };
    }
}
