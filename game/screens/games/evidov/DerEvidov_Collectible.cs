/// <summary>Lies on the rink, and is worth something.</summary>
public class DerEvidov_Collectible : Component
{
    [Authored] private int points = 50;

    public int Points => points;
}
