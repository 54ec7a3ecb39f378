/// <summary>The way that salmon take up a river, through its guides.</summary>
public class SalmonPath : SplinePath
{
    /// <summary>Follows the guides to where they are now.</summary>
    public void UpdateSpline() => ForceSplineUpdate();
}
