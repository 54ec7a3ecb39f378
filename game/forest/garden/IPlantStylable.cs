/// <summary>Follows the style of a plant, as the flowers on a shrub do.</summary>
public interface IPlantStylable
{
    void ApplyPlantStyle(int styleIndex);
}
