/*
 * Runs a card game in four states, each with a page of its own. Title waits for the stick to be
 * pushed up, Matching deals cards until a liked one wins the draw, Matched announces it and waits
 * for another push, and Finished stays until the component is disabled. The match field carries
 * the chosen data from Matching to Matched, and activeCard is the one card out of the pool.
 * Enabling starts over at Title; disabling stops the states, then returns the card and the blur
 * target.
 */
using System.Collections;
using QuillfenVR;

/// <summary>Where waffles meet people: push a card to the right if you like it. Who likes you back comes to your place, as a waffle.</summary>
public class Vurovu_Manager : Component
{
    /// <summary>
    /// The stick has to come back within AtRest of its centre before a new card can be dragged.
    /// MatchChance counts for liked cards alone: one in ten.
    /// </summary>
    private const float PushedUp = 0.9f, AtRest = 0.05f, MatchChance = 0.1f;

    [Authored] private Camera _camera;
    [Authored] private Vurovu_MatchData[] matchDatas = [];
    [Authored] private SceneObject titlePage, matchingPage, matchedPage, finishedPage;

    /// <summary>They breathe: so much larger, in so many seconds.</summary>
    [Authored] private Transform beginButton, matchedButton;
    [Authored] private float buttonTweenScale = 1.02f, buttonTweenTime = 0.3f;

    [Authored] private Vurovu_Card cardPrefab;

    /// <summary>How far a card goes with the stick, and how it leans on its way.</summary>
    [Authored] private float cardMoveDist = 5f, cardMaxLeanAngle = 15f, cardLeanStrength = 5f;

    /// <summary>How far the stick has to be pushed to decide.</summary>
    [Authored] private float matchThreshold = 0.95f;

    // The matched one stands before what was on the screen, blurred.
    [Authored] private Material blurMat;
    [Authored] private Picture blurredBackgroundRenderer;
    [Authored] private SpriteRenderer matchedSpriteRenderer;
    [Authored] private Text matchedText;

    /// <summary>
    /// Works as a queue: cards are dealt from the front and go back to the end. It needs at least
    /// one entry in matchDatas, or dealing fails on index 0.
    /// </summary>
    private readonly List<Vurovu_Card> cardPool = [];
    private SimpleStateMachine<VurovuState> stateMachine;
    private Vurovu_Card activeCard;
    private Vurovu_MatchData match;
    private RenderTarget blurRT;

    protected override void OnCreated()
    {
        stateMachine = new(this);
        stateMachine.RegisterState(VurovuState.Title, State_Title);
        stateMachine.RegisterState(VurovuState.Matching, State_Matching);
        stateMachine.RegisterState(VurovuState.Matched, State_Matched);
        stateMachine.RegisterState(VurovuState.Finished, State_Finished);
        // The template itself stays hidden; its copies share its parent.
        cardPrefab.SceneObject.SetActive(false);
        foreach (var data in matchDatas)
        {
            // Comes before SetMatchData, which reads the name out of itemData.
            data.itemData = WorldItemData.GetWorldItemDataOfPrefab(data.prefab);
            var card = cardPrefab.Copy(cardPrefab.Transform.Parent);
            card.SetMatchData(data);
            cardPool.Add(card);
        }
    }

    protected override void OnEnabled()
    {
        stateMachine.ChangeState(VurovuState.Title);
        stateMachine.Run();
    }

    protected override void OnDisabled()
    {
        // The states stop first, so that none goes on dragging a card that has been put back. A
        // card is out only during Matching, hence the check.
        stateMachine.Stop();
        if (activeCard) PutCardBack();
        ReleaseBlur();
    }

    private void ShowPage(SceneObject page)
    {
        // Expects one of the four pages, and switches off the other three.
        foreach (var one in (ReadOnlySpan<SceneObject>)[titlePage, matchingPage, matchedPage, finishedPage]) one.SetActive(one == page);
    }

    private IEnumerator State_Title()
    {
        ShowPage(titlePage);
        yield return WaitForPushUp(beginButton);
        stateMachine.ChangeState(VurovuState.Matching);
    }

    private IEnumerator WaitForPushUp(Transform button)
    {
        // A pulse that was stopped halfway leaves an odd size, which the next one would build on.
        button.LocalScale = Vector3.One;
        // ScaleBy gets only the difference: 1.02 becomes a growth of 0.02, there and back.
        button.ScaleBy(Vector3.One * (buttonTweenScale - 1f), buttonTweenTime).RepeatForever(pingPong: true);
        try
        {
            while (ConsoleGame.Stick.y <= PushedUp) yield return null;
        }
        finally
        {
            // The pulse has no end of its own, so it is stopped here, after the push or when the
            // iterator is disposed while still waiting.
            button.StopTweens();
        }
    }

