/// <summary>Marks the flute with the two horns.</summary>
public class HornedFluteController : Component;
