/*
 * Runs a sorting game in which a card is in just one place at a time: the deck list, the player's
 * hand or a suit's stack. PickUp takes the top card off the deck into draggedCard, and OnFrame
 * moves it through Drag, which also picks the stack to highlight. Letting go either sorts the card
 * onto the highlighted stack or sets isReturning, and Return then glides it back to the deck. No
 * other card can be picked up until that is over. Page saves and restores the whole layout as
 * text.
 */
using System.Globalization;
using QuillfenVR;
using QuillfenVR.Computer;
using QuillfenVR.UI;

/// <summary>A patience: each card of the deck is dragged onto the stack of its suit.</summary>
public class ComputerProgram_CardGame : ComputerProgram
{
    /// <summary>
    /// ReturnSpeed is a share of the remaining way per second, not a distance. BackWithinSquared is
    /// a squared distance, so a card counts as back within 0.1.
    /// </summary>
    private const float ReturnSpeed = 35f, BackWithinSquared = 0.01f;

    /// <summary>So far from a stack's top card it takes another.</summary>
    [Authored] private float targetHighlightRadius = 0.1f;
    [Authored] private UIElement targetHighlight;
    [Authored] private BaseTemplateSpawner sourceStackSpawner;

    /// <summary>One for each suit.</summary>
    [Authored] private BaseTemplateSpawner[] targetStackSpawners = [];
    [Authored] private BaseTemplateSpawner draggedCardSpawner;
    [Authored] private UIElement gameOverScreen;
    [Authored] private UIButton playAgainButton;
    [Authored] private SoundClip cardPickupClip, cardDropClip, cardSortedClip, victoryClip;

    private readonly ClickHandlers clicks = new();

    /// <summary>The last one is on top.</summary>
    private readonly List<ComputerPlayingCardInfo> sourceCardInfos = [];
    private ComputerPlayingCardStackController sourceStack;
    private ComputerPlayingCardStackController[] targetStacks = [];
    private ComputerPlayingCardController draggedCard;
    private int highlightedTargetStackIndex = -1;
    private bool isDragging, isReturning;

    public int CardsLeft => sourceCardInfos.Count;

    public override void OnMouseButtonUp(int button)
    {
        if (!isDragging) return;

        isDragging = false;
        // Read before Highlight(-1) clears it. The index is compared with the card's suit, so
        // targetStackSpawners must stand in suit order; the rank plays no part.
        int stack = highlightedTargetStackIndex;
        Highlight(-1);
        if (stack >= 0 && stack == draggedCard.Info.Suit) Sort(targetStacks[stack]);
        else isReturning = true;
        OS.PlaySound(cardDropClip);
    }

    protected override void OnCreated()
    {
        sourceStack = TakeStack(sourceStackSpawner);
        targetStacks = Array.ConvertAll(targetStackSpawners, TakeStack);
        foreach (var stack in targetStacks) stack.TopCard.Button.IsUIEnabled = false;
        MainUIContainer.AddChildElement(targetHighlight);
        draggedCard = draggedCardSpawner.LastSpawnedObject.Get<ComputerPlayingCardController>();
        draggedCard.SetRevealed(true);
        // The dragged card is only a picture under the cursor; clicks are for the deck's top card.
        draggedCard.Button.IsUIEnabled = false;
        MainUIContainer.AddChildElement(draggedCard.Container);
        MainUIContainer.AddChildElement(gameOverScreen);
    }

    public override void OnOpened() => Deal();

    /// <summary>The top card of each suit's stack, and the deck.</summary>
    public override string[] Page
    {
        // The card in hand or on its way back is written last, so loading puts it on top of the
        // deck, where it came from.
        get =>
            [
                .. targetStacks.Select(static s => s.StackSize == 0 ? "" : Write(s.TopCard.Info)),
                .. sourceCardInfos.Select(Write),
                .. isDragging || isReturning ? [Write(draggedCard.Info)] : (string[])[]
            ];
        set
        {
            // Ends a drag and resets the screens first; the freshly shuffled deck is then replaced
            // by the saved one. The value needs at least one entry for each target stack, even if
            // it is empty.
            Deal();
            sourceCardInfos.Clear();
            sourceCardInfos.AddRange(value.Skip(targetStacks.Length).Select(Read));
            ShowDeck(canBeTaken: true);
            for (int suit = 0; suit < targetStacks.Length; suit++)
            {
                // The height isn't saved but worked out: what the deck lacks of a suit has been
                // sorted. With 13 ranks and 4 cards of the suit left, the stack holds 9.
                targetStacks[suit].SetStackSize(draggedCard.NumRanks - sourceCardInfos.Count(c => c.Suit == suit));
                if (value[suit].Length > 0) targetStacks[suit].TopCard.SetInfo(Read(value[suit]));
            }
            gameOverScreen.SceneObject.SetActive(sourceCardInfos.Count == 0);
        }
    }

    private static string Write(ComputerPlayingCardInfo card) => $"{card.Suit} {card.Rank}";
    /// <summary>
    /// Must mirror Write: "2 11" gives suit 2, rank 11. The suit is read as a single digit, so it
    /// can only be 0 to 9.
    /// </summary>
    private static ComputerPlayingCardInfo Read(string card) => new(card[0] - '0', int.Parse(card[2..], CultureInfo.InvariantCulture));

