/*
 * Edits the curves by which the chosen source changes with the distance, one key at a time.
 * CopyAllCurves first fills an array of working copies, in metres and shares from 0 to 1; the rest
 * reads from that array and needs it filled. Choosing a curve redraws the line, lays a grabbable
 * point on each key and chooses the first key. While a key knob is held, UpdateKey, called each
 * frame by OnFrame, changes that key in the working copy and writes the whole curve to the source.
 */
using QuillfenVR;
using QuillfenVR.Audio;

// The four curves over the distance, and the key that is being moved.
public partial class AudioDebugMixingConsole
{
    /// <summary>Metres that a key keeps from its neighbours.</summary>
    private const float LeastGap = 0.01f;

    /// <summary>A curve for each detent of their knob.</summary>
    private static readonly DistanceCurve[] CurvesOfSelector = [DistanceCurve.Rolloff, DistanceCurve.ReverbMix, DistanceCurve.SpatialBlend, DistanceCurve.Spread];

    /// <summary>The curve, drawn in a square of one by one; the keys stand on it.</summary>
    [Authored] private Line lineRenderer;
    [Authored] private AudioDebugParamPoint parameterSphere;
    [Authored] private GrabbableHinge knob_curveSelector, knob_KeyVal, knob_KeyDist, knob_KeyInTan, knob_KeyOutTan;
    [Authored] private Text maxDistanceData, keyValueTxt, keyDistanceTxt, keyInTanTxt, keyOutTanTxt;

    /// <summary>
    /// Indexed by the number of the DistanceCurve, not by the detent: CurvesOfSelector turns a
    /// detent into a curve, whose own number then finds it here.
    /// </summary>
    private readonly Curve[] curves = new Curve[CurvesOfSelector.Length];
    private readonly List<AudioDebugParamPoint> parameterPointPool = [];
    private DistanceCurve selectedSourceCurveType;
    private int selectedParameterPoint;

    /// <summary>
    /// Hands out the working copy itself, so a key set on it is still there at the next commit.
    /// </summary>
    public Curve GetSelectedSourceCurve() => curves[(int)selectedSourceCurveType];

    public void CopyAllCurves(AudioSourceHelper source)
    {
        for (int i = 0; i < curves.Length; i++) curves[i] = ShownCurve.Read(source, (DistanceCurve)i);
    }

    private void OnNewCurveSelected(GrabbableHinge hinge, int snapIndex)
    {
        // A detent outside 0 to 3 has no curve and leaves the chosen one as it is.
        if (snapIndex >= 0 && snapIndex < CurvesOfSelector.Length) SetSelectedSourceCurveType(CurvesOfSelector[snapIndex]);
    }

    public void SetSelectedSourceCurveType(DistanceCurve type)
    {
        // Set before the two calls below, since both find their curve through it.
        selectedSourceCurveType = type;
        DrawCurveOnScreen();
        RefreshParameterPoints();
    }

    public void DrawCurveOnScreen()
    {
        ShownCurve.Draw(lineRenderer, GetSelectedSourceCurve());
        maxDistanceData.Value = SourceState.Number(ShownCurve.Span(GetSelectedSourceCurve()));
    }

    public void RefreshParameterPoints()
    {
        int count = GetSelectedSourceCurve().Count;
        // The pool only grows: a curve with fewer keys hides the points left over. A point's index
        // is its place in the pool, so point 2 stands for key 2 on whichever curve is shown.
        while (parameterPointPool.Count < count)
        {
            var point = parameterSphere.Copy(lineRenderer.Transform);
            point.InitializeParamPoint(this, parameterPointPool.Count);
            parameterPointPool.Add(point);
        }
        for (int i = 0; i < parameterPointPool.Count; i++)
        {
            parameterPointPool[i].SceneObject.SetActive(i < count);
            if (i < count) PlacePoint(i);
        }
        SetSelectedParameterPoint(0);
    }

    private void PlacePoint(int index)
    {
        var key = GetSelectedSourceCurve()[index];
        // The points are children of the line, so they share its square: a key at 5 metres on a
        // curve of 20, with value 0.3, stands at (0.25, 0.3).
        parameterPointPool[index].Transform.LocalPosition = new Vector3(key.time / ShownCurve.Span(GetSelectedSourceCurve()), key.value, 0f);
    }

