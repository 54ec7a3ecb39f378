using QuillfenVR;
using QuillfenVR.Saving;

/// <summary>One thing that a photo shows, as it was at that moment.</summary>
[SaveAndLoadSupportedClass(IgnoreSaveableTextures = true)]
public class CameraPictureSubject
{
    public const float MIN_SIZE_IN_FRAME = 0.01f, MIN_CENTERED_IN_FRAME = -1f;

    [SaveAndLoad] public WorldItemData WorldItemData;
    [SaveAndLoad] public string WorldItemSavedName, WorldItemSavedDescription;
    [SaveAndLoad] public Vector3 SubjectWorldPosition;

    /// <summary>Its size by the width of the picture at its distance.</summary>
    [SaveAndLoad] public float SizeInFrame;

    /// <summary>1 in the middle; falls by 2 for each picture width away from it.</summary>
    [SaveAndLoad] public float Centeredness;
    [SaveAndLoad] public WorldItemState State;
    [SaveAndLoad] public bool IsSubjectUnderwater, IsPrioritySubject;

    private float focusFactor;

    public string WorldItemName => string.IsNullOrEmpty(WorldItemSavedName) ? WorldItemData.ItemFullName : WorldItemSavedName;
    public string WorldItemDescription => string.IsNullOrEmpty(WorldItemSavedDescription) ? WorldItemData.ItemDescription : WorldItemSavedDescription;
    public bool IsValidPrimarySubject => SizeInFrame >= MIN_SIZE_IN_FRAME && Centeredness >= MIN_CENTERED_IN_FRAME;

    /// <summary>How much the picture is about it, 0 to 1.</summary>
    public float GetCachedFocusFactor() => focusFactor;
    public void RecalculateFocusFactor(Curve sizeImportance) => focusFactor = RecalculateFocusFactor(Centeredness, SizeInFrame, sizeImportance);

    /// <param name="centeredness">See <see cref="Centeredness"/>.</param>
    /// <param name="sizeInFrame">See <see cref="SizeInFrame"/>.</param>
    /// <param name="sizeImportance">How much size counts against the place in the frame, by that place.</param>
    public static float RecalculateFocusFactor(float centeredness, float sizeInFrame, Curve sizeImportance)
    {
        float weight = Maths.Clamp01(sizeImportance.Evaluate(centeredness));
        return (Maths.Clamp01(sizeInFrame) * weight) + (Maths.Clamp01(centeredness) * (1f - weight));
    }

    public override string ToString() =>
        $"WorldItem:{WorldItemSavedName}, Description:{WorldItemSavedDescription}, SizeInFrame:{SizeInFrame}, Centeredness:{Centeredness}, SubjectRanking:{focusFactor}";

    internal bool IsNamed(string name) => WorldItemData != null && WorldItemData.Name == name;
}
