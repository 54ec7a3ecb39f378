/// <summary>On an <see cref="Island"/>, it leans with the ground: a flower bed does, a tree doesn't.</summary>
public class LiesOnSlope : Component;
