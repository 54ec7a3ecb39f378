using System.Collections;
using QuillfenVR.SceneManagement;

namespace QuillfenVR;

/// <summary>A row of items as in a vending machine: the front one can be taken, then the others move up and a new one comes at the back.</summary>
public class AutoStockingItemRespawner : Component, IStocksItself
{
    private const string ANIM_BEFORE_RESTOCK = "Before", ANIM_AFTER_RESTOCK = "After";

    /// <summary>Restocks once the item is let go, not once it is far enough away.</summary>
    [Authored] private bool restockOnObjectRelease;
    [Authored] private BaseTemplateSpawner spawner;

    /// <summary>Items in the row.</summary>
    [Authored] private int depth = 3;
    [Authored] private float distanceBetweenItems = 0.5f;
    [Authored] private float tweenDuration = 0.5f;
    [Authored] private Animator _animator;
    [Authored] private AnimationClip _beforeTweenAnimClip, _afterTweenAnimClip;

    private readonly List<PickupableItem> pickupableItems = [];
    private Vector3 frontPlace;

    // A move may be cut short, and goes on from here.
    private bool isMoving, hasFrontLeft;

    public BaseTemplateSpawner GetSpawner => spawner;

    protected override void OnEnabled()
    {
        if (isMoving) Start(MoveGroup());
    }

    protected override void OnStarted()
    {
        var (front, step) = (spawner.Transform.Position, spawner.Transform.Forward * distanceBetweenItems);
        for (int i = 0; i < depth; i++)
        {
            spawner.Transform.Position = front - (step * i);
            AddItem();
        }
        spawner.Transform.Position = front - (step * depth);
        OfferFrontItem();
    }

    protected override void OnFrame()
    {
        if (!isMoving && pickupableItems.Count > 0 && pickupableItems[0] == null) MoveGroupForward(); // it ended where it stood
    }

    /// <summary>The guest wants to find what they have filled or unwrapped.</summary>
    bool IStocksItself.ComesAnew(WorldItem item) => item.Get<FluidContainerController>() is not { FluidFullPercent: > 0f }
        && !Array.Exists(item.AllBelow<AttachPoint>(includeInactive: true), static p => p is { InitialChildCount: > 0, HasWoken: true, HasChildren: false });

    private void AddItem()
    {
        var item = spawner.SpawnObject().Get<PickupableItem>();
        item.Enabled = false;
        item.Rigidbody.IsKinematic = true;
        item.Transform.SetParent(Transform); // until it is taken
        pickupableItems.Add(item);
        ItemRetrievalManager.Instance?.NoteRenewal(item.SceneObject);
    }

    private void OfferFrontItem()
    {
        pickupableItems[0].Enabled = true;
        pickupableItems[0].OnGrabbed += FrontItem_OnGrabbed;
    }

    private void FrontItem_OnGrabbed(GrabbableItem item, InteractionHandController hand)
    {
        if (isMoving) Log.Warning("Tried to move group forward again too soon", this);
        else MoveGroupForward();
    }

    /// <summary>For whoever takes the front item by other means than a hand.</summary>
    public void MoveGroupForward()
    {
        if (isMoving) return;

        isMoving = true;
        pickupableItems[0].OnGrabbed -= FrontItem_OnGrabbed;
        frontPlace = pickupableItems[0].Transform.Position;
        Start(MoveGroup());
    }

    private IEnumerator MoveGroup()
    {
        if (!hasFrontLeft)
        {
            while (IsStillThere(pickupableItems[0], frontPlace)) yield return null;

            if (pickupableItems[0].Alive is { } taken && taken.Transform.Parent == Transform) taken.Transform.SetParent(this.GetTransientSceneRoot());
            pickupableItems.RemoveAt(0);
            AddItem();
            pickupableItems[^1].Rigidbody.SparesLoose = true; // or it would sweep into the row what somebody put behind it
            hasFrontLeft = true;
        }
        yield return SlideForward();

        pickupableItems[^1].Alive?.Rigidbody.SparesLoose = false;
        isMoving = hasFrontLeft = false;
        OfferFrontItem();
    }

    /// <summary>The spawner stands behind the last one.</summary>
    private Vector3 PlaceOf(int item) => spawner.Transform.Position + (spawner.Transform.Forward * (distanceBetweenItems * (depth - item)));

    private bool IsStillThere(PickupableItem item, Vector3 place)
    {
        if (item == null) return false;
        if (restockOnObjectRelease) return item.IsCurrInHand || item.WorldItem.GetPropertyItem<AttachItem>() is { IsAttached: true };

        return Vector3.Distance(item.Transform.Position, place) < 2f * distanceBetweenItems;
    }

    private IEnumerator SlideForward()
    {
        if (_animator != null)
        {
            _animator.Play(ANIM_BEFORE_RESTOCK);
            yield return Wait.Seconds(_beforeTweenAnimClip.Length);
        }
        Vector3[] from = [.. pickupableItems.Select(static i => i.Transform.Position)];
        float start = Time.Now;
        for (float progress = 0f; progress < 1f;)
        {
            progress = Maths.Clamp01((Time.Now - start) / tweenDuration);
            for (int i = 0; i < from.Length; i++)
                if (pickupableItems[i] != null) pickupableItems[i].Transform.Position = Vector3.Lerp(from[i], PlaceOf(i), progress);
            yield return null;
        }
        if (_animator != null) _animator.Play(ANIM_AFTER_RESTOCK);
    }
}
