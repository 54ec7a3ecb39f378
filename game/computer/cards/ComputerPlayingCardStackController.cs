using QuillfenVR;
using QuillfenVR.UI;

/// <summary>A stack of cards: its top card, and a few edges below that tell how high it is.</summary>
public class ComputerPlayingCardStackController : Component
{
    /// <summary>So many cards show all edges.</summary>
    [Authored] private int neutralStackSize = 20;
    [Authored] private UIContainer container;
    [Authored] private BaseTemplateSpawner topCardSpawner;

    /// <summary>At least two cards; their distance is that of all.</summary>
    [Authored] private UIGraphic[] middleCards = [];

    private Vector2 topCardInterval;

    public UIContainer Container => container;
    public ComputerPlayingCardController TopCard { get; private set; }
    public int StackSize { get; private set; }

    public void SetStackSize(int count)
    {
        StackSize = Math.Max(count, 0);
        TopCard.SceneObject.SetActive(StackSize > 0);
        TopCard.Transform.LocalPosition = topCardInterval * StackSize;
        int edges = Math.Min(middleCards.Length, (int)((float)StackSize / neutralStackSize * middleCards.Length));
        for (int i = 0; i < middleCards.Length; i++) middleCards[i].SceneObject.SetActive(i < edges);
    }

    protected override void OnCreated()
    {
        var spacing = (Vector2)(middleCards[1].Transform.LocalPosition - middleCards[0].Transform.LocalPosition);
        topCardInterval = spacing * middleCards.Length / neutralStackSize;
        for (int i = 0; i < middleCards.Length; i++) middleCards[i].Transform.LocalPosition = spacing * i;
        TopCard = topCardSpawner.LastSpawnedObject.Get<ComputerPlayingCardController>();
        container.AddChildElement(TopCard.Container);
        SetStackSize(0);
    }
}
