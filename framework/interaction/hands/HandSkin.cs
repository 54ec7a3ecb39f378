namespace QuillfenVR;

/// <summary>The hand itself. Words and numbers behind it show through.</summary>
public class HandSkin : ThinsOut;
