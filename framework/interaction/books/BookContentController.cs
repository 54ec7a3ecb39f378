namespace QuillfenVR;

/// <summary>What one side of a book carries. Parts that stand up lie down as the book closes.</summary>
public class BookContentController : Component
{
    public const float MIN_SQUISHABLE_SCALE = 0.05f;

    [Authored] private WorldItem worldItem;

    /// <summary>They stand up along z.</summary>
    [Authored] private Transform[] squishables = [];

    public event Action<BookContentController> OnFullyOpened;
    public event Action<BookContentController, float> OnOpenUpdate;

    public WorldItem WorldItem => worldItem;
    public BookController Book { get; private set; }
    public int SideIndex { get; private set; } = -1;
    public BookContentController OppositeContent { get; private set; }

    public void _Init(BookController book, int sideIndex, BookContentController oppositeContent) =>
        (Book, SideIndex, OppositeContent) = (book, sideIndex, oppositeContent);

    protected override void OnCreated() => Raise(MIN_SQUISHABLE_SCALE);

    public void _NotifyOpenUpdate()
    {
        Raise(Math.Clamp(2f * Book.Openness, MIN_SQUISHABLE_SCALE, 1f));
        OnOpenUpdate?.Invoke(this, Book.Openness);
    }

    public void _NotifyFullyOpened()
    {
        Raise(1f);
        OnFullyOpened?.Invoke(this);
    }

    private void Raise(float scale)
    {
        foreach (var part in squishables) part.LocalScale = new Vector3(1f, 1f, scale);
    }
}
