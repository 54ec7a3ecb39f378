/// <summary>A ring that balls have to drop into.</summary>
public class BasketRing : Component
{
    private static readonly PerWorld<List<BasketRing>> Rings = new(static () => []);

    public static IReadOnlyList<BasketRing> All => Rings.Value;

    protected override void OnEnabled() => Rings.Value.Add(this);
    protected override void OnDisabled() => Rings.Value.Remove(this);
}
