/// <summary>The guest's hand on the screen. It takes what it touches, and gives it to Tom or throws it away.</summary>
public class Ravoveded_Hand : Component
{
    /// <summary>What is left of the speed after a <see cref="Time.UsualStep"/> without a push.</summary>
    private const float Glide = 0.85f;

    [Authored] private Body2D rb;
    [Authored] private float handMoveSpeed = 30f, maxHandSpeed = 8f;
    [Authored] private SpriteRenderer spriteRenderer;
    [Authored] private Sprite handSprite, gripSprite, gripAppleSprite, gripBookSprite, gripBoomboxSprite;

    // What it can touch.
    [Authored] private SceneObject apple, book, boombox, trash, tom;

    private Collider2D palm;
    private Ravoveded_Manager manager;

    public RavovededHandState GetState { get; private set; }

    public void SetManager(Ravoveded_Manager value) => manager = value;

    protected override void OnCreated() => palm = Get<Collider2D>();

    protected override void OnEnabled()
    {
        palm.OnEntered += Touch;
        palm.OnLeft += Leave;
        // Applied again so that the sprite and the things on the screen agree with the state,
        // which is Free at first.
        SetHandState(GetState);
    }

    protected override void OnDisabled()
    {
        palm.OnEntered -= Touch;
        palm.OnLeft -= Leave;
    }

    protected override void OnFrame()
    {
        var stick = ConsoleGame.Stick;
        rb.Velocity = Vector2.ClampLength(rb.Velocity + (stick * (handMoveSpeed * Time.Delta)), maxHandSpeed);
        // The power makes the slowing independent of the frame rate: a frame twice as long as the
        // usual step leaves 0.85 times 0.85, about 0.72, just as two usual frames would.
        if (stick.Length < 0.1f) rb.Velocity *= MathF.Pow(Glide, Time.Delta / Time.UsualStep);
    }

    private void Touch(Collider2D other)
    {
        var thing = other.SceneObject;
        if (thing == apple)
        {
            SetHandState(RavovededHandState.HoldingFood);
            // Hungry is a mood that MoodCheck leaves alone, so Tom waits until the apple is given
            // to him or thrown away.
            manager.Tom.ChangeMood(TomsMood.Hungry);
        }
        else if (thing == book) SetHandState(RavovededHandState.HoldingBook);
        else if (thing == boombox) SetHandState(RavovededHandState.HoldingBoombox);
        else if (thing == trash)
        {
            // Throwing the apple away has to release Tom from Hungry, after which ChangeMood lets
            // his stats decide. This comes before SetHandState, which overwrites the state tested
            // here.
            if (GetState == RavovededHandState.HoldingFood) manager.Tom.ChangeMood(TomsMood.Neutral);
            SetHandState(RavovededHandState.Free);
        }
        else if (thing == tom) GiveToTom();
    }

    private void Leave(Collider2D other)
    {
        // Petting lasts from the touch until the hand leaves him.
        if (other.SceneObject == tom) SetHandState(RavovededHandState.Free);
    }

    private void GiveToTom()
    {
        switch (GetState)
        {
            case RavovededHandState.Free:
                SetHandState(RavovededHandState.Petting);
                // Returns at once, because the line after the switch would turn Petting back into
                // Free.
                return;
            case RavovededHandState.HoldingFood:
                manager.ChangeStat(TomStats.Fud, 3);
                // Eating replaces Hungry, so his mood can follow his stats again once the action
                // is over.
                manager.Tom.Action(TomsMood.Eating);
                break;
            case RavovededHandState.HoldingBoombox:
                manager.ChangeStat(TomStats.Slf, 2);
                manager.ChangeStat(TomStats.Luv, 1);
                manager.Tom.Action(TomsMood.Cool);
                break;
            case RavovededHandState.HoldingBook:
                manager.ChangeStat(TomStats.Slf, 3);
                manager.Tom.Action(TomsMood.Reading);
                break;
        }
        // A gift leaves the hand Free and not Petting, even though it still lies on Tom. To pet
        // him it has to leave and come back.
        SetHandState(RavovededHandState.Free);
    }

    public void SetHandState(RavovededHandState state)
    {
        GetState = state;
        spriteRenderer.Sprite = state switch
        {
            RavovededHandState.Free => handSprite,
            RavovededHandState.Petting => gripSprite,
            RavovededHandState.HoldingFood => gripAppleSprite,
            RavovededHandState.HoldingBook => gripBookSprite,
            _ => gripBoomboxSprite,
        };
        // A petting hand counts as empty. Apple, book and boombox are there to be taken just while
        // the hand is empty, and the trash just while it holds something, so one thing cannot be
        // swapped directly for another.
        bool isEmpty = state is RavovededHandState.Free or RavovededHandState.Petting;
        apple.SetActive(isEmpty);
        book.SetActive(isEmpty);
        boombox.SetActive(isEmpty);
        trash.SetActive(!isEmpty);
    }
}
