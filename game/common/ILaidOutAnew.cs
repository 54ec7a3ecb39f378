/// <summary>A thing that its place lays out anew each time, and that no saved game has to keep.</summary>
public interface ILaidOutAnew;
