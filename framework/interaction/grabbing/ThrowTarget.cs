namespace QuillfenVR;

/// <summary>Something that a throw with a bare hand is helped to hit.</summary>
public class ThrowTarget : Component
{
    public enum AssistPowerLevels { Highest, High, Medium, Low, Lowest }

    private static readonly List<ThrowTarget> _targets = [];

    [Authored] private AssistPowerLevels _assistLevel = AssistPowerLevels.Low;

    public static IReadOnlyList<ThrowTarget> Targets => _targets;
    public AssistPowerLevels AssistLevel => _assistLevel;

    protected override void OnEnabled() => _targets.Add(this);
    protected override void OnDisabled() => _targets.Remove(this);

    public void SetAssistLevel(AssistPowerLevels level) => _assistLevel = level;

    /// <summary>Bends how good the aim was (0 to 1) by the target's level.</summary>
    public float CalculateAssistFactor(float factor) =>
        _assistLevel == AssistPowerLevels.Highest ? MathF.Sqrt(factor) : MathF.Pow(factor, (int)_assistLevel);
}
