namespace QuillfenVR;

/// <summary>The hand itself, or the cuff around its wrist. Words and numbers behind it show through.</summary>
public class HandSkin : ThinsOut;
