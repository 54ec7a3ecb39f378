/*
 * Lets a press on one page of a book add a like to the post on the opposite page. Items in
 * likeButtonZone and the trigger of the holding hand both lead to PressLikeButton, which finds the
 * post through bookContent.OppositeContent and calls AddLike. After a press, ResetLikeButton has
 * to come before the next one can count. The post keeps the number, writes it to its label and
 * plays a short pop with a sound.
 */
using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A button on a page. Whatever presses it likes what stands on the other page, and so does the trigger of the hand that holds the book.</summary>
public class BookSocialMediaInteractionController : Component, IWorksByTrigger
{
    private const float HalfOpen = 0.5f;

    [Authored] private float likeButtonPressedScale = 0.25f, likeButtonPressCooldown = 0.2f;
    [Authored] private BookContentController bookContent;
    [Authored] private Transform likeButtonLogic;
    [Authored] private BaseCollectionZone likeButtonZone;

    private bool isLikeButtonDown;
    private float lastLikeButtonPressTime = float.NegativeInfinity;

    public BookContentController BookContent => bookContent;

    protected override void OnEnabled()
    {
        likeButtonZone.OnItemEnterTrigger += Zone_OnItemEntered;
        likeButtonZone.OnItemExitTrigger += Zone_OnItemExited;
    }

    protected override void OnDisabled()
    {
        likeButtonZone.OnItemEnterTrigger -= Zone_OnItemEntered;
        likeButtonZone.OnItemExitTrigger -= Zone_OnItemExited;
        // Once unsubscribed, the button hears of no exit, and would otherwise stay down.
        ResetLikeButton();
    }

    protected override void OnFrame()
    {
        // The pattern fails on a null Book or item too, so the hand is read only while the book is
        // held and more than half open.
        if (bookContent.Book is not { Openness: > HalfOpen, PickupableItem: { IsCurrInHand: true } book }) return;

        if (book.CurrInteractableHand.IsTriggerInputButtonDown()) PressLikeButton();
        else if (book.CurrInteractableHand.IsTriggerInputButtonUp()) ResetLikeButton();
    }

    private void Zone_OnItemEntered(PhysicsItem item, BaseCollectionZone zone)
    {
        // Only the first item presses: a second one beside it makes the count 2 and adds no like.
        // The button comes up when the last has left.
        if (zone.ActivePhysicsItemsTriggerInfo.Count == 1) PressLikeButton();
    }

    private void Zone_OnItemExited(PhysicsItem item, BaseCollectionZone zone)
    {
        if (!zone.DoesContainAnyActivePhysicsItems) ResetLikeButton();
    }

    public void PressLikeButton()
    {
        // A button held down counts once. With a cooldown of 0.2, a press at 1.0 also rules out
        // one at 1.15, even if the button came up in between.
        if (isLikeButtonDown || Time.Now - lastLikeButtonPressTime <= likeButtonPressCooldown) return;

        (isLikeButtonDown, lastLikeButtonPressTime) = (true, Time.Now);
        likeButtonLogic.LocalScale = new Vector3(1f, 1f, likeButtonPressedScale);
        // Without a post opposite the button still goes down, but nothing is counted.
        if (bookContent.OppositeContent.Alive is { } opposite && opposite.TryGet(out BookSocialMediaPostController post)) post.AddLike();
    }

    public void ResetLikeButton()
    {
        isLikeButtonDown = false;
        likeButtonLogic.LocalScale = Vector3.One;
    }
}

/// <summary>A picture that counts who likes it, until the place is left.</summary>
public class BookSocialMediaPostController : Component
{
    [Authored] private float likesPopFactor = 1.5f, likesPopDuration = 0.25f;
    [Authored] private BookContentController bookContent;
    [Authored] private Text likesText;
    [Authored] private Transform likesPopPivot;
    [Authored] private AudioSourceHelper audioSource;
    [Authored] private SoundClip likeClip;

    private int numLikes;
    private Routine popping;

    public BookContentController BookContent => bookContent;

    protected override void OnEnabled() => FetchPost();
    public void FetchPost() => SetNumLikes(0);

    /// <summary>
    /// Sets the field inside the string, so number and label change together.
    /// </summary>
    public void SetNumLikes(int likes) => likesText.Value = $"{numLikes = likes}";

    public void AddLike()
    {
        SetNumLikes(numLikes + 1);
        // Two routines would set the same scale against each other, so a quick second like ends
        // the first pop and starts its own.
        popping?.Stop();
        popping = Start(Pop());
    }

    private IEnumerator Pop()
    {
        audioSource.Play(likeClip);
        try
        {
            yield return Wait.Over(likesPopDuration, progress =>
            {
                // With a factor of 1.5 this is 1 + 0.5 * arc: 1.5 where the arc gives 1, and the
                // normal size where it gives 0.
                float scale = 1f + ((likesPopFactor - 1f) * CommonCurves.Arc.Evaluate(progress));
                likesPopPivot.LocalScale = new Vector3(scale, scale, 1f);
            });
        }
        finally
        {
            // Brings the normal size back when the pop ends, whatever the last value of the arc
            // was.
            likesPopPivot.LocalScale = Vector3.One;
        }
    }
}
