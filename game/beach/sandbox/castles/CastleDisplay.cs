using System.Collections;
using QuillfenVR;

/// <summary>Reads a card, and has its castle rise on a table. Without the card it sinks again.</summary>
/// <remarks>A place that falls asleep in the middle shows the castle anew when it wakes, as long as the card is there.</remarks>
public abstract class CastleDisplay : Component
{
    private const float SecondsBefore = 0.5f;
    private const float AtMouth = 0.25f; // metres from the reader

    [Authored] private WorldItemPrefabRelations cubeRelations, decoRelations;

    /// <summary>Holds the cubes.</summary>
    [Authored] private Transform displayLocation;
    [Authored] private Transform table;

    // For each layer of the castle: metres of the table's way, and seconds.
    [Authored] private float heightPerCube = 0.08f, timePerCube = 0.2f;

    [Authored] private AttachPoint cardAttachPoint;
    [Authored] private ClipPlayer cardReaderAnimation;
    [Authored] private AnimationClip retractClip, returnClip;

    private SandCastleStoreCard currentCard;
    private Routine rising, sinking;
    private bool isStanding;

    public Transform Table => table;
    protected Vector3 Reader => cardAttachPoint.Transform.Position;
    protected Transform DisplayLocation { get => displayLocation; set => displayLocation = value; }
    protected float HeightPerCube => heightPerCube;

    /// <summary>Puts the cubes there, in one step or in many.</summary>
    protected abstract IEnumerator Build(SandcastleSerializable castle);
    protected abstract Vector3 ShownAt { get; }
    protected abstract Vector3 HiddenAt(int layers);
    protected abstract void MoveTable(Vector3 to);
    protected virtual IEnumerator OpenDoor() => null;
    protected virtual IEnumerator CloseDoor() => null;

    /// <summary>Nothing stands there any more, also because the guest has left in the middle.</summary>
    protected virtual void Forget() { }

    protected override void OnEnabled()
    {
        cardAttachPoint.OnChildAttached += CardEntered;
        cardAttachPoint.OnChildDetached += CardLeft;
        if (isStanding && !cardAttachPoint.HasChildren) Forgo(); // who held the card before the reader has left with it
        if (!isStanding && cardAttachPoint.FirstAttachment is { } card) CardEntered(cardAttachPoint, card);
    }

    protected override void OnDisabled()
    {
        cardAttachPoint.OnChildAttached -= CardEntered;
        cardAttachPoint.OnChildDetached -= CardLeft;
    }

    // ---- cards ----
    private void CardEntered(AttachPoint reader, Attachment attachment)
    {
        cardReaderAnimation.PlayForwards(retractClip);
        Stop(sinking);
        var card = attachment.ChildItem.Get<SandCastleStoreCard>();
        if (isStanding && card == currentCard) return; // it was hardly out

        if (isStanding) Forgo();
        currentCard = card;
        if (currentCard == null) Log.Error("Attached Item requires a SandCastleStoreCardComponent", this);
        else if (currentCard.HasCastleData) DisplaySandCastle(currentCard.GetCastle());
    }

    private void CardLeft(AttachPoint reader, Attachment attachment)
    {
        Stop(rising); // a loaded game changes the cards
        if (isStanding) sinking = Start(Sink(currentCard ? currentCard.GetCastle().Height + 2 : SandBoxController.NUM_LAYERS, attachment.ChildItem));
        else currentCard = null;
        cardReaderAnimation.PlayForwards(returnClip);
    }

    private static void SetTakeable(SandCastleStoreCard card, bool isTakeable)
    {
        if (card) card.PickupableItem.Enabled = isTakeable;
    }

    // ---- up and down ----
    public Routine DisplaySandCastle(SandcastleSerializable castle) => rising = Start(Rise(castle, currentCard));

    private IEnumerator Rise(SandcastleSerializable castle, SandCastleStoreCard card)
    {
        SetTakeable(card, false);
        int layers = castle.Height + 2;
        try
        {
            MoveTable(HiddenAt(layers));
            yield return Build(castle);
            yield return OpenDoor();
            yield return Wait.Seconds(SecondsBefore);
            yield return Move(HiddenAt(layers), ShownAt, layers);
            isStanding = true;
        }
        finally
        {
            if (!isStanding) Clear(layers);
            SetTakeable(card, true);
        }
    }

    /// <summary>Whoever only pulls at the card, and lets go at the reader's mouth, has it in again.</summary>
    private IEnumerator Sink(int layers, AttachItem card)
    {
        while (card && card.IsGrabbed && Vector3.Distance(card.Transform.Position, Reader) < AtMouth) yield return null;

        currentCard = null;
        cardAttachPoint.Enabled = false;
        try
        {
            yield return Wait.Seconds(SecondsBefore);
            yield return Move(ShownAt, HiddenAt(layers), layers);
            yield return CloseDoor();
            while (displayLocation.ChildCount > 0)
            {
                DestroyNow(displayLocation.Children[0].SceneObject);
                yield return null;
            }
        }
        finally
        {
            isStanding = false;
            Clear(layers);
            if (cardAttachPoint) cardAttachPoint.Enabled = true;
        }
    }

    private IEnumerator Move(Vector3 from, Vector3 to, int layers)
    {
        yield return Wait.Over(timePerCube * layers, way => MoveTable(Vector3.Lerp(from, to, way)));
    }

    private void Forgo()
    {
        isStanding = false;
        Clear(SandBoxController.NUM_LAYERS);
    }

    private void Clear(int layers)
    {
        if (!displayLocation) return;

        MoveTable(HiddenAt(layers));
        foreach (var cube in displayLocation.Children.ToArray()) Destroy(cube.SceneObject);
        Forget();
    }

    // ---- cubes ----

    /// <summary>One after the other; who runs through it at once has them all.</summary>
    /// <param name="raisedBy">Cubes: the lowest ones have their middle so high.</param>
    protected IEnumerable<SandCubeController> Place(SandcastleSerializable castle, float size, float raisedBy = 0f)
    {
        var half = Vector3.Zero;
        foreach (var record in castle.SandCubes)
        {
            if (cubeRelations.GetPrefab(record.sandCubeDataName) is not { } template) continue;

            var cube = SpawnUtils.SpawnFromTemplate<SandCubeController>(template);
            if (half == Vector3.Zero) half = cube.GetBelow<MeshRenderer>(includeInactive: true).Bounds.extents;
            var (row, column, layer) = (Vector3)record.coordinates;
            cube.Transform.SetParent(displayLocation, keepWorldPose: false);
            cube.Transform.LocalPosition = size * new Vector3(2f * half.y * column, 2f * half.z * (layer + raisedBy), 2f * half.x * row);
            cube.Transform.LocalScale = Vector3.One * size;
            cube.SetStoredState(true);
            cube.SetupUsingSerializable(record, decoRelations);
            yield return cube;
        }
    }

    /// <summary>For a cube that has yet to wake.</summary>
    public static IEnumerator WaitAndSetCubeStored(SandCubeController cube)
    {
        yield return null;
        cube.SetStoredState(true);
    }
}
