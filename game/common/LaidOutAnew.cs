using QuillfenVR;

/// <summary>Says so of a thing that has no part of its own in its game.</summary>
public class LaidOutAnew : Component, ILaidOutAnew;
