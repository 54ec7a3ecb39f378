/*
 * Builds one row for each breed and marks it by the breed's goal. OnCreated spawns the rows in the
 * order of fishBreeds, so a row and its breed share an index. While enabled it listens to the
 * player's hands, and the first grab of a listed breed goes through SetFishCaught, which marks the
 * row, plays a sound and completes the goal.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Lists the breeds of fish and what they eat, and marks those that were caught.</summary>
public class FishInfoBoardController : Component
{
    [Authored] private Transform rowRoot;

    /// <summary>Metres.</summary>
    [Authored] private float rowSpacing = 0.1f;
    [Authored] private FishInfoBoardRowController rowTemplate;
    [Authored] private AudioSourceHelper catchAudio;

    /// <summary>The breeds from top to bottom.</summary>
    [Authored] private List<FishBreedData> fishBreeds = [];

    private FishInfoBoardRowController[] rows;

    protected override void OnCreated()
    {
        rows = new FishInfoBoardRowController[fishBreeds.Count];
        for (int i = 0; i < rows.Length; i++)
        {
            rows[i] = SpawnUtils.SpawnFromTemplate(rowTemplate, parent: rowRoot);
            rows[i].SceneObject.Name = $"Row_{i}";
            (rows[i].Transform.LocalPosition, rows[i].Transform.LocalRotation, rows[i].Transform.LocalScale) =
                (new Vector3(0f, -rowSpacing * i, 0f), Quaternion.Identity, Vector3.One);
            rows[i].SetFishBreed(fishBreeds[i]);
            // The goals remember earlier catches, so a newly made board shows them too.
            rows[i].SetCaught(GoalManager.Instance.IsGoalCompleted(fishBreeds[i].CaughtSubgoal));
        }
    }

    protected override void OnEnabled()
    {
        foreach (var hand in Rig.Hands) hand.InteractionHandController.OnGrabSuccess += Hand_OnGrabSuccess;
    }

    protected override void OnDisabled()
    {
        if (!QuillfenVRStorage.Instance) return;

        foreach (var hand in Rig.Hands) hand.InteractionHandController.OnGrabSuccess -= Hand_OnGrabSuccess;
    }

    // The first of each breed.
    private void Hand_OnGrabSuccess(InteractionHandController hand, GrabbableItem item)
    {
        // Breeds are told apart by the full name in the item's data, so a breed's FullName has to
        // equal it exactly.
        if (item.TryGet(out FishController _)
            && fishBreeds.Find(b => b.FullName == item.WorldItem.Data.ItemFullName) is { } breed
            && !GoalManager.Instance.IsGoalCompleted(breed.CaughtSubgoal))
        {
            SetFishCaught(breed, true);
        }
    }

    /// <summary>A catch counts for good; only its mark can be taken away.</summary>
    public void SetFishCaught(FishBreedData fishBreed, bool caught)
    {
        int row = fishBreeds.IndexOf(fishBreed);
        if (row < 0) return;

        rows[row].SetCaught(caught);
        if (!caught) return;

        catchAudio.Play();
        // Once completed, the goal keeps Hand_OnGrabSuccess from counting the same breed again.
        GoalManager.Instance.CompleteGoal(fishBreed.CaughtSubgoal);
    }
}
