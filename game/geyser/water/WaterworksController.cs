/*
 * Runs one puzzle at a time: Build spawns its pieces, OnFrame watches its wheels, and Confirm
 * moves on once they have stayed fast for timeToSuccess seconds. Change destroys the old pieces
 * before it builds the next. The same index, currentPuzzle, counts through shrinePuzzles until
 * shrinePuzzlesCompleted is set, and then round and round through funPuzzles. The buttons lead to
 * free play and to the fun puzzles.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Puzzles of wheels and chutes: each is solved once all its wheels have spun for a while. After the last one there is more, just for fun.</summary>
public class WaterworksController : Component
{
    public class waterworksPuzzle
    {
        public string name = "";

        /// <summary>They make the wheels, and what leads water to them.</summary>
        public SceneObjectTemplateSpawner[] waterwheelSpawners = [], pipeSpawners = [];
    }

    [Authored] private waterworksPuzzle[] shrinePuzzles = [], funPuzzles = [];
    [Authored] private waterworksPuzzle goofingAround = new();
    [Authored] private int currentPuzzle;
    [Authored] private bool shrinePuzzlesCompleted;
    [Authored] private WorldItem waterworksWorldItem;

    /// <summary>One for each of the first puzzles.</summary>
    [Authored] private MeshRenderer[] progressLights = [];
    [Authored] private Material notDoneMat, doneMat;
    [Authored] private OneShotEffect pooledPoofParticle;
    [Authored] private PushableButton nextPuzzleButton, playButton;

    /// <summary>Brings the buttons out.</summary>
    [Authored] private ClipPlayer buttonAnimator;
    [Authored] private float timeToSuccess = 2f;

    private readonly List<SceneObject> objectsToClean = [];
    private readonly List<WaterWheelController> objectsToWatch = [];
    private bool currentlyPlaying;
    private Routine confirmation;

    protected override void OnStarted()
    {
        if (shrinePuzzlesCompleted) buttonAnimator.Play();
        else LightUp(currentPuzzle);
        Build((shrinePuzzlesCompleted ? funPuzzles : shrinePuzzles)[currentPuzzle]);
    }

    protected override void OnEnabled()
    {
        nextPuzzleButton.OnButtonPushed += NextPushed;
        playButton.OnButtonPushed += PlayPushed;
    }

    protected override void OnDisabled()
    {
        nextPuzzleButton.OnButtonPushed -= NextPushed;
        playButton.OnButtonPushed -= PlayPushed;
        cancelConfirmation();
    }

    protected override void OnFrame()
    {
        // The check below starts from true, so a puzzle without wheels would otherwise count as
        // solved at once.
        if (objectsToWatch.Count == 0) return;

        bool allWheelsSpinning = true;
        foreach (var wheel in objectsToWatch) allWheelsSpinning &= wheel.Activated;
        // Whether the wait is already on decides what happens: it starts once, not anew in each
        // frame, and is broken off as soon as one wheel gets too slow.
        bool isWaiting = confirmation is { IsRunning: true };
        if (allWheelsSpinning && !isWaiting) waitForConfirmation();
        else if (!allWheelsSpinning && isWaiting) cancelConfirmation();
    }

    public void waitForConfirmation() => confirmation = Start(Confirm());

    public void cancelConfirmation()
    {
        Stop(confirmation);
        // Takes back the light that Confirm lit in advance.
        if (!shrinePuzzlesCompleted) LightUp(currentPuzzle);
    }

    private IEnumerator Confirm()
    {
        // The light comes on before the puzzle is solved: with currentPuzzle 1, lights 0 and 1
        // show done during the wait.
        if (!shrinePuzzlesCompleted) LightUp(currentPuzzle + 1);
        yield return Wait.Seconds(timeToSuccess);

        currentPuzzle++;
        if (!shrinePuzzlesCompleted && currentPuzzle < shrinePuzzles.Length)
        {
            Change(shrinePuzzles[currentPuzzle]);
            yield break;
        }
        if (!shrinePuzzlesCompleted)
        {
            shrinePuzzlesCompleted = true;
            // From here on the index means funPuzzles, so it begins again at 0.
            currentPuzzle = 0;
            waterworksWorldItem.Report(WorldEvents.ACTIVATED);
            buttonAnimator.Play();
        }
        ChangeToFunPuzzle();
    }

    private void PlayPushed(PushableButton button)
    {
        currentlyPlaying = true;
        Change(goofingAround);
    }

    /// <summary>After free play the same one comes back.</summary>
    private void NextPushed(PushableButton button)
    {
        if (!currentlyPlaying) currentPuzzle++;
        ChangeToFunPuzzle();
    }

    private void ChangeToFunPuzzle()
    {
        currentlyPlaying = false;
        // Callers may have counted one past the end; with 3 puzzles, 3 becomes 0.
        currentPuzzle %= funPuzzles.Length;
        Change(funPuzzles[currentPuzzle]);
    }

    private void Change(waterworksPuzzle next)
    {
        foreach (var piece in objectsToClean)
        {
            OneShotEffectManager.Instance.PlayEffect(pooledPoofParticle, piece.Transform.Position, Quaternion.Identity, mute: false);
            Destroy(piece);
        }
        Build(next);
    }

    private void Build(waterworksPuzzle puzzle)
    {
        objectsToClean.Clear();
        objectsToWatch.Clear();
        foreach (var spawner in puzzle.waterwheelSpawners)
        {
            objectsToClean.Add(spawner.SpawnObject());
            // Only wheels are watched; pipes are just kept for the clean-up.
            objectsToWatch.Add(objectsToClean[^1].Get<WaterWheelController>());
        }
        foreach (var spawner in puzzle.pipeSpawners) objectsToClean.Add(spawner.SpawnObject());
        // Confirm itself gets here through Change, but has nothing left to do after that call, so
        // it loses nothing by being stopped.
        Stop(confirmation); // it was about the wheels before
    }

    private void LightUp(int count)
    {
        // The count is a number of lights, not an index: 0 shows them all as not done.
        for (int i = 0; i < progressLights.Length; i++) progressLights[i].SharedMaterial = i < count ? doneMat : notDoneMat;
    }
}
