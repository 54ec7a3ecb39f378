using System.Collections;
using QuillfenVR;
using QuillfenVR.SceneManagement;

/// <summary>A shelf of tools out of thin air: close both empty hands side by side, and pull them apart.</summary>
public class GestureToolSelector : Component
{
    // Set in the template. Metres between the hands: to begin, and until the shelf is there.
    [Authored] private float minHandDistance = 0.1f, shelfDistance = 0.6f;

    /// <summary>Drawn between the hands; a metre long, and so wide in the end.</summary>
    [Authored] private Transform toolPaintLine;
    [Authored] private float baseLineWidth = 0.1f;

    /// <summary>The shelf, what stands on it, and the button that sends it away.</summary>
    [Authored] private Transform toolRepObj;
    [Authored] private PickupableItemCollectionZone shelfCollectionZone;
    [Authored] private PushableButton destroyShelfButton;
    [Authored] private ParticleSystem poofParticle;

    // They go with the shelf, and come back where they stood on it.
    private readonly List<(PickupableItem item, Vector3 position, Quaternion rotation)> hiddenItems = [];
    private InteractionHandController startingHand;

    protected override void OnEnabled()
    {
        foreach (var hand in Rig.Hands) hand.InteractionHandController.OnGrabFailure += HandClosed;
        destroyShelfButton.OnButtonPushed += DestroyShelf;
    }

    protected override void OnDisabled()
    {
        foreach (var hand in Rig ? Rig.Hands : [])
            if (hand) hand.InteractionHandController.OnGrabFailure -= HandClosed;
        destroyShelfButton.OnButtonPushed -= DestroyShelf;
        startingHand = null;
    }

    private void HandClosed(InteractionHandController hand)
    {
        if (startingHand == null) WaitForOther(hand);
        else if (hand != startingHand && Vector3.Distance(hand.Transform.Position, startingHand.Transform.Position) < minHandDistance)
        {
            StopRoutines();
            Start(Draw(startingHand, hand));
        }
    }

    private void WaitForOther(InteractionHandController hand)
    {
        StopRoutines();
        startingHand = hand;
        if (hand != null) Start(WaitForRelease(hand));
    }

    private IEnumerator WaitForRelease(InteractionHandController hand)
    {
        while (hand.IsGrabInputButton()) yield return null;
        startingHand = null;
    }

    private IEnumerator Draw(InteractionHandController first, InteractionHandController second)
    {
        toolPaintLine.SceneObject.SetActive(true);
        try
        {
            while (first.IsGrabInputButton() && second.IsGrabInputButton())
            {
                var (from, to) = (first.Transform.Position, second.Transform.Position);
                float distance = Vector3.Distance(from, to);
                float width = baseLineWidth * Maths.Clamp01(distance / shelfDistance);
                toolPaintLine.SetPose(from, Quaternion.LookRotation(to - from, Vector3.Up));
                toolPaintLine.LocalScale = new(width, width, distance);
                if (distance >= shelfDistance)
                {
                    PlaceToolShelf(from, to);
                    startingHand = null;
                    yield break;
                }
                yield return null;
            }
        }
        finally
        {
            if (toolPaintLine) toolPaintLine.SceneObject.SetActive(false);
        }
        // Whichever hand is still closed can begin anew.
        WaitForOther(first.IsGrabInputButton() ? first : second.IsGrabInputButton() ? second : null);
    }

    /// <summary>Between two hands, with its front to the player.</summary>
    public void PlaceToolShelf(Vector3 first, Vector3 second)
    {
        var middle = Vector3.Lerp(first, second, 0.5f);
        toolRepObj.SetPose(middle, Quaternion.LookRotation(MathUtils.SetY(middle - Rig.CameraTransform.Position, 0f), Vector3.Up));
        toolRepObj.SceneObject.SetActive(true);
        foreach (var (item, position, rotation) in hiddenItems)
        {
            if (!item) continue;

            item.Transform.SetParent(this.GetTransientSceneRoot()); // the guest may be in another place by now
            item.Transform.SetPose(toolRepObj.ToWorldPoint(position), toolRepObj.Rotation * rotation);
            item.SceneObject.SetActive(true);
        }
        hiddenItems.Clear();
        BringTools();
    }

    /// <summary>Those that the guest has left somewhere stay there, also the next day: a second one would come with each new shelf.</summary>
    private void BringTools()
    {
        var things = World.Current.Scenes.FindAll<PickupableItem>(includeInactive: true);
        foreach (var place in toolRepObj.AllBelow<AttachPoint>())
            if (place.ChildPrefabs is [{ Template: var tool }]
                && !Array.Exists(things, t => t.SceneObject.Template == tool)
                && !PlacesToCome.Have(tool))
            {
                place.RefillIfEmpty(immediate: true, playAudio: false);
            }
    }

    private void DestroyShelf(PushableButton button) => KillToolshelf();

    public void KillToolshelf()
    {
        foreach (var item in shelfCollectionZone.CollectionList)
            if (!AttachItem.IsItemAttachedToParent(item.WorldItem)) // what hangs on the shelf is part of it
                hiddenItems.Add((item, toolRepObj.ToLocalPoint(item.Transform.Position), toolRepObj.Rotation.Inverse * item.Transform.Rotation));
        foreach (var (item, _, _) in hiddenItems) item.WorldItem.PutAside();
        toolRepObj.SceneObject.SetActive(false);
        poofParticle.Transform.Position = toolRepObj.Position;
        poofParticle.Play();
    }
}
