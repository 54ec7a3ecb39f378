using QuillfenVR;

/// <summary>Shows how far food has got in the pan: it turns golden little by little, and black when nobody looks after it.</summary>
[Needs(typeof(CookableItem))]
public class Browning : Component
{
    [Authored] private Color golden = new(0.93f, 0.66f, 0.36f), black = new(0.2f, 0.16f, 0.15f);

    /// <summary>A lasting effect of food that burns on.</summary>
    [Authored] private SceneObject smoke;

    private CookableItem food;
    private ColorableItem look;
    private float shownEnergy;
    private LoopingEffectController smoking;

    protected override void OnCreated() => (food, look) = (Get<CookableItem>(), Get<ColorableItem>());

    protected override void OnFrame()
    {
        if (food.TotalCookingEnergyConsumed != shownEnergy && food.TotalCookingEnergyConsumed != food.RestoredCookingEnergy) Show(food);
        SetSmoking(food.IsBurned && IsHeated(food.TemperatureItem));
    }

    protected override void OnEnabled()
    {
        food.OnCooked += Show;
        food.OnBurned += Show;
    }

    protected override void OnDisabled()
    {
        food.OnCooked -= Show;
        food.OnBurned -= Show;
        SetSmoking(false);
    }

    private void Show(CookableItem food)
    {
        float energy = shownEnergy = food.TotalCookingEnergyConsumed;
        float done = energy / food.EnergyRequiredToCook, burnt = Maths.InverseLerp(food.EnergyRequiredToCook, food.EnergyRequiredToBurn, energy);
        // Black comes late and fast.
        look.ChangeColor(look.DefaultColor * Color.Lerp(Color.Lerp(Color.White, golden, done), black, burnt * burnt * burnt));
    }

    /// <summary>It is hot, and stays where it gets more of that: beside the fire it smokes no longer, long before it is cold.</summary>
    private static bool IsHeated(TemperatureItem item) =>
        MathF.Min(item.TemperatureCelsius, item.LastCalculatedTargetTemperature) > CookableItem.TEMPERATURE_TO_START_COOKING;

    private void SetSmoking(bool isSmoking)
    {
        if (isSmoking == smoking is not null || smoke == null || !LoopingEffectManager.Instance) return;

        if (isSmoking) smoking = LoopingEffectManager.Instance.PlayEffect(smoke, Transform);
        else
        {
            LoopingEffectManager.Instance.StopEffect(smoking);
            smoking = null;
        }
    }
}
