/// <summary>On what belongs to a river as long as nobody has taken it out. Saved games leave it to the river, which stocks itself.</summary>
public class RiverStock : Component;