    protected override void OnEnabled()
    {
        sourceStack.TopCard.Button.OnPointerDown += PickUp;
        clicks.Add(playAgainButton, Deal);
    }

    protected override void OnDisabled()
    {
        sourceStack.TopCard.Button.OnPointerDown -= PickUp;
        clicks.Clear();
        if (!isDragging) return;

        (isDragging, isReturning) = (false, true);
        Highlight(-1);
    }

    protected override void OnFrame()
    {
        if (isDragging) Drag();
        if (isReturning) Return();
        OS.SetContextDirty();
    }

    private ComputerPlayingCardStackController TakeStack(BaseTemplateSpawner spawner)
    {
        var stack = spawner.LastSpawnedObject.Get<ComputerPlayingCardStackController>();
        stack.TopCard.SetRevealed(true);
        MainUIContainer.AddChildElement(stack.Container);
        return stack;
    }

    private void Deal()
    {
        (isDragging, isReturning) = (false, false);
        Highlight(-1);
        sourceCardInfos.Clear();
        // The size of the deck comes from the card's template: 4 suits of 13 ranks make 52 cards.
        for (int suit = 0; suit < draggedCard.NumSuits; suit++)
            for (int rank = 0; rank < draggedCard.NumRanks; rank++) sourceCardInfos.Add(new ComputerPlayingCardInfo(suit, rank));
        MathUtils.Shuffle(sourceCardInfos);
        ShowDeck(canBeTaken: true);
        foreach (var stack in targetStacks) stack.SetStackSize(0);
        draggedCard.SceneObject.SetActive(false);
        gameOverScreen.SceneObject.SetActive(false);
    }

    private void ShowDeck(bool canBeTaken)
    {
        sourceStack.SetStackSize(sourceCardInfos.Count);
        sourceStack.TopCard.Button.IsUIEnabled = canBeTaken;
        // An empty deck leaves the old face in place, which SetStackSize has just hidden.
        if (sourceCardInfos.Count > 0) sourceStack.TopCard.SetInfo(sourceCardInfos[^1]);
    }

    private void PickUp(UIButton button)
    {
        if (isDragging || isReturning || sourceCardInfos.Count == 0) return;

        isDragging = true;
        draggedCard.SceneObject.SetActive(true);
        // Copy the card before removing it: from here until Sort or Return, draggedCard.Info is
        // the only record of it.
        draggedCard.SetInfo(sourceCardInfos[^1]);
        sourceCardInfos.RemoveAt(sourceCardInfos.Count - 1);
        ShowDeck(canBeTaken: false);
        Drag();
        OS.PlaySound(cardPickupClip);
    }

    private void Drag()
    {
        var card = draggedCard.Transform;
        float z = card.LocalPosition.z;
        if (OS.CursorController != null) card.Position = OS.CursorController.Pivot.Position;
        // Follows the cursor sideways and up or down only; the card keeps its own depth.
        card.LocalPosition = MathUtils.SetZ(card.LocalPosition, z);

        int nearest = -1;
        // Squared, to match LengthSquared: a radius of 0.1 becomes 0.01. Only a smaller distance
        // wins, so on a tie the earlier stack stays.
        float best = targetHighlightRadius * targetHighlightRadius;
        for (int i = 0; i < targetStacks.Length; i++)
        {
            // Measured in the program's own space without z, so a difference in depth doesn't
            // count.
            float distance = ((Vector2)Transform.ToLocalVector(targetStacks[i].TopCard.Transform.Position - card.Position)).LengthSquared;
            if (distance < best) (nearest, best) = (i, distance);
        }
        if (nearest != highlightedTargetStackIndex) Highlight(nearest);
    }

    private void Highlight(int stack)
    {
        highlightedTargetStackIndex = stack;
        targetHighlight.SceneObject.SetActive(stack >= 0);
        if (stack >= 0) targetHighlight.Transform.MatchPositionAndRotation(targetStacks[stack].TopCard.Transform);
    }

    private void Return()
    {
        var way = sourceStack.TopCard.Transform.Position - draggedCard.Transform.Position;
        if (way.LengthSquared > BackWithinSquared)
        {
            // Goes a share of what is left, so the card slows down as it nears: a frame of 0.02 s
            // covers 0.7 of the way. The cap of 1 keeps a long frame from overshooting.
            draggedCard.Transform.Position += way * MathF.Min(Time.Delta * ReturnSpeed, 1f);
            return;
        }
        isReturning = false;
        draggedCard.SceneObject.SetActive(false);
        sourceCardInfos.Add(draggedCard.Info);
        ShowDeck(canBeTaken: true);
    }

    private void Sort(ComputerPlayingCardStackController stack)
    {
        draggedCard.SceneObject.SetActive(false);
        stack.SetStackSize(stack.StackSize + 1);
        stack.TopCard.SetInfo(draggedCard.Info);
        // PickUp had locked the deck for the length of the drag.
        sourceStack.TopCard.Button.IsUIEnabled = true;
        // The deck lost this card when it was picked up, so an empty deck means that the last card
        // has just been sorted.
        gameOverScreen.SceneObject.SetActive(sourceCardInfos.Count == 0);
        OS.PlaySound(sourceCardInfos.Count == 0 ? victoryClip : cardSortedClip, layer: 1);
    }
}
