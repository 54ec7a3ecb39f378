using QuillfenVR;

/// <summary>A mushroom with a note of its own, 0 to 7.</summary>
public class MushroomBouncePrefabIniter : ComponentTemplateIniter<MushroomBounce>
{
    [Authored] private int tone;

    protected override void Init(MushroomBounce copy) => copy.Setup(tone);
}
