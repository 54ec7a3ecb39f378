/// <summary>A thing that its place lays out anew each time, and that no saved game has to keep.</summary>
public interface ILaidOutAnew;

/// <summary>Says so of a thing that has no part of its own in its game.</summary>
public class LaidOutAnew : Component, ILaidOutAnew;
