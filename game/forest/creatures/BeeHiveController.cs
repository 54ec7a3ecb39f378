/*
 * Shows bees as interested for as long as a request stands in beeInterestLens. Each hand has its
 * own request, added when it grabs something liked and removed when it lets go; one more is added
 * after a liked meal or drink and removed by a timer. The lens passes its result to the animator
 * through Lens_OnEvaluate. Nibbling at food in edibleZone runs beside this and leaves the lens
 * alone.
 */
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>Bees that swarm out for who holds something sweet, or has just had some, and nibble at what is put before them.</summary>
public class BeeHiveController : Component
{
    private static readonly int BeeInterested = Animator.Hash("BeeInterested");

    [Authored] private Animator animator;

    /// <summary>Kinds that they like, and those that they nibble at.</summary>
    [Authored] private List<WorldItemData> interestDatas = [], requiredEdibles = [];
    [Authored] private EdibleItemCollectionZone edibleZone;
    [Authored] private AudioSourceHelper beeSourceHelper;
    [Authored] private SoundClip takeBiteClip;
    [Authored] private float beeInterestAfterEatingTime = 3f;

    /// <summary>
    /// One true request is enough, so a hand that lets go doesn't send the bees off while the other
    /// still holds something sweet.
    /// </summary>
    private readonly LensManager<bool> beeInterestLens = new(static requests => LensUtils.AnyTrue(requests));
    private readonly Dictionary<InteractionHandController, LensRequest<bool>> handToInterestRequestMap = [];
    private LensRequest<bool> postEatInterestRequest;
    private MouthController mouthController;

    protected override void OnCreated()
    {
        // All meals share this one request, so a second meal prolongs the interest and a single
        // removal ends it.
        postEatInterestRequest = new(this, true);
        mouthController = Rig.Head.Mouth;
    }

    protected override void OnEnabled()
    {
        foreach (var hand in Rig.Hands)
        {
            var interactController = hand.InteractionHandController;
            // Entered before the hand's events are subscribed to, since both handlers look the
            // hand up here and would throw if it were missing.
            handToInterestRequestMap[interactController] = new(this, true);
            interactController.OnGrabSuccess += Hand_OnGrabSuccess;
            interactController.OnReleasedGrabbable += Hand_OnReleasedGrabbable;
        }
        edibleZone.OnPropertyItemEntered += EdibleZone_OnPropertyItemEntered;
        mouthController.OnEdibleItemConsumed += Mouth_OnEdibleItemConsumed;
        mouthController.OnFluidConsumed += Mouth_OnFluidConsumed;
        // Subscribed before the held items are looked at, so that a request they add can reach the
        // animator.
        beeInterestLens.OnEvaluate += Lens_OnEvaluate;

        // Sweets may come from elsewhere.
        foreach (var hand in handToInterestRequestMap.Keys)
            if (hand.CurrGrabbedItem is { } held) Hand_OnGrabSuccess(hand, held);
    }

    protected override void OnDisabled()
    {
        foreach (var hand in handToInterestRequestMap.Keys)
        {
            hand.OnGrabSuccess -= Hand_OnGrabSuccess;
            hand.OnReleasedGrabbable -= Hand_OnReleasedGrabbable;
        }
        handToInterestRequestMap.Clear();
        edibleZone.OnPropertyItemEntered -= EdibleZone_OnPropertyItemEntered;
        if (mouthController)
        {
            mouthController.OnEdibleItemConsumed -= Mouth_OnEdibleItemConsumed;
            mouthController.OnFluidConsumed -= Mouth_OnFluidConsumed;
        }
        // Cleared while Lens_OnEvaluate is still subscribed, so that a change this brings about
        // can still reach the animator.
        beeInterestLens.ClearRequests();
        beeInterestLens.OnEvaluate -= Lens_OnEvaluate;
    }

    private void Lens_OnEvaluate(bool isInterested) => animator.SetBool(BeeInterested, isInterested);

    // ---- hands ----
    private void Hand_OnGrabSuccess(InteractionHandController hand, GrabbableItem item)
    {
        if (IsLiked(item.WorldItem)) beeInterestLens.AddRequest(handToInterestRequestMap[hand]);
    }

    /// <summary>What it was filled with may be gone by now.</summary>
    private void Hand_OnReleasedGrabbable(InteractionHandController hand, GrabbableItem item) => beeInterestLens.RemoveRequest(handToInterestRequestMap[hand]);

    /// <summary>
    /// A vessel is judged by the fluid that makes up most of it at the moment of the grab. What is
    /// poured in later counts from the next grab on.
    /// </summary>
    private bool IsLiked(WorldItem item) =>
        interestDatas.Contains(item.Data) || (item.Get<FluidContainerController>() is { } vessel && interestDatas.Contains(vessel.CurrMajorityFluidData));

    // ---- mouths ----
    private void Mouth_OnEdibleItemConsumed(EdibleItem food)
    {
        var (kind, contents) = (food.WorldItem.Data, food.WorldItem.GetPropertyItem<ContentsItem>());
        // Wider than the test for hands: a kind that is considered as a liked one will do, and so
        // will food that contains one.
        if (interestDatas.Exists(liked => kind.IsConsideredAs(liked) || (contents != null && contents.DoesContainAllItemsRecursive(liked)))) ComeForAWhile();
    }

    private void Mouth_OnFluidConsumed(WorldItemData fluid)
    {
        if (interestDatas.Contains(fluid)) ComeForAWhile();
    }

    private void ComeForAWhile()
    {
        beeInterestLens.AddRequest(postEatInterestRequest);
        // The time starts anew with each meal. At 3 seconds, meals at 0 and 2 keep the bees until
        // 5, where the old timer would have ended it at 3.
        TimeManager.CancelInvoke(ForgetMeal);
        TimeManager.Invoke(ForgetMeal, beeInterestAfterEatingTime);
    }

    private void ForgetMeal() => beeInterestLens.RemoveRequest(postEatInterestRequest);

    private void EdibleZone_OnPropertyItemEntered(EdibleItem food)
    {
        // This list is separate from interestDatas: food that draws the bees is bitten only if it
        // is here as well. One entry into the zone gives one bite.
        if (!requiredEdibles.Contains(food.WorldItem.Data)) return;

        food.TakeBite(null);
        beeSourceHelper.Play(takeBiteClip);
    }
}
