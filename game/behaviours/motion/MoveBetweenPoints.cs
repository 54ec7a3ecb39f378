/// <summary>Goes from point to point, round and round.</summary>
public class MoveBetweenPoints : Component
{
    [Authored] private Transform[] points = [];

    /// <summary>Where it goes first.</summary>
    [Authored] private int pointIndex;

    /// <summary>Metres a second.</summary>
    [Authored] private float moveSpeed = 5f;

    protected override void OnFrame()
    {
        float budget = moveSpeed * Time.Delta;
        // A fast one passes several points in a frame; once round is enough if they all lie in one place.
        for (int passed = 0; passed < points.Length; passed++)
        {
            float distance = Vector3.Distance(Transform.Position, points[pointIndex].Position);
            if (budget <= distance) break;

            Transform.Position = points[pointIndex].Position;
            budget -= distance;
            pointIndex = (pointIndex + 1) % points.Length;
        }
        Transform.Position = Vector3.MoveTowards(Transform.Position, points[pointIndex].Position, budget);
    }
}
