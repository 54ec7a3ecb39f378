/// <summary>Makes cubes parts of a castle that is only to be looked at.</summary>
public class SandCastleObject : Component
{
    private readonly List<SandCubeController> sandCubes = [];

    public SandCubeController[] SandCubes => [.. sandCubes];

    public void AddCubeToList(SandCubeController cube)
    {
        cube.Transform.SetParent(Transform);
        cube.SetStoredState(true);
        sandCubes.Add(cube);
    }
}
