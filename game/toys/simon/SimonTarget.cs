using System.Collections;
using QuillfenVR;
using QuillfenVR.Audio;

/// <summary>A stone of a <see cref="SimpleSimonGame"/>: it feels what hits it, and flashes.</summary>
public class SimonTarget : Component
{
    private const float SlowestThrow = 1.8f, FastestTouch = 0.8f; // metres a second

    [Authored] private MeshRenderer targetRenderer;
    [Authored] private WorldItem worldItem;
    [Authored] private Color flashColor = new(1f, 235f / 255f, 4f / 255f);
    [Authored] private float flashColorTime = 0.5f; // seconds
    [Authored] private SoundClip successSound, failSound;
    [Authored] private AudioSourceHelper audioHelper;

    /// <summary>How far the color is the flash's, over its time from 0 to 1.</summary>
    [Authored] private Curve flashColorCurve = new();
    [Authored] private float lastHitCooldown = 0.2f; // seconds

    /// <summary>How fast it has to come down on the stone, in metres a second. What only brushes along is no blow.</summary>
    [Authored] private float leastBlow = float.NegativeInfinity;

    private Color initColor;
    private float lastHitTime = -10f;
    private Routine flashColorRoutine;
    private Body passing; // it is there, and hasn't been meant yet

    /// <summary>With what hit it; none for what is no item.</summary>
    public event Action<SimonTarget, WorldItem> OnHit = delegate { };

    public WorldItem WorldItem => worldItem;
    public Vector3 Top => targetRenderer.Bounds.center + (Vector3.Up * targetRenderer.Bounds.extents.y);

    /// <param name="extra">What a kind of target needs besides.</param>
    public virtual void Setup(Color flash, object extra) => flashColor = flash;

    protected override void OnCreated() => initColor = targetRenderer.Material.Color;
    protected override void OnDisabled() => targetRenderer.Material.Color = initColor;

    protected override void OnTriggerEntered(Collider other) => Feel(other.Body);

    protected override void OnTriggerStayed(Collider other)
    {
        if (passing && other.Body == passing) Feel(passing);
    }

    protected override void OnTriggerLeft(Collider other)
    {
        if (other.Body == passing) passing = null;
    }

    private void Feel(Body body)
    {
        if (body is null || Time.Now <= lastHitTime + lastHitCooldown || -body.Velocity.y < leastBlow) return;
        if (body.TryGet(out BodyPartItem part) && part.HandController is { InteractionHandController.CurrGrabbedItem: null } && part.OnlyPasses(Get<Body>())) return;

        passing = body.TryGet(out GrabbableItem thing) && !IsMeant(thing, body) ? body : null;
        if (passing is not null) return;

        lastHitTime = Time.Now;
        OnHit(this, body.Get<WorldItem>());
    }

    /// <summary>What strikes no blow has to come to rest there in a hand, or be thrown: it isn't only led past, or laid down beside the target.</summary>
    private bool IsMeant(GrabbableItem thing, Body body)
    {
        bool isStruck = !float.IsNegativeInfinity(leastBlow);
        if (thing.CurrInteractableHand is not { } hand) return isStruck || body.Velocity.Length > SlowestThrow;

        return hand.Guide is not { } guide || (guide.Touches(Get<Body>()) && (isStruck || body.Velocity.Length < FastestTouch));
    }

    public Routine Success(bool suppressSound)
    {
        if (!suppressSound) audioHelper.Play(successSound);
        return Flash(flashColor);
    }

    public Routine Fail()
    {
        audioHelper.Play(failSound);
        return Flash(Color.Red);
    }

    private Routine Flash(Color color)
    {
        Stop(flashColorRoutine);
        return flashColorRoutine = Start(FlashColorAsync(color));
    }

    private IEnumerator FlashColorAsync(Color color)
    {
        var material = targetRenderer.Material;
        var before = material.Color;
        yield return Wait.Over(flashColorTime, share =>
        {
            material.Color = Color.Lerp(share < 0.5f ? before : initColor, color, Maths.Clamp01(flashColorCurve.Evaluate(share)));
        });
    }
}

/// <summary>Puts a target of a game in its place, with its own flash.</summary>
public class SimonTargetPrefabIniter : ComponentTemplateIniter<SimonTarget>
{
    [Authored] protected Color flashColor = new(1f, 235f / 255f, 4f / 255f);

    protected override void Init(SimonTarget copy) => copy.Setup(flashColor, null);
}
