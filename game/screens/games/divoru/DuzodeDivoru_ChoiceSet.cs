using QuillfenVR.Brain;

/// <summary>What there is to choose from.</summary>
public class DuzodeDivoru_ChoiceSet() : ParameterList<DuzodeDivoru_ChoiceDefinition>("numberOfOptions", "choice")
{
    public DuzodeDivoru_ChoiceDefinition[] Choices => Items;
}
