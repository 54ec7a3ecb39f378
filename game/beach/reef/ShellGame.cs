using QuillfenVR;
using QuillfenVR.Audio;
using QuillfenVR.SceneManagement;

/// <summary>Three shells, one key, and ever quicker swaps. Whoever points out the right one keeps the key, and there is no other game while it is about.</summary>
/// <remarks>Here: who plays, and where the shells belong. How a game goes stands beside it.</remarks>
public partial class ShellGame : Component
{
    [Authored] private BodyPartItemCollectionZone startGameTrigger;

    // Three places each: to rest, to be mixed, and to choose from.
    [Authored] private Transform[] restingPositions = [], gamePositions = [], choicePositions = [];
    [Authored] private BaseTemplateSpawner[] shellSpawners = [];
    [Authored] private int timesToShuffle = 15;
    [Authored] private SoundClip correctSound, incorrectSound, switchSound;

    /// <summary>The shells by their places. The first is the one that gets the key.</summary>
    private OpeningShell[] shells = [];

    /// <summary>Of the places, too: by them a saved game knows what lay there.</summary>
    private string[] names = [];
    private Routine gameRoutine;
    private bool pickedKey;

    protected override void OnCreated()
    {
        shells = Array.ConvertAll(shellSpawners, static s => s.LastSpawnedObject.Get<OpeningShell>());
        names = Array.ConvertAll(shells, static s => s.Name);
    }

    protected override void OnEnabled()
    {
        startGameTrigger.OnHandEntered += HandEntered;
        Cleanup();
        if (pickedKey && !IsKeyThere) shells[0].SpawnContents(); // it was lost
    }

    protected override void OnDisabled()
    {
        startGameTrigger.OnHandEntered -= HandEntered;
        Cleanup();
    }

    private bool IsKeyThere => PlaceMemory.IsThere(shells[0].ContentsTemplate, GetAbove<ScenePlace>());

    private void HandEntered(BodyPartItem hand)
    {
        if (!IsKeyThere) Begin();
    }

    private void Begin()
    {
        if (gameRoutine is null && !pickedKey) gameRoutine = Start(RunGameAsync()).WaitForGuest();
    }

    /// <summary>Everything back to where it rests, in the middle of a game, too.</summary>
    private void Cleanup()
    {
        if (gameRoutine is not null)
        {
            var game = gameRoutine;
            gameRoutine = null;
            for (int i = 0; i < shells.Length; i++)
            {
                shells[i].SceneObject.Name = names[i];
                shells[i].Transform.StopTweens();
                shells[i].Transform.MatchPositionAndRotation(restingPositions[i]);
                shells[i].SetHoverEffect(false);
                if (!pickedKey) shells[i].ClearContents(); // nobody finds it without having won
                shells[i].SetContentsLocked(false);
                shells[i].StopForceClosed();
            }
            Stop(game);
        }
    }

    private void PlaySwitchSound(OpeningShell at, float pitch = 1f) =>
        AudioManager.Instance.Play(switchSound, at.Transform.Position, 1f, SharedRandom.Range(0.8f, 1.1f) * pitch);

    private static void Move(OpeningShell shell, Transform to, float seconds)
    {
        shell.Transform.MoveTo(to.Position, seconds).Ease(Easing.QuadInOut);
        shell.Transform.TurnTo(to.Rotation, seconds).Ease(Easing.QuadInOut);
    }
}
