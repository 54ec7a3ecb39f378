/// <summary>
/// Eight named moods; a field left unset holds Neutral.
/// </summary>
public enum TomsMood { Neutral, Reading, Cool, Sleeping, Hungry, Eating, Sad, Dead }
