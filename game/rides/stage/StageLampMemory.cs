using QuillfenVR.Saving;

/// <summary>Lets a saved game find the stage's lamps in the colour that the guest gave them.</summary>
public class StageLampMemory : ChangesUnnoticed
{
    [Authored] private StageController stage;

    [SaveAndLoad] private Color LampColor { get => stage.LampColor; set => stage.LampColor = value; }
}
