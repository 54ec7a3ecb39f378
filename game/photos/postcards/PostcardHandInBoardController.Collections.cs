using System.Collections;
using QuillfenVR;
using QuillfenVR.Brain;

/// <summary>Which collection it shows, and what is said about it.</summary>
public partial class PostcardHandInBoardController
{
    private bool HasCurrent => currentCollectionIndex >= 0 && currentCollectionIndex < postcardCollections.Length;
    private PostcardCollection Current => postcardCollections[currentCollectionIndex];

    /// <summary>Shows the current collection to the guest; the last one stays.</summary>
    private float Facing => 360f / postcardCollections.Length * Math.Min(currentCollectionIndex, postcardCollections.Length - 1);

    /// <summary>Turns the next collection to the guest; none after the last.</summary>
    private void SetupNextCollection(bool rotate)
    {
        if (currentCollectionIndex >= postcardCollections.Length || ++currentCollectionIndex == postcardCollections.Length) return;

        SetupSlots();
        if (rotate) Start(TurnToGuest());
        RepairCurrent();
    }

    private IEnumerator TurnToGuest()
    {
        float angle = Facing;
        try
        {
            hinge.TweenToNormalizedAxisValue(ValueAt(angle), TurnTime, easeCurve: CommonCurves.Overshoot);
            yield return Wait.Seconds(TurnTime + 0.01f);
        }
        finally
        {
            if (hinge) SpinAngle = angle;
        }
        StateChanged();
    }

    private void RepairCurrent()
    {
        if (CompleteCurrentIfAllPostcardsAre())
            Log.Warning($"Collection {currentCollectionIndex} all postcards were complete but the set was not, completing now", SceneObject);
    }

    private void SetupSlots()
    {
        if (currentCollectionIndex < baseMeshes.Length) meshFilter.Mesh = baseMeshes[currentCollectionIndex];
        if (currentCollectionIndex < lodMeshes.Length)
            for (int i = 0; i < lodMeshFilters.Length; i++) lodMeshFilters[i].Mesh = lodMeshes[currentCollectionIndex].meshes[i];
        if (currentCollectionIndex < requestLabels.Length) requestLabels[currentCollectionIndex].Value = request;
        if (currentCollectionIndex >= postcardSlots.Length) return;

        var (slots, cards) = (postcardSlots[currentCollectionIndex], Current.PostcardDatas);
        for (int i = 0; i < slots.Length; i++)
        {
            slots[i].SceneObject.SetActive(i < cards.Length);
            slots[i].Setup(i < cards.Length ? cards[i] : null);
        }
    }

    /// <returns>Whether this was news.</returns>
    private bool CompleteCurrentIfAllPostcardsAre()
    {
        if (!HasCurrent || Current.GoalData.IsComplete || !Current.AreAllPostcardGoalsCompleted) return false;

        GoalManager.Instance.CompleteGoal(Current.GoalData);
        return true;
    }

    /// <param name="turns">To the collection that is next, if it is another one. Otherwise the board stays as it was left.</param>
    private void FastForwardToFirstUncompleteSet(bool turns)
    {
        if (CompleteCurrentIfAllPostcardsAre())
            Log.Warning($"All postcards in collection {currentCollectionIndex} were completed, but the goal for the set was not. Completing now.", SceneObject);
        int before = currentCollectionIndex;
        while (HasCurrent && Current.IsMemoryGiven) SetupNextCollection(rotate: false);
        if (turns && currentCollectionIndex != before) SpinAngle = Facing;
    }

    private void MemoryCompletionLoggedInWatch(GoalData goal)
    {
        foreach (var collection in postcardCollections)
            if (collection.GoalData == goal) SetupNextCollection(rotate: true);
    }

    /// <summary>Has the board's host say what they think of the postcard that was completed last.</summary>
    /// <returns>Whether there is a host, and something to say; the effect completes once it is said.</returns>
    public bool PlaySuccessVO(BrainEffectInstance requestingEffect)
    {
        if (!postcardBot) postcardBot = UniqueObjectManager.Instance.GetComponentByUniqueObjectData<Bot>(botUniqueObjectData);
        if (!postcardBot || MostRecentCompletion == null) return false;

        postcardBot.PlayBotAction(requestingEffect, MostRecentCompletion.SuccessVO);
        return true;
    }
}
