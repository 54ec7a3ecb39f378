/// <summary>Wags a fish's tail: calmly in the water, wildly out of it.</summary>
public class FishTail : Component
{
    private static readonly PropertyName Wag = "_Wag";

    [Authored] private FishController fish;
    [Authored] private Renderer[] skins = [];

    /// <summary>Metres, and beats as an angle per second.</summary>
    [Authored] private Vector2 swimming = new(0.026f, 9f), flopping = new(0.04f, 22f), held = new(0.028f, 14f);

    private readonly PropertyBlock values = new();
    private Vector2 motion;
    private float beat;

    protected override void OnCreated() => beat = SharedRandom.Range(0f, MathF.Tau);

    protected override void OnEnabled()
    {
        fish.OnFishStateChanged += Show;
        Show(fish.State);
    }

    protected override void OnDisabled() => fish.OnFishStateChanged -= Show;

    private void Show(FishController.FishState state)
    {
        var before = motion;
        motion = state switch
        {
            FishController.FishState.Flopping or FishController.FishState.Jump => flopping,
            FishController.FishState.Grabbed => held,
            _ => swimming,
        };
        // The shader multiplies the pace by all the time there was: what a new one makes of that is taken off again.
        beat += (before.y - motion.y) * Time.Now;
        values.SetVector(Wag, new Vector4(motion.x, motion.y, beat, 0f));
        foreach (var skin in skins) skin.SetPropertyBlock(values);
    }
}