    /// <summary>After the last comes the first.</summary>
    public void SetSelectedParameterPoint(int index)
    {
        int count = GetSelectedSourceCurve().Count;
        // Adding the count first keeps a step back from the first key out of the negative: with 4
        // keys, -1 gives 3 and 4 gives 0.
        selectedParameterPoint = (index + count) % count;
        for (int i = 0; i < count; i++) parameterPointPool[i].SetEnableSelectedMode(i == selectedParameterPoint);
        RefreshParamPointData();
    }

    public void RefreshParamPointData()
    {
        var key = GetSelectedSourceCurve()[selectedParameterPoint];
        ShowKey(key);
        // On a curve of two keys neither lies between others, so the distance knob can be grabbed
        // for none.
        knob_KeyDist.Grabbable.Enabled = IsBetweenOthers;
        knob_KeyVal.SetNormalizedAxisValue(key.value, suppressSounds: true);
        knob_KeyDist.SetNormalizedAxisValue(key.time / ShownCurve.Span(GetSelectedSourceCurve()), suppressSounds: true);
        // Slopes from -1 to 1 fill the knob's way from 0 to 1, so a level key puts it at 0.5.
        // UpdateKey reckons the other way round.
        knob_KeyInTan.SetNormalizedAxisValue((key.inSlope + 1f) / 2f, suppressSounds: true);
        knob_KeyOutTan.SetNormalizedAxisValue((key.outSlope + 1f) / 2f, suppressSounds: true);
    }

    private void ShowKey(CurveKey key)
    {
        keyValueTxt.Value = SourceState.Number(key.value);
        keyDistanceTxt.Value = SourceState.Number(key.time);
        keyInTanTxt.Value = SourceState.Number(key.inSlope);
        keyOutTanTxt.Value = SourceState.Number(key.outSlope);
    }

    /// <summary>The first and the last key stay where they are.</summary>
    private bool IsBetweenOthers => selectedParameterPoint > 0 && selectedParameterPoint < GetSelectedSourceCurve().Count - 1;

    /// <summary>The key follows the knobs that are held.</summary>
    private void UpdateKey()
    {
        if (!knob_KeyVal.IsHeld && !knob_KeyDist.IsHeld && !knob_KeyInTan.IsHeld && !knob_KeyOutTan.IsHeld) return;

        var curve = GetSelectedSourceCurve();
        int at = selectedParameterPoint;
        var key = curve[at];
        // Only a held knob overwrites its part of the key, so a slope steeper than the knob can
        // show is kept until that knob is taken in hand.
        if (knob_KeyVal.IsHeld) key.value = ShareOf(knob_KeyVal);
        // Staying between its neighbours keeps the key at the same index. With neighbours at 2 and
        // 8 metres on a curve of 20, the knob at half asks for 10 and gets 7.99.
        if (knob_KeyDist.IsHeld && IsBetweenOthers) key.time = Between(curve[at - 1].time, curve[at + 1].time, ShareOf(knob_KeyDist) * ShownCurve.Span(curve));
        if (knob_KeyInTan.IsHeld) key.inSlope = (ShareOf(knob_KeyInTan) * 2f) - 1f;
        if (knob_KeyOutTan.IsHeld) key.outSlope = (ShareOf(knob_KeyOutTan) * 2f) - 1f;
        curve[at] = key;
        CommitCurrentKeysToSelectedSourceCurve();
        ShowKey(key);
        PlacePoint(at);
    }

    /// <summary>One that overtook another would change places with it.</summary>
    private static float Between(float before, float after, float time) => MathF.Max(before + LeastGap, MathF.Min(after - LeastGap, time));

    public void CommitCurrentKeysToSelectedSourceCurve()
    {
        // On a rolloff that was not custom, the first commit makes it custom, as Write sets that
        // along with the keys.
        ShownCurve.Write(selectedAudioSourceHelper, selectedSourceCurveType, GetSelectedSourceCurve());
        DrawCurveOnScreen();
    }
}