    private IEnumerator State_Matching()
    {
        ShowPage(matchingPage);
        // Shuffled once on entering. After that the order holds, so with five cards the other four
        // come by before one returns.
        MathUtils.Shuffle(cardPool);
        while (true)
        {
            yield return SetupNewCard_Async();
            yield return Drag_Async();

            // Drag_Async ends only when x is beyond the threshold on one side, so its sign is
            // enough to tell right from left.
            bool isLiked = ConsoleGame.Stick.x > 0f;
            var data = activeCard.MatchData;
            if (isLiked && SharedRandom.Value < MatchChance)
            {
                // Kept here because PutCardBack clears activeCard, while State_Matched still needs
                // the data.
                match = data;
                // Taken before the state changes, while the matching page is still the one being
                // shown.
                BlurScreen();
                PutCardBack();
                stateMachine.ChangeState(VurovuState.Matched);
                yield break;
            }
            PutCardBack();
        }
    }

    /// <summary>
    /// Takes the front card, lets it grow from nothing and waits for the stick to return to rest.
    /// Without that wait, the push that decided the last card would decide this one too.
    /// </summary>
    private IEnumerator SetupNewCard_Async()
    {
        activeCard = cardPool[0];
        cardPool.RemoveAt(0);
        activeCard.Transform.SetLocalPose(Vector3.Zero, Quaternion.Identity);
        activeCard.Transform.LocalScale = Vector3.Zero;
        activeCard.SceneObject.SetActive(true);
        activeCard.Transform.ScaleTo(1f, 0.2f).Ease(Easing.CubicOut);
        while (ConsoleGame.Stick.Length > AtRest) yield return null;
    }

    /// <summary>The card follows the stick until that is pushed all the way to one side.</summary>
    private IEnumerator Drag_Async()
    {
        Vector2 position = default, movement = default;
        while (true)
        {
            yield return null;
            var stick = ConsoleGame.Stick;
            // The step is what is missing to the stick's place, so the card is exactly there after
            // adding it. With a distance of 5, a stick going from 0.2 to 0.5 moves the card from 1
            // to 2.5, a step of 1.5.
            var step = (stick * cardMoveDist) - position;
            position += step;
            // The lean comes from the angle between this step and the last one, so a change of
            // direction tilts the card and a straight pull does not.
            float lean = MathF.Min(Vector2.SignedAngle(step, movement), cardMaxLeanAngle) * cardLeanStrength;
            activeCard.Transform.SetLocalPose(position, Quaternion.Euler(0f, lean, 0f));
            movement = step;
            if (MathF.Abs(stick.x) > matchThreshold) break;
        }
    }

    /// <summary>
    /// Needs an active card. The growing tween may still run if the choice was quick, so it is
    /// stopped before the card is hidden.
    /// </summary>
    private void PutCardBack()
    {
        activeCard.Transform.StopTweens();
        activeCard.SceneObject.SetActive(false);
        cardPool.Add(activeCard);
        activeCard = null;
    }

    private void BlurScreen()
    {
        // Without a camera target there is nothing to copy; blurRT stays null and ReleaseBlur then
        // does nothing.
        if (_camera.Target == null) return;

        // Borrowed, so it must go back through ReleaseBlur, which both State_Matched and
        // OnDisabled call.
        blurRT = RenderTarget.Borrow(320, 240);
        var steps = new CommandList();
        steps.Copy(_camera.Target, blurRT, blurMat);
        steps.Run();
        blurredBackgroundRenderer.Texture = blurRT;
    }

    private void ReleaseBlur()
    {
        if (blurRT == null) return;

        // The picture lets go of the target before it is given back, so it does not show one that
        // is no longer ours.
        blurredBackgroundRenderer.Texture = null;
        RenderTarget.GiveBack(blurRT);
        blurRT = null;
    }

    private IEnumerator State_Matched()
    {
        ShowPage(matchedPage);
        matchedSpriteRenderer.Sprite = match.waffleSprite;
        matchedText.Value = $"You and {match.itemData.ItemFullName} have liked each other!";
        yield return WaitForPushUp(matchedButton);

        ReleaseBlur();
        ServeWaffle();
        stateMachine.ChangeState(VurovuState.Finished);
    }

    /// <summary>Within the guest's reach, where it waits to be taken.</summary>
    private void ServeWaffle()
    {
        var eyes = Rig.HMDCamera.Transform;
        // The height is taken out of the gaze, so the waffle appears half a unit ahead and a
        // quarter below the eyes even if the guest looks somewhat up or down.
        var ahead = MathUtils.SetY(eyes.Forward, 0f).Normalized;
        SpawnUtils.SpawnFromTemplate(match.prefab, eyes.Position + (ahead * 0.5f) + (Vector3.Down * 0.25f), Quaternion.LookRotation(ahead)).Add<ConvertToWaffleItem>();
    }

    /// <summary>
    /// Leads to no other state; the next OnEnabled begins again at the title.
    /// </summary>
    private IEnumerator State_Finished()
    {
        ShowPage(finishedPage);
        yield break;
    }
}
