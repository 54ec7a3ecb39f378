/// <summary>A pose to copy: on which side of the head each hand has to be. How far doesn't matter.</summary>
public class YogaPose : Asset
{
    [Authored] private string poseName = "";
    [Authored] private RelationalHandPosition rightHand = new(), leftHand = new();

    public string PoseName => poseName.Length > 0 ? poseName : Name;
    public RelationalHandPosition RightHand => rightHand;
    public RelationalHandPosition LeftHand => leftHand;
}

/// <summary>To the right, above and ahead of the head; or on the other side where it is negative.</summary>
[Serializable]
public class RelationalHandPosition
{
    [Authored] private RelationalPositionData horizontalRelation = new(), verticalRelation = new(), depthRelation = new();

    public RelationalPositionData HorizontalRelation => horizontalRelation;
    public RelationalPositionData VerticalRelation => verticalRelation;
    public RelationalPositionData DepthRelation => depthRelation;

    /// <param name="hand">As seen from the head.</param>
    public bool Holds(Vector3 hand) => horizontalRelation.Holds(hand.x) && verticalRelation.Holds(hand.y) && depthRelation.Holds(hand.z);
}

/// <summary>On one side, on the other, or anywhere, which is 0.</summary>
[Serializable]
public class RelationalPositionData
{
    [Authored] private int relationalDirection;

    /// <summary>For who shows the pose.</summary>
    [Authored] private bool isFar = true;

    public int RelationalDirection => relationalDirection;
    public bool IsFar => isFar;

    public bool Holds(float place) => relationalDirection == 0 || relationalDirection > 0 == place >= 0f;
}
