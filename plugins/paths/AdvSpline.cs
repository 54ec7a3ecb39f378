namespace Corvane.Paths;

/// <summary>What a node of a spline knows beside its place.</summary>
public class SplineNodeData
{
    /// <summary>Becomes what lies between two nodes.</summary>
    public virtual void Lerp(SplinePath path, SplineNodeData a, SplineNodeData b, float alpha) { }
}

/// <summary>A spline whose nodes carry data, which blends from one to the next.</summary>
public abstract class AdvSpline<T> : SplinePath where T : SplineNodeData, new()
{
    [Authored] private T[] nodeData = [];

    public T[] NodeData
    {
        get
        {
            if (nodeData is not { Length: > 0 }) nodeData = [.. Enumerable.Range(0, CurveCount + 1).Select(static _ => new T())];
            return nodeData;
        }
    }

    public T GetNodeData(int i) => NodeData[i];
    public void SetNodeData(int i, T record) => NodeData[i] = record;

    /// <summary>Writes into a record what holds at one place of the path.</summary>
    public void InterpNodeData(T record, float a)
    {
        float at = Maths.Clamp01(a) * (NodeData.Length - 1);
        int before = Math.Min((int)at, nodeData.Length - 1), after = Math.Min(before + 1, nodeData.Length - 1);
        record.Lerp(this, nodeData[before], nodeData[after], at - before);
    }

    public override void Reset()
    {
        base.Reset();
        nodeData = [new(), new()];
    }

    public override void AddCurve()
    {
        nodeData = [.. NodeData, new()];
        base.AddCurve();
        Close();
    }

    public override void RemoveCurve()
    {
        if (CurveCount == 0) return;

        nodeData = NodeData[..^1];
        base.RemoveCurve();
        Close();
    }

    private void Close()
    {
        if (Loop) nodeData[^1] = nodeData[0];
    }
}
