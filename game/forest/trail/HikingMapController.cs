using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A map with places for pins. It is glad when each is where it belongs.</summary>
[Order(Wake = OrderAttribute.Spawners)] // before the makers of its places, which are gone in the next frame: the trail may take several to wake
public class HikingMapController : Component
{
    /// <summary>Each has a place for a pin, or makes one.</summary>
    [Authored] private SceneObject[] attachPoints = [];
    [Authored] private GoalData goalToCompleteOnAllCorrectPinsAttached;
    [Authored] private SoundClip clipToPlayOnAllSuccess;

    private HikingMapPinAttachPoint[] pinAttachPoints;
    private bool hasPlayedSuccessClip;

    /// <summary>A place that has none for a pin can't be right, nor wrong.</summary>
    public bool CheckAllPinsCorrect => Array.TrueForAll(pinAttachPoints, static p => p == null || p.IsCorrectPinAttached);

    protected override void OnCreated()
    {
        pinAttachPoints = new HikingMapPinAttachPoint[attachPoints.Length];
        for (int i = 0; i < attachPoints.Length; i++)
        {
            pinAttachPoints[i] = FindPoint(attachPoints[i]);
            if (pinAttachPoints[i] != null) pinAttachPoints[i].OnCorrectPinAttached += CorrectPinAttached;
            else Log.Error("HikingMapController: attachPoints must have a HikingMapPinAttachPoint component. Talk to Hobb for help.", this);
        }
    }

    private static HikingMapPinAttachPoint FindPoint(SceneObject place)
    {
        if (!place.TryGet(out HikingMapPinAttachPointPrefabIniter maker)) return place.Get<HikingMapPinAttachPoint>();

        // Its own turn comes later.
        if (maker.LastSpawned == null && place.TryGet(out ComponentTemplateSpawner spawner)) spawner.SpawnObject();
        return maker.LastSpawned;
    }

    private void CorrectPinAttached(HikingMapPinAttachPoint point)
    {
        if (!CheckAllPinsCorrect) return;

        GoalManager.Instance.CompleteGoal(goalToCompleteOnAllCorrectPinsAttached);
        if (!hasPlayedSuccessClip) this.PlayHere(clipToPlayOnAllSuccess);
        hasPlayedSuccessClip = true;
    }
}
